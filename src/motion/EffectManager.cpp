/*
 * Shows gains as icons that fly to their counters. Install listens for rewards that arrive;
 * currencies and experience are turned into a Flight and put in line by SetOffInTurn. Sky's Update
 * takes them from there with some distance in between, and Fly makes icons of them or, for a Drop,
 * leaves the motion to RewardAnimVisual. Both kinds end in Sky::Arrive, which ends the hold on the
 * counter and runs the flight's callbacks. Icons, sparks and the line of waiting flights are
 * shared in "flights", which is kept per level.
 */
#include "motion/EffectManager.h"
#include "definitions/Currencies.h"
#include "engine/Quiet.h"
#include "engine/Random.h"
#include "engine/Screen.h"
#include "engine/Sequence.h"
#include "engine/Text.h"
#include "engine/Time.h"
#include "engine/widgets/Brush.h"
#include "foundation/Geometry.h"
#include "motion/FlyTargets.h"
#include "motion/RewardAnimVisual.h"
#include "motion/Tween.h"
#include "persistence/Player.h"
#include "ui/AudioManager.h"
#include "ui/GuideGate.h"
#include "ui/Icons.h"
#include "ui/Popups.h"
#include "ui/Toast.h"
#include "ui/UIManager.h"

namespace {
constexpr float Unit = Screen::UIHeight / 2; // widget units in one of the screen's

// What an icon does on its way: it may appear first, bursts out, and flies home. Sizes are shares of its own.
struct Course {
    float step, longest;       // each sets off so much after the one before it, the last one not later than this
    float appear, burst, home; // seconds
    float small, large, end;   // sizes: when it sets off, when it has burst out, when it arrives
};
// Fly picks a row by the number of the Way, so the rows must stand in the order of that enum. Drop
// needs none, as Fly returns before it looks here.
constexpr Course Courses[] = {
    {0.1f, 1e9f, 0, 0.5f, 1, 0.35f, 1, 0.65f},            // Burst
    {0.075f, 1.125f, 0, 0.2f, 0.75f, 0.35f, 1.2f, 0.75f}, // Leap
    {0.1f, 1e9f, 0.1f, 0.5f, 1, 0.8f, 1.3f, 1},           // Gather
    {0.05f, 1, 0, 0, 0.3f, 1, 1, 0.8f},                   // Straight
};
constexpr float IconSize = 84;

// Shared by the goals of one flight: "left" counts the icons still to arrive.
struct Ending { // of all icons of a flight
    std::function<void()> onHit, onEnd;
    int left = 0;
};
// "place" follows the widget in each Update. When the widget is gone, the icon flies on to where
// it was last.
struct Goal { // of one icon
    Ref<Widget> to;
    Vec2 place;
    std::shared_ptr<bool> hold;
    std::shared_ptr<Ending> ending;
};
struct Icon {
    std::string picture;
    const Course* course;
    Vec2 from, by; // by: out of where it sets off
    float age;     // below 0 until it sets off
    Goal goal;

    float Life() const { return course->appear + course->burst + course->home; }
    struct Seen {
        Vec2 at;
        float size;
    };
    Seen At(float time) const;
};
// It swings back before it sails, up or down, whichever has more room.
Icon::Seen Icon::At(float time) const {
    const Vec2 out = from + by;
    // Near the lower or upper edge, beyond 0.7, it bows towards the middle; between them it bows
    // to the side on which its goal lies.
    const bool isUp = from.y < -0.7f || (from.y < 0.7f && goal.place.y > from.y);
    // The bow grows with the distance: 1.5 gives 0.2. A course without a burst has none and flies
    // straight.
    const float height = course->burst > 0 ? (isUp ? 1 : -1) * (goal.place - from).Length() / 7.5f : 0;
    // Draw asks only for times above 0, so a course that doesn't appear first goes past this
    // division by 0.
    if (time < course->appear) return {from, course->small * time / course->appear};
    time -= course->appear;
    if (time < course->burst) {
        const float t = time / course->burst;
        // The height has the opposite sign to the flight home: this is the swing back.
        return {EMath::Parabola(from, out, -height, t), std::lerp(course->small, course->large, t)};
    }
    const float t = OutQuad(std::min(1.f, (time - course->burst) / course->home));
    // It keeps its large size for the first 35 % of the eased way and has its final size from 85 %
    // on.
    const float shrunk = std::clamp((t - 0.35f) * 2, 0.f, 1.f);
    return {EMath::Parabola(out, goal.place, height, t), std::lerp(course->large, course->end, shrunk)};
}

struct Spark {
    Vec2 at;
    float age = 0;
};
// Flights in "waiting" are calls that start one and return its number of icons.
struct Flights {
    std::vector<Icon> icons;
    std::vector<Spark> sparks;
    std::vector<std::function<int()>> waiting; // the newest first
    float clearance = 0;
    Ref<Widget> read; // nothing flies over it for a while
    double readUntil = 0;
};
PerLevel<Flights> flights;

// All that is in the air, in front of every panel.
class Sky : public Widget {
public:
    static void Show() {
        static const PerRun<Ref<Sky>> current;
        Object& layer = UIManager::GetUIParent(UILayer::MostTop);
        // Made at the first call, and again when the former one no longer exists.
        if (!*current) *current = Make<Sky>(layer, "MainfaceEffectPoint", Rect());
        (*current)->GetObject().SetOrder(layer.Children().size() - 1);
    }
    bool Ghost() const override { return true; }
    void Update() override;
    void Draw(const Brush& brush) override;
    static void Arrive(const Goal& goal);

private:
    static void SetOffNext();
};

void Sky::SetOffNext() {
    Flights& all = *flights;
    // Runs on below 0 while nothing waits, so that the next gain after a pause sets off at once.
    all.clearance -= Time::Step;
    // The wait ends early when the panel is closed or hidden, not only when its time is up.
    const bool isRead = all.read && all.read->GetObject().ActiveInScene() && Time::UnscaledNow() < all.readUntil;
    if (all.clearance > 0 || all.waiting.empty() || isRead) return;
    // Taken from the back, where SetOffInTurn adds: the latest gain goes first. It leaves the list
    // before it is called, so the call may change the list.
    const auto next = std::move(all.waiting.back());
    all.waiting.pop_back();
    // The more there are, the faster they follow: nobody waits for them.
    all.clearance = (0.15f + 0.05f * float(next())) / std::max(1.f, float(all.waiting.size()) / 4);
}
void Sky::Update() {
    // Comes first, so that icons that set off now already move in this frame.
    SetOffNext();
    Flights& all = *flights;
    std::vector<Icon> arrived;
    for (Icon& icon : all.icons) {
        icon.age += Time::Step;
        if (icon.goal.to) icon.goal.place = icon.goal.to->GetObject().World().position.XY();
    }
    // Those that have arrived are moved out and handled only after the loops. Their callbacks may
    // start new flights, and adding to the list while it is walked through would break the walk.
    std::erase_if(all.icons, [&](Icon& icon) {
        if (icon.age < icon.Life()) return false;
        arrived.push_back(std::move(icon));
        return true;
    });
    for (Spark& spark : all.sparks) spark.age += Time::Step;
    // The same 0.4 s by which Draw divides the age, so its share stays at 1 or below.
    std::erase_if(all.sparks, [](const Spark& spark) { return spark.age > 0.4f; });
    for (Icon& icon : arrived) Guarded("HitTarget", [&] { Arrive(icon.goal); });
}
void Sky::Arrive(const Goal& goal) {
    *goal.hold = false;
    // At most eight bursts at once; further arrivals go without one.
    if (flights->sparks.size() < 8) flights->sparks.push_back({goal.place});
    // Icons arrive faster than a punch ends, so one that still plays isn't joined by another.
    if (goal.to && !Tween::ObjectHasScaleAnimPlaying(goal.to->GetObject()))
        Tween::PunchScale(goal.to->GetObject(), "Punch_fly", 1, {0.25f, 0.25f});
    if (goal.ending->onHit) goal.ending->onHit();
    // onHit runs for each icon, onEnd once, after the onHit of the last one.
    if (--goal.ending->left == 0 && goal.ending->onEnd) goal.ending->onEnd();
}

void Sky::Draw(const Brush& brush) {
    constexpr std::size_t many = 40; // in which nobody would see the tails
    const auto picture = [&](const std::string& name, Vec2 at, float size, float share, float alpha = 1) {
        brush.canvas.DrawPicture(name, brush.ToPixels(at * Unit), size * brush.Scale(), {}, alpha * brush.Alpha(), 0,
                                 false, {share, share});
    };
    const Flights& all = *flights;
    // Three sparks show where the icon was 0.05, 0.1 and 0.15 s ago, smaller the longer ago: 0.78,
    // 0.56 and 0.34 of its size. All tails are drawn before the first icon, so that none covers an
    // icon.
    for (const Icon& icon : all.icons)
        for (int i = 3; i > 0 && all.icons.size() < many; --i)
            if (const float then = icon.age - 0.05f * float(i); then > icon.course->appear) {
                const auto [at, size] = icon.At(then);
                picture("fx_Spark", at, 44, size * (1 - 0.22f * float(i)));
            }
    for (const Icon& icon : all.icons)
        if (icon.age > 0) {
            const auto [at, size] = icon.At(icon.age);
            picture(icon.picture, at, IconSize, size);
        }
    for (const Spark& spark : all.sparks)
        for (int i = 0; i < 7; ++i) {
            // Seven steps of 0.8976 make a full turn, so the sparks stand evenly in a ring. It
            // widens from 0.04 to 0.13 while they shrink to nothing.
            const float t = spark.age / 0.4f, angle = float(i) * 0.8976f + 0.4f;
            const Vec2 way = Vec2{std::cos(angle), std::sin(angle)} * (0.04f + 0.09f * OutQuad(t));
            picture("fx_Spark", spark.at + way, 40, 1 - t);
        }
}
} // namespace

// ---- Setting off

UIPoint EffectManager::OnScreen(const Rewards::From& from) {
    if (const auto* point = std::get_if<WorldPoint>(&from)) return View::ToUI(*point);
    if (const auto* point = std::get_if<UIPoint>(&from)) return *point;
    // A source that is neither in the world nor on the screen gets the default point.
    return {};
}
int EffectManager::Fly(Flight flight) {
    const Ref<Widget> to = FlyTargets::Find(flight.to);
    // Without a target nothing flies, and neither onHit nor onEnd is called.
    return to ? Fly(std::move(flight), *to) : 0;
}
int EffectManager::Fly(Flight flight, Widget& to) {
    if (flight.count < 1) return 0;
    Quiet::Break();
    const Vec2 from = OnScreen(flight.from), place = to.GetObject().World().position.XY();
    // All icons share one Ending that starts with their full number, so whichever arrives last
    // calls onEnd. The callbacks are moved out of the flight here; from now on they are reached
    // through the goal.
    const Goal goal{to, place, FlyTargets::Hold(flight.to),
                    std::make_shared<Ending>(std::move(flight.onHit), std::move(flight.onEnd), flight.count)};
    Sky::Show();
    if (flight.way == Way::Drop) {
        RewardAnimVisual::RunAnim({.reward = flight.icon,
                                   .count = flight.count,
                                   .from = flight.from,
                                   .to = UIPoint(place),
                                   .onArrived = [goal] { Sky::Arrive(goal); }});
        return flight.count;
    }
    const Course& course = Courses[std::size_t(flight.way)];
    // Many icons move closer together: 20 on the Leap course follow every 0.056 s instead of
    // 0.075, so that the last still sets off within 1.125 s.
    const float step = std::min(course.step, course.longest / float(flight.count));
    const std::string picture = UIHelper::GetPrefabNameByString(flight.icon);
    Random& random = Random::Looks();
    // Away from where they go, each a little aside of the others.
    const float away = std::atan2(from.y - place.y, from.x - place.x);
    for (int i = 0; i < flight.count; ++i) {
        const float angle = away + random.Range(-0.9f, 0.9f), far = random.Range(0.18f, 0.42f);
        const Vec2 by = course.burst > 0 ? Vec2{std::cos(angle), std::sin(angle)} * far : Vec2();
        // Positions are in halves of the screen's height, so a screen twice as wide as high
        // reaches to 2, and the burst may go as far as 1.9.
        const float edge = Screen::UIWidth() / Screen::UIHeight - 0.1f;
        const Vec2 out{std::clamp(from.x + by.x, -edge, edge), std::clamp(from.y + by.y, -0.9f, 0.9f)};
        // Holds the way to the clamped point, not the random one, so that Icon::At bursts to a
        // place in view. The age begins below 0 as a delay: with a step of 0.1 the third icon
        // starts at -0.2 and isn't drawn until it is above 0.
        flights->icons.push_back({picture, &course, from, course.burst > 0 ? out - from : by, -step * float(i), goal});
    }
    return flight.count;
}

// ---- What was gained

int EffectManager::IconsFor(int gain) {
    // Up to 2 each gain has its own icon, then the number grows slowly: 100 still gives 4, 999
    // gives 5, and from 1000 on it is 6.
    return gain < 1 ? 0 : gain <= 2 ? gain : gain <= 10 ? 3 : gain <= 100 ? 4 : gain < 1000 ? 5 : 6;
}
namespace {
// What a panel hands over falls out of it. The next one waits until it has been counted.
EffectManager::Way WayFrom(const Rewards::From& from) {
    return std::holds_alternative<WorldPoint>(from) ? EffectManager::Way::Burst : EffectManager::Way::Drop;
}
constexpr float Counted = 1.1f; // seconds
constexpr float Seen = 1;       // who comes next needs a moment himself

// Several gains of one moment don't set off at once. Their counter waits from now on.
void SetOffInTurn(EffectManager::Flight flight, std::function<void()> begins = [] {}) {
    FlyTargets::Await(flight.to);
    // With no counter in view there is nothing to fly to, but what goes with the gain, such as its
    // sound, still begins.
    if (!FlyTargets::Find(flight.to)) return begins();
    flight.way = WayFrom(flight.from);
    if (flight.way == EffectManager::Way::Drop) Popups::LeaveSeen(Seen);
    Sky::Show();
    // Captures are set up in order, so "hold" reads flight.to before the flight is moved. Holding
    // it here, and not first in Fly, covers the time in line as well.
    flights->waiting.push_back([hold = FlyTargets::Hold(flight.to), flight = std::move(flight), begins] {
        const bool isRoom = !UIManager::GetUIByPrefabName("UIPanel_NewShop"); // its title is up there
        if (isRoom && !GuideGate::IsTutoring()) FlyTargets::Lift(flight.to, 3);
        begins();
        // The number of icons tells SetOffNext how long to keep the next flight back.
        return EffectManager::Fly(flight);
    });
}
} // namespace

void EffectManager::LetRead(Widget& panel) {
    constexpr float least = 1.2f, most = 4, perLetter = 0.035f;
    std::size_t letters = 0;
    std::vector<Ref<Label>> words;
    panel.GetObject().AllInChildren(words);
    // Counts the letters as laid out at the label's size, over all labels below the panel.
    for (const Ref<Label>& label : words) letters += label->caption.Layout(label->size).CountLetters();
    flights->read = panel;
    // 50 letters give 2.95 s; from 80 on it stays at 4 s. Another call replaces the panel and its
    // time.
    flights->readUntil = Time::UnscaledNow() + std::min(most, least + perLetter * float(letters));
}

void EffectManager::CreateMainFaceFlyingEffect(CurrencyID currency, const Rewards::From& from, int amount) {
    // The sound is set to go with the counting, which comes sooner after a Drop than after a
    // Burst. Currencies that aren't listed make none.
    const auto begins = [currency, counted = WayFrom(from) == Way::Drop ? Counted : 1.6f] {
        constexpr std::pair<CurrencyID, AudioPlayID> sounds[] = {{CurrencyID::Emblems, AudioPlayID::GetCoin},
                                                                 {CurrencyID::Premium, AudioPlayID::GetGems},
                                                                 {CurrencyID::MagicWand, AudioPlayID::GetWind}};
        for (const auto& [id, sound] : sounds)
            if (id == currency) Tweens::New().Wait(counted).Call([sound] { AudioManager::Play(sound); });
    };
    const std::string icon(UIHelper::GetPrefabNameByCurrencyID(currency));
    // Not more than the counter still lacks: of 50 gained, with 120 owned and 100 shown, only 20
    // count. When it lacks nothing, no icon flies and only the sound is played.
    const int gain = std::min(amount, Currencies::GetCurrencyAmount(currency) - Currencies::GetShownAmount(currency));
    if (icon.empty() || gain <= 0) return begins();
    SetOffInTurn({.icon = icon, .to = icon, .count = IconsFor(gain), .from = from}, begins);
}
void EffectManager::CreateMainFaceUpdateExp(const Rewards::From& from, int amount) {
    const QZUserModel::Player& player = QZUserModel::Player::Instance();
    const int gain = std::min(amount, player.curentExperience - player.uiShowCurentExperience);
    // Unlike for currencies, a gain of 0 goes on: it still sends three icons.
    if (gain < 0) return;
    SetOffInTurn({.icon = "icon_Experience",
                  .to = "icon_Experience",
                  .count = std::max(IconsFor(gain), gain == 0 ? 3 : 1),
                  .from = from,
                  .onHit = [] { AudioManager::Play(AudioPlayID::CommonGet); }});
}

namespace {
// Over its place on the board, one after the other.
void SayHowMuch(const Rewards::From& from, int amount, const std::string& icon) {
    constexpr float first = 0.2f, apart = 0.4f;
    static const PerLevel<double> next;
    const auto* place = std::get_if<WorldPoint>(&from);
    // Only gains from a place on the board have somewhere to show their number.
    if (!place) return;
    // Three gains at second 10 show at 10.2, 10.6 and 11. Once the last is long past, the next is
    // again due 0.2 s from now.
    const double at = std::max(Time::Now() + first, *next);
    *next = at + apart;
    Toast::ShowFlyIconTip(*place, amount, icon, float(at - Time::Now()));
}
} // namespace

void EffectManager::Install() {
    Rewards::OnArrived->Connect([](const RewardItem& reward, const Rewards::From& from) {
        // A reward that is neither a currency nor experience shows nothing here.
        if (const CurrencyID currency = UIHelper::GetCurrencyIDByString(reward.PrefabName);
            currency != CurrencyID::NONE) {
            CreateMainFaceFlyingEffect(currency, from, reward.Num);
            // States the whole reward, while the icons follow what the counter still lacks.
            SayHowMuch(from, reward.Num, std::string(UIHelper::GetPrefabNameByCurrencyID(currency)));
        } else if (Text::SameLetters(reward.PrefabName, "experience")) {
            CreateMainFaceUpdateExp(from, reward.Num);
            SayHowMuch(from, reward.Num, "icon_Experience");
        }
    });
}
