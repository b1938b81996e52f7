/*
 * Moves the large figures of a talk between poses. Arrange reads the cast from the dialog, sends
 * away whoever isn't in it and gives the others a pose by rank: speaker, front of a side, or
 * behind. Show finds the figure or makes a new one, and CharaInfo::Go leads it from its present
 * pose to the new one. Hide fades a figure and destroys it at the end, unless Show has called it
 * back by then. Who is in front on each side is remembered from one Arrange to the next.
 */
#include "quests/UI_Character.h"
#include "definitions/Person.h"
#include "definitions/Remote.h"
#include "engine/Screen.h"
#include "engine/Sequence.h"
#include "engine/widgets/Brush.h"
#include "motion/SkeletonAnimator.h"
#include "objects/NPCObject.h"

namespace {
constexpr std::uint32_t Teal = 0x3DC79E; // of strangers

constexpr float Side = 680;        // of a figure that speaks
constexpr float Ground = -390;     // where they stand, behind what they say
constexpr float WholeWidth = 1920; // a narrower screen has them closer together, and smaller

// Where each one stands: who speaks, who is in front of his side, who is behind.
struct Place {
    // Tells which field of a dialog holds the id of the person at this place.
    std::string DialogDefinition::* who;
    float speaks, front, behind;
    bool isLeft;
};
// The order counts: a person named twice gets the earlier place, and ShowAlone uses the first one.
constexpr Place Places[] = {
    {&DialogDefinition::LeftInner, -516, -508, -480, true},
    {&DialogDefinition::LeftOuter, -700, -692, -670, true},
    {&DialogDefinition::RightInner, 516, 508, 480, false},
    {&DialogDefinition::RightOuter, 700, 692, 670, false},
};
struct Standing {
    std::string figure;
    const Place* place;
};
// Each person once, wherever a talk names him twice.
std::vector<Standing> CastOf(const DialogDefinition& dialog) {
    std::vector<Standing> cast;
    for (const Place& place : Places) {
        if ((dialog.*place.who).empty()) continue;
        std::string figure = StoryPerson::Of(dialog.*place.who).figure;
        // Figures are compared, not ids, so two ids that share a figure also count as one person.
        if (!Contains(cast, figure, &Standing::figure)) cast.push_back({std::move(figure), &place});
    }
    return cast;
}
} // namespace

// An unknown id is logged and yields the stranger, so callers get a usable person in either case.
StoryPerson StoryPerson::Of(const std::string& characterId) {
    const std::string id = characterId == "Event_Npc" ? DialogDefinition::GetCurentEventNPCDialogName() : characterId;
    if (const Person* person = Table<Person>::Find(id))
        return {person->NameTerm, NPCObject::SkinOf(person->Figure), Rgb(person->Colour)};
    Log::Error("人物id为" + id + "，未找到合适的人物名");
    return {"piece.name.NPC_Locked", "NPC_A_Dialog", Rgb(Teal)};
}

Colour StoryPerson::ColourOf(std::string_view npc) {
    const Person* person = Person::OfFigure(std::string(npc) + "_Dialog");
    return Rgb(person ? person->Colour : Teal);
}

// One of them. He is painted once, whatever his size, and a darker copy comes and goes over him.
class UI_Character::CharaInfo : public Widget {
public:
    std::string name;
    bool isLeaving = false;
    Pose pose;
    explicit CharaInfo(std::string name) : name(std::move(name)) {}
    // As on the board, unless the server wants them still.
    void Awake() override {
        // With another value than 1 there is no animator, and Draw keeps the figure unstretched.
        if (RemoteConfig::Member("add_new_flags", "npc_change_spine", 1) != 1) return;
        animator = GetObject().Add<Component_SkeletonAnimator>(Skeleton::Find("neighbour"));
        animator->PlayIdleUI();
    }
    void Draw(const Brush& brush) override {
        constexpr Tint behind{.light = -0.16f}; // he keeps his colours
        Draw(brush, {}, 1, isPainted);
        // While dim is 0 the dark copy isn't drawn, so it needn't be painted before somebody first
        // steps back.
        if (pose.dim > 0) Draw(brush, behind, pose.dim, isPaintedDark);
    }
    void Stand(Pose to) {
        pose = to;
        // Half the scaled size is added to keep the lower edge on the ground at whatever scale. On
        // a wide screen the middle is at -50 for scale 1 and at -118 for scale 0.8.
        GetObject().SetPosition({to.x * Close(), Ground + to.up + Side / 2 * to.scale * Close()});
        // The fade of joining is a factor of its own, so a pose can change its alpha meanwhile
        // without ending that fade.
        GetObject().SetAlpha(to.alpha * joined);
    }
    // Slower than the others move, and whatever becomes of him meanwhile.
    void Join(Pose to, float seconds) {
        joined = 0;
        Stand(to);
        // Show calls Go right after Join, and Go kills the tweens of the CharaInfo. This one is
        // appended to the Object instead, to run on beside it, and it repeats whatever pose Go has
        // reached.
        Tweens::New(*this).Unscaled().Append(GetObject(), seconds, [this](Object&, float t) {
            joined = t;
            Stand(pose);
        });
    }
    // Starts from the pose reached so far, so a movement that is broken off goes on without a
    // jump.
    Sequence& Go(Pose to, float seconds) {
        Tweens::Instance().KillOf(*this);
        return Tweens::New(*this).Unscaled().Append(*this, seconds, [from = pose, to](CharaInfo& one, float t) {
            one.Stand({std::lerp(from.x, to.x, t), std::lerp(from.scale, to.scale, t), std::lerp(from.dim, to.dim, t),
                       std::lerp(from.alpha, to.alpha, t), std::lerp(from.up, to.up, t)});
        });
    }

private:
    // 1 from a width of 1920 up; a width of 1440 gives 0.75.
    static float Close() { return std::min(1.f, Screen::UIWidth() / WholeWidth); }
    // A face takes long to paint: a small one comes first, and is lent until the right one was made beside the game.
    void Draw(const Brush& brush, const Tint& tint, float alpha, bool& isKnown) const {
        constexpr float largest = 460, small = 0.3f; // in pixels; more is hardly seen
        // The pose's scale is left out of the painted size and goes into the stretch, so growing
        // or shrinking needs no new painting. A size of 680 pixels is painted at 460 and stretched
        // by about 1.48.
        const float size = Side * Close() * brush.Scale(), painted = std::min(size, largest);
        const float stretch = pose.scale * size / painted;
        const Vec2 life = animator ? animator->Now().stretch : Vec2{1, 1}; // from his foot
        // Moves the middle by what the stretch adds below it, so the foot stays put: a stretch of
        // 1.02 at full size lifts it by 0.02 * 0.3 * 680, about 4 units.
        const PixelPoint centre = brush.ToPixels(Vec2{0, (life.y - 1) * Foot * Side * Close() * pose.scale});
        const auto draw = [&](float share, float strength) {
            brush.canvas.DrawPicture(name, centre, painted * share, tint, brush.Alpha() * strength, 0, false,
                                     {life.x * stretch / share, life.y * stretch / share});
        };
        // Just the first time for each tint: the small picture is asked for at a hundredth of the
        // strength, so it hardly shows. Dividing by share gives it the same size on the screen as
        // the large one.
        if (!std::exchange(isKnown, true)) draw(small, 0.01f);
        draw(1, alpha);
    }
    static constexpr float Foot = 0.3f; // below the middle, in sizes: there pictures end
    Ref<Component_SkeletonAnimator> animator;
    float joined = 1;
    bool isPainted = false, isPaintedDark = false;
};

// Who is on his way out turns round.
void UI_Character::Show(const std::string& figure, Pose pose, float seconds, float joining) {
    // References to destroyed figures are empty and must go before the search below reads their
    // names.
    std::erase_if(charaInfos, [](const Ref<CharaInfo>& one) { return !one; });
    auto found = std::ranges::find(charaInfos, figure, [](const Ref<CharaInfo>& one) { return one->name; });
    if (found == charaInfos.end()) {
        CharaInfo& made = Add<CharaInfo>(figure, {Side, Side}, figure);
        // A new figure stands in his pose at once and fades in there, so the Go below has no way
        // to lead him.
        made.Join(pose, joining);
        found = charaInfos.insert(charaInfos.end(), made);
    }
    CharaInfo& one = **found;
    // Keeps the end of an earlier Hide from destroying him.
    one.isLeaving = false;
    one.Go(pose, seconds);
    // Whoever is shown last comes to the front, so callers show the figures from back to front.
    one.GetObject().SetOrder(charaInfos.size());
}
void UI_Character::Hide(const Ref<CharaInfo>& one, float seconds, std::optional<float> pos) {
    one->isLeaving = true;
    Pose gone = one->pose;
    gone.alpha = 0;
    gone.x = pos.value_or(gone.x);
    // The figure may be gone or called back when the fade ends, so both are checked before it is
    // destroyed.
    one->Go(gone, seconds).OnEnd([one] {
        if (one && one->isLeaving) Scene::Instance().Destroy(one->GetObject());
    });
}
void UI_Character::Hide(const std::string& figure, float seconds, std::optional<float> pos) {
    for (const Ref<CharaInfo>& one : charaInfos)
        if (one && !one->isLeaving && one->name == figure) Hide(one, seconds, pos);
}
void UI_Character::HideOthers(const std::vector<std::string>& staying, float seconds) {
    for (const Ref<CharaInfo>& one : charaInfos)
        if (one && !one->isLeaving && !Contains(staying, one->name)) Hide(one, seconds, {});
}
void UI_Character::HideAll(float seconds) {
    HideOthers({}, seconds);
}
std::vector<std::string> UI_Character::Shown() const {
    std::vector<std::string> names;
    // The children are read instead of charaInfos because that list keeps the order of arrival,
    // not the one set by SetOrder.
    for (const Object* child : GetObject().Children())
        if (const Ref<CharaInfo> one = child->Get<CharaInfo>(); one && !one->isLeaving) names.push_back(one->name);
    return names;
}

void UI_Character::Arrange(const DialogDefinition& dialog, const std::string& speaker, float seconds) {
    const std::vector<Standing> cast = CastOf(dialog);
    std::vector<std::string> names;
    for (const Standing& one : cast) names.push_back(one.figure);
    HideOthers(names, 0.5f);

    const std::string speaking = StoryPerson::Of(speaker).figure;
    const auto aboveOf = [this](const Standing& one) -> std::string& {
        return one.place->isLeft ? leftAbove : rightAbove;
    };
    // The speaker takes the front of his side. Otherwise whoever was in front stays there while he
    // is in the cast; if he has left, the first of that side follows. If B at the left spoke last
    // and now somebody at the right speaks, B remains in front of A.
    for (const Standing& one : cast)
        if (one.figure == speaking || !Contains(names, aboveOf(one))) aboveOf(one) = one.figure;
    // Those behind first, who speaks last.
    std::multimap<float, std::pair<std::string, Pose>> poses;
    // Later choices override earlier ones: 0.8 behind, 0.94 in front, 1 for the speaker, who alone
    // isn't dimmed. The map sorts by that scale, which gives the order from back to front.
    for (const Standing& one : cast) {
        Pose pose{one.place->behind, 0.8f, 1};
        if (one.figure == aboveOf(one)) pose = {one.place->front, 0.94f, 1};
        if (one.figure == speaking) pose = {one.place->speaks, 1};
        poses.emplace(pose.scale, std::pair(one.figure, pose));
    }
    constexpr float joining = 2;
    for (const auto& [scale, one] : poses) Show(one.first, one.second, seconds, joining);
}
void UI_Character::ShowAlone(const std::string& figure, float seconds) {
    HideOthers({figure}, 0.5f);
    constexpr float cardsFoot = -285;
    // Raises him by -285 + 390 = 105 above the usual ground.
    Show(figure, {.x = Places[0].speaks, .up = cardsFoot - Ground}, seconds, seconds);
}
