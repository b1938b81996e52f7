/*
 * Puts a small mark on the things that AllowHasEventIcon accepts for the current Mission. Things
 * are tried as they spawn and as they become alive, through the signals that Install connects;
 * ReloadDrawnObject takes the old marks off and tries everything on the board again. Since both
 * signals may reach the same thing, TryBind passes over one that already bears a mark.
 */
#include "objects/EventScoreSceneIconManager.h"
#include "board/DrawnObject.h"
#include "definitions/ChestDefinition.h"
#include "definitions/GameActionTypeID.h"
#include "definitions/MatchObjectDefinition.h"
#include "foundation/Game.h"
#include "objects/BuildObject.h"

namespace {
// Hangs at the upper left of its thing, and goes with it.
class ScoreMark : public Picture {
public:
    ScoreMark() {
        name = "EventScoreSceneIcon";
        size = 0.75f;
        layer = SortingLayer::Above;
    }
};
void TryBind(DrawnObject& thing) {
    if (!EventScoreSceneIconManager::AllowHasEventIcon(thing) || thing.GetObject().GetInChildren<ScoreMark>()) return;
    const Ref<Picture> picture = thing.GetPicture();
    if (!picture) return;
    Object& mark = thing.GetObject().AddChild("EventScoreSceneIcon");
    // The shift grows with the picture: at size 2 the mark sits 0.4 to the left and 0.16 up from
    // the picture's offset.
    mark.SetPosition(Vec3(picture->offset + Vec2{-0.2f, 0.08f} * picture->size));
    mark.Add<ScoreMark>();
}
} // namespace

bool EventScoreSceneIconManager::AllowHasEventIcon(const DrawnObject& thing) {
    const auto mission = Mission();
    const MatchObjectDefinition* kind = thing.OriginalDefinition();
    if (!mission || !kind || !Game::InAHomeArea() || !thing.OnLivingLand()) return false;
    // Chests that are sold or lay buried earn no points, nor do mines.
    if (mission == GameActionTypeID::OpenChest) {
        const ChestDefinition* chest = kind->IsChest() ? ChestDefinition::GetDefinition(*kind) : nullptr;
        return chest && chest->Score > 0;
    }
    return mission == GameActionTypeID::Create && BuildObject::IsOf(*kind) && !kind->IsUnique;
}
void EventScoreSceneIconManager::ReloadDrawnObject() {
    for (const Ref<DrawnObject>& thing : DrawnObject::GetAllDrawnObjects()) {
        // It has to be gone at once: TryBind looks for a ScoreMark right after this, and would
        // pass over the thing if it still found the old one.
        if (const Ref<ScoreMark> mark = thing->GetObject().GetInChildren<ScoreMark>())
            Scene::Instance().DestroyNow(mark->GetObject());
        TryBind(*thing);
    }
}
void EventScoreSceneIconManager::Install() {
    DrawnObject::OnObjectSpawn->Connect(TryBind);
    DrawnObject::OnBecomeAlive->Connect(TryBind);
}
