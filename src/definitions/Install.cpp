#include "definitions/Install.h"
#include "definitions/BranchDefinition.h"
#include "definitions/BringSceneRewards.h"
#include "definitions/ChestDefinition.h"
#include "definitions/Currencies.h"
#include "definitions/LevelData.h"
#include "definitions/LootTable.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/MatchRecipe.h"
#include "definitions/ObjectDefState.h"
#include "definitions/Reports.h"
#include "definitions/Rewards.h"
#include "engine/Moments.h"
#include "persistence/Player.h"
#include "persistence/SavedModules.h"

void InstallDefinitions() {
    Reports::Install();
    SavedModules::Add({.key = "coin", .saveValues = Currencies::SaveValues, .loadValues = Currencies::LoadValues});
    SavedModules::Add({.key = "mk_def", .save = ObjectDefState::WriteStream, .load = ObjectDefState::ReadStream});
    SavedModules::Add<BringSceneRewards>("mk_cacherewards");
    Rewards::SetReceiver("Experience", [](const RewardItem& reward, const Rewards::From&) {
        QZUserModel::Player::Instance().UpdateExprience(reward.Num);
        return true;
    });
    Moments::Enter("load", "LootTables", LootTable::LoadData);
    Moments::Enter("load", "MatchRecipes", MatchRecipe::LoadData);
    Moments::Enter("load", "BranchDefinition", BranchDefinition::LoadData);
    Moments::Enter("load", "MatchObjectDefinitions", MatchObjectDefinition::LoadData);
    Moments::Enter("load", "ChestDefinition", ChestDefinition::LoadData);
    Moments::Enter("load", "LevelData", Table<LevelData>::LoadData);
}
