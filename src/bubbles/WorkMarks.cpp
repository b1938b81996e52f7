/*
 * Hangs marks on things of the board as they spawn, such as a sign over a build site or a bar of
 * steps on an obstacle. InstallWorkMarks connects to the spawn event, and from then on the two
 * marks defined here decide in their own Update whether they show, by handing PopUp a room or an
 * empty Rect. Paint draws nothing while the area has no width. An obstacle can also get its bar
 * later, when a step is done.
 */
#include "bubbles/WorkMarks.h"
#include "bubbles/Component_Progress_Green.h"
#include "bubbles/Component_ShowNpcOrder.h"
#include "bubbles/Component_WorldPopup.h"
#include "bubbles/LevelStars.h"
#include "engine/widgets/Brush.h"
#include "foundation/Game.h"
#include "objects/CastleObject.h"
#include "objects/MineObject.h"
#include "objects/Worker.h"
#include "ui/Skin.h"

namespace {
// The second pair is half the size, which RoomIf doubles: the site's sign gets 76 by 76, the steps
// 124 by 24.
constexpr Bounds SiteRoom{{0, -18}, {38, 38}}, StepsRoom{{0, 24}, {62, 12}};

// Runs at the spawn and again after a done step, so it looks for a bar that hangs there already
// before it adds one. An obstacle of one step gets none, and a nail gets none while CurentIndex is
// 0.
void ShowSteps(ObstacleObject& obstacle) {
    const bool canShow = obstacle.Steps() > 1 && (!obstacle.IsNail() || obstacle.CurentIndex() > 0);
    if (canShow && !obstacle.Thing().GetObject().GetInChildren<Component_BuildProgressGreen>())
        ThingMark::Hang<Component_BuildProgressGreen>(obstacle.Thing(), obstacle);
}
Rect RoomIf(bool isSeen, const Bounds& room) {
    return isSeen ? Rect(room.centre, room.extents * 2) : Rect();
}
} // namespace

Component_BuildDelayIcon::Component_BuildDelayIcon(BuildSite& site) : ThingMark({}), site(site) {}
void Component_BuildDelayIcon::Awake() {
    // The helper is looked up when the workers change, not in each Update. The call below fills in
    // the state for the time before the first change.
    Worker::OnChanged->Connect(*this, [this] { Refresh(); });
    Refresh();
}
void Component_BuildDelayIcon::Refresh() {
    showWorker = bool(BuildSite::FindHelper());
}
void Component_BuildDelayIcon::Update() {
    // Asked only while the area is still empty, so a sign that already has its room isn't taken
    // away by clouds.
    const auto isBelowClouds = [&] {
        const Ref<Cell> cell = site->Thing().GetMetaCell().Anchor();
        return area == Rect() && cell && IsBelowClouds(*cell);
    };
    // The site is tested first because it may be gone by now, and the rest reads from it.
    PopUp(RoomIf(site && site->IsWaiting() && site->Thing().IsRightMetaCell() &&
                     !Component_WorldPopup::IsOver(site->Thing()) && !isBelowClouds(),
                 SiteRoom));
}
void Component_BuildDelayIcon::Paint(const Brush& brush) const {
    if (area.Width() <= 0) return;
    brush.Box(Skin::Style(Look::Leaf), area); // red would say "closed"
    brush.Picture(showWorker ? "Boost_WR" : "icon_Worker", area.centre + Vec2{0, 3}, area.Height() - 10);
}

Component_BuildProgressGreen::Component_BuildProgressGreen(ObstacleObject& obstacle)
    : ThingMark({}), obstacle(obstacle) {}
void Component_BuildProgressGreen::Awake() {
    // Over its head they would lie on the face of whoever stands behind.
    if (const Ref<Picture> picture = obstacle->Thing().GetPicture()) GetObject().SetPosition(Vec3(picture->offset));
}
void Component_BuildProgressGreen::Update() {
    PopUp(RoomIf(obstacle && obstacle->ShowsSteps() && !Component_WorldPopup::IsOver(obstacle->Thing()), StepsRoom));
}
void Component_BuildProgressGreen::Paint(const Brush& brush) const {
    // With 5 steps and CurentIndex at 2 the bar is given 5 and 3.
    if (area.Width() > 0 && obstacle)
        Component_Progress_Green::Paint(brush, area, obstacle->Steps(), obstacle->Steps() - obstacle->CurentIndex());
}

void InstallWorkMarks() {
    DrawnObject::OnObjectSpawn->Connect([](DrawnObject& thing) {
        // A thing gets the sign of a site or the bar of an obstacle, not both. The parts below are
        // asked for one by one, so they can add further marks to the same thing.
        if (const Ref<BuildSite> site = thing.Part<BuildSite>())
            ThingMark::Hang<Component_BuildDelayIcon>(thing, *site);
        else if (const Ref<ObstacleObject> obstacle = thing.Part<ObstacleObject>())
            ShowSteps(*obstacle);
        if (const Ref<CastleObject> castle = thing.Part<CastleObject>())
            ThingMark::Hang<Component_CastleStar>(thing, *castle);
        if (const Ref<NPCObject> npc = thing.Part<NPCObject>(); npc && Game::InHomeCampArea())
            ThingMark::Hang<Component_ShowNpcOrder>(thing, *npc);
        if (const Ref<MineObject> mine = thing.Part<MineObject>()) ThingMark::Hang<Component_MineStar>(thing, *mine);
    });
    // This brings the bar to a nail that had none at its spawn because its CurentIndex was still
    // 0.
    ObstacleObject::OnStepDone->Connect(ShowSteps);
}
