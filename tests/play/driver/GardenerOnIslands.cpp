#include "board/Board.h"
#include "board/DrawnObject.h"
#include "definitions/MatchObjectDefinition.h"
#include "foundation/Game.h"
#include "objects/ObstacleObject.h"
#include "objects/OnTapBehavior.h"
#include "play/driver/Gardener.h"

// So many of them he keeps for who sits in the way.
int Gardener::CountWished(const MatchObjectDefinition& kind) {
    int count = 0;
    for (const Ref<ObstacleObject>& obstacle : DrawnObject::GetAllParts<ObstacleObject>())
        if (obstacle->IsSpecial() && obstacle->Thing().OnLivingLand())
            for (const PrefabItem& wish : ObstacleObject::Wishes(*obstacle->Thing().OriginalDefinition()))
                if (wish.name == kind.PrefabName) count += wish.num;
    return count;
}

// What is full of things, and isn't asked for.
Gardener::Act Gardener::ShakeOutFinds() {
    if (!Game::InAnEventArea() && !Game::InAnNpcEventArea()) return {};
    if (Board::Current()->EmptyLivingCells().size() < 4) return {};
    for (const Ref<DrawnObject>& thing : DrawnObject::GetCellObjectList()) {
        if (!thing || !thing->IsRightMetaCell() || !thing->OnLivingLand() || !thing->InTappableState()) continue;
        const MatchObjectDefinition& kind = *thing->OriginalDefinition();
        const auto taps = thing->Part<Component_OnTapBehavior>();
        if (!taps || !taps->HasTapsAvailable() || !kind.TapBehavior || kind.TapBehavior->CreateOnTap.empty()) continue;
        if (int(DrawnObject::GetDefObject(kind.PrefabName).size()) <= CountWished(kind)) continue;
        if (TapThing(*thing)) return "shook out " + kind.PrefabName;
    }
    return {};
}

void Gardener::VisitIsland(const std::string& level, float hours, float minutes) {
    play.StayAway(hours);
    play.ClosePanels();
    if (Game::CurrentLevelID() != level && !GoTo(level)) return;
    isVisiting = true;
    Play(minutes);
    isVisiting = false;
}
