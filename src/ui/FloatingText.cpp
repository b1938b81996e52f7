/*
 * Lets short texts pop up over the world or a widget, drift, perhaps fly to a target, and vanish.
 * The special Create functions pick place, size and motion and end in Create, which sets start in
 * the parent's coordinates; FlyToPosition, Follow and the like then change the text just made.
 * Update works out the place anew from start, drift and age, and at the end destroys the text, or
 * only stops it when atEndInstead is set. Init makes a stopped one run again.
 */
#include "ui/FloatingText.h"
#include "engine/Ease.h"
#include "engine/Random.h"
#include "engine/Time.h"
#include "ui/Icons.h"
#include "ui/Skin.h"

namespace {
constexpr float GrowTime = 0.5f, SquashTime = 0.15f;
constexpr float Letters = 100, Unit = Toast::WorldUnit;
PerRun<double> mutedUntil;

// Three times as large for the most points that there can be.
float PointsScale(int points) {
    // 1 point gives 1, about 725 give 2 and 525000 give 3. Less than 1 counts as 1, as the
    // logarithm has no finite value there.
    return 1 + 2 * std::log(float(std::max(1, points))) / std::log(525000.f);
}
float Chance(float from, float below) {
    // Keeps the range from turning round: 1 matched point has a scale of 0.85, so 0.5 to 0.425
    // becomes 0.5 to 0.5.
    return Random::Looks().Range(from, std::max(from, below));
}
std::string Plus(int points) {
    return "+" + std::to_string(points);
}
} // namespace

FloatingText& FloatingText::Create(std::string text, WorldPoint at, How how) {
    FloatingText& made = Make<FloatingText>(Toast::WorldTips(), "FloatingText", Rect(), std::move(text), how);
    made.start = made.GetObject().Parent()->World().In(Vec3(at));
    made.GetObject().SetPosition(made.start);
    return made;
}
FloatingText& FloatingText::CreateOverheadSpeech(std::string text, WorldPoint at, Object& speaker) {
    return Create(std::move(text), at, {.rise = 0.25f, .tilt = 2}).Follow(speaker);
}
FloatingText& FloatingText::CreateBonusPointsText(std::string text, int points, WorldPoint at) {
    return Create(std::move(text), at, {.grow = PointsScale(points)});
}
Ref<FloatingText> FloatingText::CreateObjectMatchedPointsText(int points, const Object& thing) {
    if (Time::UnscaledNow() < *mutedUntil) return {};
    const float scale = 0.85f * PointsScale(points);
    const Bounds area = Globals::SeenBounds(thing).value_or(Bounds{thing.World().position.XY(), {}});
    return Create(Plus(points), WorldPoint(area.centre.x, area.Top()),
                  {.rise = Chance(0.5f, 0.5f * scale), .drift = 0.5f * scale, .grow = scale});
}
void FloatingText::MuteFor(float seconds) {
    *mutedUntil = Time::UnscaledNow() + seconds;
}
FloatingText& FloatingText::CreateDeathHealedPointsText(int points, WorldPoint at) {
    return Create(Plus(points), at, {.rise = Chance(0.5f, 1), .drift = 0.5f});
}
FloatingText& FloatingText::CreateInfoText(std::string text, const Object& thing, How how, TextAppearLocationID where) {
    const Vec2 middle = thing.World().position.XY();
    const Bounds area = Globals::SeenBounds(thing).value_or(Bounds{middle, {}});
    // Half the text in world units, so that it sits against the edge of the thing instead of
    // across it. It is measured before text is moved into Create.
    const Vec2 half{Canvas::TextWidth(text, Letters) / Unit / 2, Letters / Unit / 2};
    WorldPoint at(middle);
    if (where == TextAppearLocationID::Left) at.x = area.Left() - half.x;
    if (where == TextAppearLocationID::Right) at.x = area.Right() + half.x;
    if (where == TextAppearLocationID::Above) at.y = area.Top() + half.y;
    if (where == TextAppearLocationID::Below) at.y = area.Bottom() - half.y;
    return Create(std::move(text), at, how);
}

FloatingText& FloatingText::FlyToPosition(WorldPoint to, float seconds) {
    // Kept in the coordinates of the present parent, so the parent has to be chosen first.
    target = GetObject().Parent()->World().In(Vec3(to)).XY();
    travelTime = seconds;
    return *this;
}
FloatingText& FloatingText::AddCompleteCallback(std::function<void()> call) {
    onEnd = std::move(call);
    return *this;
}
FloatingText& FloatingText::Follow(const Object& thing) {
    followed = thing;
    beside = GetObject().World().position.XY() - thing.World().position.XY();
    return *this;
}
FloatingText& FloatingText::OverUI(Widget& widget) {
    constexpr float smaller = 0.5f; // than over the board
    GetObject().SetParent(&widget.GetObject());
    start = {};
    how.grow *= smaller;
    drift = drift * smaller;
    return *this;
}

FloatingText& FloatingText::Reparent(Object& parent) {
    GetObject().SetParent(&parent);
    GetObject().SetPosition({});
    start = {};
    // Otherwise Update would overwrite start with the place of the followed thing.
    followed = nullptr;
    return *this;
}
void FloatingText::StopAndResetParams() {
    stopped = true;
    age = travelTime = 0;
    target.reset();
}

FloatingText::FloatingText(std::string text, How how) : text(std::move(text)), style(Skin::OverMap(Letters)) {
    Init(how);
}
void FloatingText::Init(How to) {
    how = to;
    drift = {Chance(-how.drift, how.drift), how.rise};
    how.tilt = Chance(-how.tilt, how.tilt);
    style.colour = Toast::ColourOf(how.colour);
    age = 0;
    stopped = false;
}
void FloatingText::Update() {
    if (stopped) return;
    age += Time::Delta();
    const float left = StayTime + travelTime - age;
    if (left <= 0) {
        if (atEndInstead)
            StopAndResetParams();
        else
            Scene::Instance().Destroy(GetObject());
        // The calls come after StopAndResetParams, so that one of them may start the text again
        // with Init. onEnd is used up; atEndInstead stays for the next time.
        if (const auto call = std::exchange(onEnd, nullptr)) call();
        if (const auto call = atEndInstead) call();
        return;
    }
    if (followed) start = GetObject().Parent()->World().In(followed->World().position + Vec3(beside));
    Vec2 at = start.XY() + drift * (Unit * EaseByNumber(10)(std::min(1.f, age / StayTime)));
    // The flight begins once StayTime is over: with a travelTime of 1 s and 0.5 s left, 0.75 of
    // the way is done. With a travelTime of 0 the test fails, as left is above 0 here, so nothing
    // is divided by 0.
    if (target && left < travelTime) at = at + (*target - at) * OutQuad(1 - left / travelTime);
    GetObject().SetPosition(Vec3(at));
}
void FloatingText::Draw(const Brush& brush) {
    if (stopped) return;
    const float size = how.grow * OutQuad(std::min(1.f, age / GrowTime));
    const float squash = std::min(1.f, (StayTime + travelTime - age) / SquashTime);
    // In the last 0.15 s the height shrinks to 0 and the width goes to 1: halfway, a size of 3 is
    // 2 wide and 1.5 high.
    brush.Text(text, {}, style, how.tilt, {1 + (size - 1) * squash, size * squash});
}
