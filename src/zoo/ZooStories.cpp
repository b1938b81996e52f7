#include "zoo/ZooStories.h"
#include "definitions/GameActionHandler.h"
#include "definitions/MatchObjectDefinition.h"
#include "engine/Moments.h"
#include "foundation/Game.h"
#include "quests/UIPanel_DialogAbout.h"
#include "zoo/ZooSystem.h"

namespace {
void Enter() {
    constexpr int grown = 4; // by then the player has opened such a box, or won't any more
    if (!Game::InAnZooArea()) return;
    if (ZooSystem::ZooExperience() == 0) UIPanel_DialogAbout::AddDialogOnce("445");
    if (ZooSystem::ZooLevel() > grown && !ZooSystem::UnlockMarket()) ZooSystem::UnlockZooMarket();
}
void Opened(const GameAction& action) {
    if (action.type != GameActionTypeID::OpenChest || !action.kind || action.kind->PrefabName != "BOX_B2" ||
        !Game::InAnZooArea() || ZooSystem::UnlockMarket())
        return;
    ZooSystem::UnlockZooMarket();
    UIPanel_DialogAbout::AddDialogOnce("447");
}
} // namespace

void InstallZooStories() {
    Moments::Enter("area entry", "area tasks", Enter);
    GameActionHandler::OnAction->Connect(Opened);
}
