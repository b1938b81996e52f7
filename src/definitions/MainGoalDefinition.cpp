/*
 * Reads quests from their rows and tells whether one may begin. IsFullCondition goes through fog,
 * things known, level, lesson and things not yet known, and stops at the first that fails; an
 * empty text cell sets no condition. FrontGoal plays no part in it.
 */
#include "definitions/MainGoalDefinition.h"
#include "definitions/FogDefinition.h"
#include "definitions/LevelData.h"
#include "definitions/LiveEvent.h"
#include "definitions/MatchObjectDefinition.h"
#include "foundation/Terms.h"
#include "persistence/Player.h"

void MainGoalDefinition::Read(const SheetRow& cell) {
    cell("Goal ID", GoalID);
    cell("DialogId", DialogId);
    cell.OrNone("Objective Type", ObjectiveType);
    cell("Object Target Prefab Name", ObjectTargetPrefabName);
    cell("Count", Count);
    cell("CountMin", CountMin);
    cell("CountMax", CountMax);
    cell.Names("FrontGoal", FrontGoal);
    cell.Names("Unlock", Unlock);
    cell("FogCleared", FogCleared);
    cell("PieceUnlocked", PieceUnlocked);
    cell("PieceNotUnlocked", PieceNotUnlocked);
    cell("PlayerLevel", PlayerLevel);
    cell("TutorialStep", TutorialStep);
    cell("Reward1", Reward1);
    cell("Reward2", Reward2);
    cell("Reward3", Reward3);
    cell("Key - Text", KeyText);
    cell("Key - Dec", KeyDec);
    cell("Key - Help", KeyHelp);
    cell("Icon Prefab", IconPrefab);
    if (IconPrefab.empty()) IconPrefab = ObjectTargetPrefabName;
    // A row of the islands' sheet, or one that names a "Level_", must belong to a neighbour's
    // event level. The check looks into the table of levels, so that one has to be filled before
    // goals are read.
    const bool isOfIslands = cell.Place().find(Sheet.addition) != std::string::npos;
    if ((isOfIslands || PieceUnlocked.starts_with("Level_")) && !IsEventNpcGoal())
        throw BadRow("\"" + PieceUnlocked + "\" is no island");
}

bool MainGoalDefinition::IsEventNpcGoal() const {
    const LevelData* level = Table<LevelData>::Find(PieceUnlocked);
    return level && level->IsNpcEventLevel();
}
std::string MainGoalDefinition::Task() const {
    constexpr int alike = 5; // "Merge {0} alike at once"
    return Say(KeyDec, alike);
}
bool MainGoalDefinition::IsFullCondition() const {
    if (!FogCleared.empty()) {
        const MainFogDefinition* fog = MainFogDefinition::GetDefinitionByGoalID(FogCleared);
        // A fog that isn't found, or a moment outside both level and home, holds the quest back
        // just as standing fog does.
        if (!fog || !Game::InLevelOrHome() || FogDefinition::IsFogged(fog->FogGroup)) return false;
    }
    if (!PieceUnlocked.empty()) {
        const auto* kind = MatchObjectDefinition::GetDefinition(PieceUnlocked);
        // A name of a kind asks for its discovery. Any other name must be an island whose event is
        // on now.
        if (kind ? !kind->IsDiscovered() : !IsEventNpcGoal() || !LiveEvent::IsOnIn(PieceUnlocked)) return false;
    }
    if (QZUserModel::Player::Instance().curentLevel < PlayerLevel) return false;
    if (TutorialStep > 0) return false; // a lesson begins it
    // An empty or unknown name finds no kind and so holds nothing back.
    const auto* unknown = MatchObjectDefinition::GetDefinition(PieceNotUnlocked);
    return !unknown || !unknown->IsDiscovered();
}
