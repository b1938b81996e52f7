/*
 * Carries things across the board on the wind until the player catches them or they are far past
 * its edge. EnterFromAbove() sets a thing upwind and out of sight; UpdateObject() then moves it,
 * notes its place for saving and lets CheckForDeath() remove it. Tapped() and Dragged() bring it
 * down through ComeDown(). The wind direction is shared by all of them, and so is the count that
 * spreads the arrivals. Things that open a panel also give way to a hand at work on the land.
 */
#include "objects/WindCarried.h"
#include "board/Board.h"
#include "board/Drops.h"
#include "board/InputManager.h"
#include "board/MasterObjectMover.h"
#include "engine/Quiet.h"
#include "engine/Random.h"
#include "engine/Screen.h"
#include "engine/Time.h"
#include "motion/ParticleManager.h"
#include "motion/Tween.h"
#include "objects/ThingMark.h"
#include "persistence/ObjectRecord.h"
#include "ui/GuideGate.h"
#include "ui/Toast.h"
#include <numbers>

namespace {
constexpr float KillWhenThisFarPastBoard = 0.35f; // of its size
constexpr int ColumnsInTurn = 9;

PerRun<Vec2> windDirection{[] { return Vec2{1, -1}; }}; // one wind for all
PerLevel<int> productCount;

// These come with the wind that blows already.
struct Guest {
    const char* name;
    // The first leaves out the spread over the columns on arrival, the second makes it give way to
    // the hand.
    bool comesInTheMiddle = false, opensPanel = false;
};
constexpr Guest Guests[] = {{"FlyEnergy_Root"},
                            {"FlyAD_Root", true, true},
                            {"FloatingBalloon", false, true},
                            {"Fly_Product_Root"},
                            {"BalloonCase", false, true}};

// A finger is wider than a butterfly, and the butterfly doesn't wait. Whatever stands there is meant before it, though.
class Reach : public Drawable {
public:
    Reach() { layer = SortingLayer::Ground; }
    void Draw(Canvas&) override {}
    Bounds WorldBounds() const override {
        constexpr float inches = 0.2f;
        // At 320 dpi and 100 pixels per unit this is 64 pixels or 0.64 units; at 160 dpi it would
        // be 0.32 and is raised to 0.5.
        const float radius = std::max(0.5f, inches * Screen::Instance().dpi / View::PixelsPerUnit());
        return {GetObject().World().position.XY(), {radius, radius}};
    }
    bool Touched(WorldPoint at) const override {
        const Bounds bounds = WorldBounds();
        const Ref<Cell> below = Board::Current() ? Board::Current()->GetCell(at) : nullptr;
        if (below && below->Occupied()) return false;
        return (at - WorldPoint(bounds.centre)).Length() <= bounds.extents.x;
    }
};

// From where, on that row, the wind blows to the point.
float ColumnAbove(WorldPoint to, float row) {
    // This cross product is zero where the wind leads right to the point, and it changes evenly
    // from column to column. So two columns are enough: with 6 at column 0 and 4 at column 1 it is
    // zero at 6 / (6 - 4) = 3. The wind must not blow along the row, or the two would be equal.
    const auto off = [&](float column) { // to the side of the way
        const Vec2 way = to - Board::MapGridToWorld({column, row});
        return way.x * windDirection->y - way.y * windDirection->x;
    };
    return std::floor(off(0) / (off(0) - off(1)));
}
// From there the wind needs so long until it is about to blow onto the screen. What is on it already, not at all.
float UntilInSight(WorldPoint from) {
    constexpr float margin = 1; // as large as what it carries
    const WorldPoint corner = View::ToWorld(PixelPoint(0, float(Screen::Instance().height)));
    // This needs a wind to the right and down. With the corner at (-5, 5), a start at (-10, 12)
    // and a wind of (1, -1), it takes 4 to reach the left edge and 6 to reach the top one. Both
    // must be reached, so the larger counts.
    const float right = (corner.x - margin - from.x) / windDirection->x,
                down = (corner.y + margin - from.y) / windDirection->y;
    return std::max({0.f, right, down});
}
} // namespace

void Component_WindCarried::Awake() {
    Thing().GetObject().AddChild("reach").Add<Reach>();
    const auto guest = std::ranges::find(Guests, Thing().GetPrefabName(), &Guest::name);
    isGuest = guest != std::end(Guests);
    // isGuest comes first, as guest may be the end of the list, which can't be read.
    opensPanel = isGuest && guest->opensPanel;
}
void Component_WindCarried::Point() {
    if (!arrow) arrow = ThingMark::Hang<ArrowMark>(Thing());
}
void Component_WindCarried::StartProductWindCarried() {
    *productCount = 0;
}
void Component_WindCarried::EnterFromAbove() {
    const Ref<Board> board = Board::Current();
    if (!board) return;
    Random& chance = Random::Play();
    const auto guest = std::ranges::find(Guests, Thing().GetPrefabName(), &Guest::name);
    // Anything but a guest turns the wind slightly, also for those already in the air. This has to
    // come before ColumnAbove(), which reckons with it.
    if (!isGuest) *windDirection = {1, -1 + chance.Range(-0.05f, 0.05f)};
    const float row = float(board->Height() + 3);
    float column = ColumnAbove(View::Instance().centre, row);
    if (!isGuest || !guest->comesInTheMiddle) {
        // The turns 0, 1, 2, 3, 4 give 0, -0.5, 1, -1.5, 2 columns, and so on to 4 at turn 8; then
        // it starts anew. Thus things that come one after another fall to both sides of the
        // middle, with some chance added.
        const int count = std::exchange(*productCount, (*productCount + 1) % ColumnsInTurn);
        column += (count % 2 ? -0.5f : 0.5f) * float(count) + float(chance.Range(-1, 1));
    }
    const WorldPoint edge = Board::MapGridToWorld({column, row});
    Thing().SetRootPosition(edge + *windDirection * UntilInSight(edge));
    isAloft = true; // high above the clouds
    Thing().GetPicture()->layer = SortingLayer::Effects;
    if (isGuest) return;
    // A wind of (1, -1) turns the thing by -45 degrees. Guests stay upright, and ComeDown() sets
    // the angle back to 0.
    const float angle = std::atan2(windDirection->y, windDirection->x) * 180 / std::numbers::pi_v<float>;
    Thing().Root().SetAngle(angle);
}

bool Component_WindCarried::Tapped() {
    if (!isAloft || !Thing().RequiresCellPlacement()) return false;
    // On a full board it stays in the air and shakes, but the tap is still used up.
    if (Board::Current()->BoardTooFullFor()) {
        Toast::TellNoRoom();
        StartShaking();
        return true;
    }
    ComeDown();
    Drops::JumpDropToFreeMetaCell(Thing());
    return true;
}
void Component_WindCarried::Dragged(bool on) {
    if (on && isAloft && Thing().RequiresCellPlacement()) ComeDown();
}
void Component_WindCarried::ComeDown() {
    // If isBehind stayed set, LeaveRoomForHand() would take it for the end of a drag and lift the
    // thing back to the Effects layer.
    isAloft = isBehind = false;
    Thing().GetPicture()->layer = SortingLayer::Default;
    Thing().Root().SetAngle(0);
    ParticleManager::RemoveLoopedParticlesFrom(ParticleSystemConfig::WindLootCarries, Thing());
    ThingMark::TakeDown(arrow);
}

// A finger that comes down on it is no work on the land, one that lay there before it came is.
void Component_WindCarried::SeeHand() {
    if (!InputManager::IsDown() || InputManager::UI_HasPriority()) return;
    const WorldPoint at = InputManager::MouseFingerPositionWorldSpace();
    // Decided only when the finger comes down and kept until the next press, so the thing doesn't
    // flee from a finger that was meant for it.
    if (InputManager::InputJustPressed()) {
        const Bounds seen = Thing().GetPicture()->WorldBounds();
        isMeant = (at - WorldPoint(seen.centre)).Length() < seen.extents.Length();
    }
    if (isMeant) return;
    hand = at;
    handSeen = Time::Now();
}
void Component_WindCarried::MakeRoom() {
    // Pretends there is a hand just upwind, which pushes the thing along with the wind while
    // IsHandBusy() holds.
    hand = Thing().Position2D() + *windDirection * -0.1f; // so that the wind helps
    handSeen = Time::Now();
}
bool Component_WindCarried::IsHandBusy() const {
    constexpr double busy = 1.5;
    constexpr float near = 4.5f; // it may just have got out of the way
    if (!opensPanel || Time::Now() >= handSeen + busy) return false;
    return (WorldPoint(Thing().GetPicture()->WorldBounds().centre) - hand).Length() < near;
}
Vec2 Component_WindCarried::WayAroundHand() const {
    constexpr float haste = 2.5f, room = 3.5f;
    const Vec2 off = Thing().Position2D() - hand;
    // Within 3.5 it is pushed straight away from the hand at 2.5 units a second. Right on top of
    // it there is no direction to divide by, so it goes up.
    if (!IsHandBusy() || off.Length() > room) return {};
    return off.Length() > 0.01f ? off * (haste / off.Length()) : Vec2{0, haste};
}

void Component_WindCarried::UpdateObject() {
    if (!KeepsAwake()) return;
    if (opensPanel) SeeHand();
    // While it shakes, the tween moves the same root, so the wind waits.
    if (shakeTime > 0) {
        shakeTime -= Time::Delta();
        return;
    }
    if (Thing().Idle() && !Thing().Selected()) {
        // Divided by the length of the wind, so that its slope doesn't change the speed.
        const Vec2 way = *windDirection * (speed * Time::Delta() * Quiet::Liveliness() / windDirection->Length());
        Thing().SetRootPosition(Thing().Position2D() + way + WayAroundHand() * Time::Delta());
        Thing().UpdateZ(true);
        // Has to follow UpdateZ(), which would undo the depth that is set for a drag.
        LeaveRoomForHand();
    }
    constexpr double Lately = 30; // seconds
    if (!savedPlace || Time::Now() >= savedAt + Lately) {
        savedPlace = Thing().Root().Local().position;
        savedAt = Time::Now();
    }
    CheckForDeath();
}
// Where it was lately: the wind carries it on from there. Else the whole garden would be saved anew all the time.
void Component_WindCarried::FillRecord(SaveData_DrawnObject& record) const {
    if (KeepsAwake() && savedPlace) record.position = savedPlace;
}
void Component_WindCarried::LeaveRoomForHand() {
    constexpr float inFrontOfOthers = -900;
    const Ref<Picture> picture = Thing().GetPicture();
    const bool isHeld = isAloft && MasterObjectMover::IsDraggingObject();
    // Goes on for one more call after the drag, to bring back layer and arrow.
    if (!picture || (!isHeld && !isBehind)) return;
    if (std::exchange(isBehind, isHeld) != isHeld)
        picture->layer = isHeld ? SortingLayer::Default : SortingLayer::Effects;
    if (arrow) arrow->GetObject().SetActive(!isHeld);
    if (isHeld) Thing().Root().SetPosition(Vec3(Thing().Position2D(), inFrontOfOthers));
}
void Component_WindCarried::CheckForDeath() {
    const Ref<Board> board = Board::Current();
    if (!board || Thing().Dead()) return;
    const Bounds& area = board->GetBounds();
    // Extents are half the size, hence the 2: a board 40 wide has extents of 20 and lets things go
    // 14 beyond its edge.
    const Vec2 beyond = area.extents * (2 * KillWhenThisFarPastBoard);
    const WorldPoint at = Thing().Position2D();
    // Only right and bottom count, where the wind leads. Things start above the board and would be
    // removed on arrival otherwise.
    if (at.x > area.Right() + beyond.x || at.y < area.Bottom() - beyond.y)
        Thing().DestroyDrawnObject(DeathReasonID::LifeTimedOut);
}
void Component_WindCarried::StartShaking() {
    shakeTime = 1;
    Tween::ShakePosition(Thing().Root(), "WindShake", {0, 0.75f}, shakeTime);
}

void Component_WindCarried::Install() {
    ObjectParts::Enter<Component_WindCarried>("Component_WindCarried");
    DrawnObject::OnTapped->Connect([](const DrawnObject& thing) {
        // The first tap that the guide allows on something carried by the wind teaches it for
        // good, so the arrows of all the others go too.
        if (!thing.Part<Component_WindCarried>() || !GuideGate::IsLegal_Local(SoftGuideType::firstWindLoot)) return;
        GuideGate::Unlock_Local(SoftGuideType::firstWindLoot);
        for (const auto& other : DrawnObject::GetAllParts<Component_WindCarried>()) ThingMark::TakeDown(other->arrow);
    });
}
