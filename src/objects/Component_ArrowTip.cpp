/*
 * Hangs an arrow over things the player should notice and takes it away again. An arrow has two
 * causes: hasGuideArrow, which lasts and is saved, and secondsLeft, which runs out or ends when a
 * group's goal is reached. UpdateObject weighs both, and of the lasting ones it shows the first in
 * rank. The other methods mostly change these fields and wake the thing, since a sleeping one
 * wouldn't take notice. GuideArrow draws the mark and hides it by itself while somebody works
 * there.
 */
#include "objects/Component_ArrowTip.h"
#include "engine/Time.h"
#include "engine/widgets/Brush.h"
#include "objects/BuildSite.h"
#include "objects/LootBundle.h"
#include "objects/MineObject.h"
#include "objects/NPCObject.h"
#include "objects/ObstacleObject.h"
#include "objects/ThingMark.h"
#include "persistence/ObjectRecord.h"
#include "ui/GuideGate.h"
#include <numbers>

// It knows by itself when somebody works there: the thing may sleep.
class GuideArrow : public ArrowMark {
public:
    explicit GuideArrow(DrawnObject& thing) : ArrowMark(thing.Part<BuildSite>() ? siteBadge : 0), thing(thing) {}
    bool leans = false, twinkles = false;

    bool IsBusy() const {
        if (!thing) return false;
        const Ref<ObstacleObject> obstacle = thing->Part<ObstacleObject>();
        const Ref<BuildSite> site = thing->Part<BuildSite>();
        return (obstacle && obstacle->job.Running()) || (site && site->job.Running());
    }
    // Softly, and then it is gone.
    void Leave() { secondsLeft = FadeSeconds; }
    // Starts fully hidden or fully seen, and updates at once so that the first picture already has
    // the right alpha.
    void Awake() override {
        ArrowMark::Awake();
        seen = IsBusy() ? 0 : 1;
        Update();
    }
    void Update() override {
        constexpr float quick = 0.9f, slow = 0.02f; // of the way, in each frame
        // When work begins a tenth is left after each frame: 1, 0.1, 0.01. Coming back it gains a
        // fiftieth of what is lacking, so about half is there after 35 frames. This goes by
        // frames, not by seconds.
        seen = IsBusy() ? seen * (1 - quick) : seen + (1 - seen) * slow;
        // Infinite until Leave sets it, so without that call the mark doesn't end here.
        secondsLeft -= Time::Delta();
        if (secondsLeft <= 0) return Scene::Instance().Destroy(GetObject());
        // Swings between 0.3 and 1, so twinkling alone doesn't make it vanish.
        const auto blink = float(0.65 + 0.35 * std::cos(Time::Softly() * 2 * std::numbers::pi));
        GetObject().SetAlpha(seen * std::min(1.f, secondsLeft / FadeSeconds) * (twinkles ? blink : 1));
        lean = std::lerp(lean, leans ? Aslant : 0, 0.5f);
    }
    // Leaning, it touches the thing at a third of its height, below the bubble.
    void Paint(const Brush& brush) const override {
        const float down = thing ? Above(*thing) / Unit * 2 / 3 : 0;
        // The quotient runs from 0 to 1, so the shift grows with the tilt and an upright arrow
        // stays in place.
        const Vec2 aside = Vec2{16, -down} * (lean / Aslant), unit{brush.Scale(), brush.Scale()};
        ArrowMark::Paint(Brush(brush.canvas, brush.ToPixels(aside), unit, brush.Alpha(), 0));
    }

private:
    static constexpr float siteBadge = 20; // with the face of who could build there
    static constexpr float FadeSeconds = 0.45f, Aslant = std::numbers::pi_v<float> / 4;
    Ref<DrawnObject> thing;
    float seen = 1, secondsLeft = std::numeric_limits<float>::infinity();
};

namespace {
using enum SoftGuideType;
// The most useful first.
constexpr std::pair<std::string_view, SoftGuideType> firsts[] = {
    {"PR_C5", firstOrder}, {"Mana1", firstMana}, {"CH1_A", lockOB}, {"A3Fake", firstBuild},
    {"OB1_TT", lockOB},    {"OB2_TT", lockOB},   {"OB2_A", lockOB}, {"OB3_A", lockOB},
};
// Dishes come before all of them.
std::ptrdiff_t RankOf(const Component_ArrowTip& arrow) {
    const std::string name = arrow.Thing().GetPrefabName();
    if (name.starts_with("RC_")) return -1;
    // The place in the list is the rank: PR_C5 gets 0, OB1_TT gets 4, and a name that isn't listed
    // gets 8, behind them all.
    return std::ranges::find(firsts, name, [](auto& first) { return first.first; }) - firsts;
}
// The player hasn't done such a thing often enough yet.
bool IsNews(const DrawnObject& thing) {
    const auto* first = std::ranges::find(firsts, thing.GetPrefabName(), [](auto& one) { return one.first; });
    // What isn't listed, dishes included, has no gate to ask and stays news.
    return first == std::end(firsts) || GuideGate::IsLegal_Local(first->second);
}
} // namespace

void Component_ArrowTip::TryGuideArrow(DrawnObject& thing) {
    if (!thing.OnLivingLand()) return;
    const std::string name = thing.GetPrefabName();
    // Dishes are known by how their names begin and aren't in the list, so they ask the gate for
    // firstOrder here.
    const bool isOrder = name.starts_with("RC_") && GuideGate::IsLegal_Local(firstOrder);
    if (isOrder) GuideGate::Unlock_Local(firstOrder);
    if (isOrder || std::ranges::any_of(firsts, [&](const auto& first) {
            return first.first == name && GuideGate::IsLegal_Local(first.second);
        }))
        CreateGuideArrow(thing);
}

void Component_ArrowTip::CreateGuideArrow(DrawnObject& thing) {
    thing.Add<Component_ArrowTip>().hasGuideArrow = true;
    // The new one may outrank the arrow that shows now, so all lasting ones have to judge again.
    LookAgain();
}
void Component_ArrowTip::Point(DrawnObject& thing, float seconds, ArrowState state) {
    if (!thing.OnLivingLand()) return;
    auto& arrow = thing.Add<Component_ArrowTip>();
    arrow.secondsLeft = seconds;
    arrow.state = state;
    thing.WakeUp();
}
Ref<Component_ArrowTip> Component_ArrowTip::Add(DrawnObject& thing, const std::string& group, ArrowState state) {
    Point(thing, std::numeric_limits<float>::infinity(), state);
    // Point does nothing off living land, so there may be no part to name, and the result can be
    // empty.
    const Ref<Component_ArrowTip> arrow = thing.Part<Component_ArrowTip>();
    if (arrow) arrow->group = group;
    return arrow;
}
int Component_ArrowTip::GetCountForGroup(const std::string& group) {
    return int(std::ranges::count_if(DrawnObject::GetAllParts<Component_ArrowTip>(), [&](const auto& arrow) {
        // An arrow that has run out keeps its part and its group, so the time left is what makes
        // it count.
        return arrow->secondsLeft > 0 && arrow->group == group;
    }));
}
void Component_ArrowTip::RemoveGroup(const std::string& group) {
    for (const Ref<Component_ArrowTip>& arrow : GetArrows([&](const auto& one) { return one.group == group; })) {
        // With the time set to 0 from outside, UpdateObject finds none at its start and takes the
        // mark down without fading. A lasting arrow on the same thing stays.
        arrow->secondsLeft = 0;
        arrow->Thing().WakeUp();
    }
}
void Component_ArrowTip::Remove(DrawnObject& thing) {
    const Ref<Component_ArrowTip> arrow = thing.Part<Component_ArrowTip>();
    if (!arrow) return;
    arrow->hasGuideArrow = false;
    arrow->secondsLeft = 0;
    thing.WakeUp();
    // With this one out of the way another may be the first.
    LookAgain();
}
std::vector<Ref<Component_ArrowTip>> Component_ArrowTip::GetArrows(const Test& test) {
    std::vector<Ref<Component_ArrowTip>> arrows = DrawnObject::GetAllParts<Component_ArrowTip>();
    std::erase_if(arrows, [&](const Ref<Component_ArrowTip>& arrow) {
        // The part outlives its arrow, so those without either cause are sifted out before the
        // test is asked.
        return !(arrow->hasGuideArrow || arrow->secondsLeft > 0) || !test(*arrow);
    });
    return arrows;
}
Ref<Component_ArrowTip> Component_ArrowTip::GetArrow(const Test& test) {
    const auto arrows = GetArrows(test);
    return arrows.empty() ? nullptr : arrows.front();
}
bool Component_ArrowTip::IsShown() const {
    // A mark that hides because somebody works there counts as not shown.
    return mark && !mark->IsBusy();
}
void Component_ArrowTip::SetCovered(bool on) {
    isCovered = on;
    Thing().WakeUp();
}

std::optional<bool> Component_ArrowTip::IsDone() const {
    // Empty means that there is no goal, which Tapped tells apart from a goal not yet reached.
    if (group.empty()) return {};
    if (const Ref<ObstacleObject> obstacle = Thing().Part<ObstacleObject>())
        return state == ArrowState::CanTilt ? !obstacle->HasLoot() : obstacle->CurentIndex() > 0;
    if (const Ref<MineObject> mine = Thing().Part<MineObject>()) return mine->work.Running();
    return {};
}
bool Component_ArrowTip::Tapped() {
    // This asks whether there is a goal, not whether it is reached: an arrow with one outlasts the
    // tap, any other loses its time.
    if (!IsDone()) secondsLeft = 0;
    if (Thing().IsCategoryProduct()) hasGuideArrow = false;
    // LookAgain wakes those with a lasting arrow, and this one may just have lost its own.
    Thing().WakeUp();
    LookAgain();
    return false;
}
void Component_ArrowTip::LookAgain() {
    for (const Ref<Component_ArrowTip>& arrow : DrawnObject::GetAllParts<Component_ArrowTip>())
        if (arrow->hasGuideArrow) arrow->Thing().WakeUp();
}
// One of those that stand is enough for the eye: the most useful.
bool Component_ArrowTip::IsFirst() const {
    return std::ranges::none_of(DrawnObject::GetAllParts<Component_ArrowTip>(), [this](const auto& other) {
        // Equal ranks are settled by the smaller Guid, so two things of the same kind don't both
        // show an arrow.
        return other->hasGuideArrow && other->Thing().OnLivingLand() && IsNews(other->Thing()) &&
               std::pair(RankOf(*other), other->Thing().Guid()) < std::pair(RankOf(*this), Thing().Guid());
    });
}
bool Component_ArrowTip::HasBubble() const {
    const Ref<LootBundle> loot = Thing().Part<LootBundle>();
    // An order counts as a bubble just for CanTilt; in any other state it doesn't keep the arrow
    // away.
    const Ref<NPCObject> npc = state == ArrowState::CanTilt ? Thing().Part<NPCObject>() : nullptr;
    return (loot && loot->HasShowLoot()) || (npc && NPCObject::OrderOf(*npc));
}
// Not while the thing is on its way.
void Component_ArrowTip::UpdateObject() {
    // Has to be read before the countdown, as the way the mark goes depends on it.
    const bool wasThere = secondsLeft > 0;
    secondsLeft = IsDone().value_or(false) ? 0 : std::max(0.f, secondsLeft - Time::Delta());
    const bool stands = hasGuideArrow && IsNews(Thing()) && IsFirst(), hasBubble = HasBubble();
    // A bubble keeps the arrow away unless the state is CanTilt, where it leans instead.
    const bool wanted = (stands || secondsLeft > 0) && !isCovered && Thing().Idle() && Thing().OnLivingLand() &&
                        (!hasBubble || state == ArrowState::CanTilt);
    if (wanted && !mark) mark = ThingMark::Hang<GuideArrow>(Thing(), Thing());
    if (mark) {
        mark->leans = hasBubble;
        mark->twinkles = IsTwinkle;
    }
    if (wanted || !mark) return;
    // Time that ran out or a goal reached in this very update lets it fade; being covered or
    // outranked takes it down at once. The mark is let go before it fades, so a new one can be
    // hung meanwhile.
    if (wasThere && secondsLeft <= 0)
        std::exchange(mark, nullptr)->Leave();
    else
        ThingMark::TakeDown(mark);
}

bool Component_ArrowTip::IsIn(const SaveData_DrawnObject& record) {
    return record.hasGuideArrow;
}
void Component_ArrowTip::FillRecord(SaveData_DrawnObject& record) const {
    // Time, state and group aren't written, so what comes back after loading is the lasting arrow
    // alone.
    record.hasGuideArrow = hasGuideArrow;
}
void Component_ArrowTip::ApplyRecord(SaveData_DrawnObject& record) {
    // Takes the flag out of the record while reading it.
    hasGuideArrow = std::exchange(record.hasGuideArrow, false);
}
