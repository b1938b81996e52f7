/*
 * Connects the definitions with the rest of the game at the start. Most of it hands functions over
 * to be called later: loaders for the sheets, handlers for a level-up or an area entry, listeners
 * for signals, and pairs that save and load. Values such as the player's level are therefore read
 * inside the handlers, when they run, and not during the installation. InstallDefinitions is the
 * only way in, and each helper above it covers one concern.
 */
#include "definitions/Install.h"
#include "bridge/CloudDocument.h"
#include "definitions/ArchievementDefinition.h"
#include "definitions/BranchDefinition.h"
#include "definitions/BringSceneRewards.h"
#include "definitions/ChestDefinition.h"
#include "definitions/ComplexDefinition.h"
#include "definitions/Conditions.h"
#include "definitions/ConfigService.h"
#include "definitions/Currencies.h"
#include "definitions/DailyGoalDefinition.h"
#include "definitions/DialogDefinition.h"
#include "definitions/EconTypes.h"
#include "definitions/EUtils.h"
#include "definitions/FogDefinition.h"
#include "definitions/GoalManager.h"
#include "definitions/LevelData.h"
#include "definitions/LootTable.h"
#include "definitions/LotteryDefinition.h"
#include "definitions/LvDefinition.h"
#include "definitions/MainGoalDefinition.h"
#include "definitions/MarketDefinition.h"
#include "definitions/MatchRecipe.h"
#include "definitions/MistLandDefinition.h"
#include "definitions/ObjectDefState.h"
#include "definitions/ObstacleDefinition.h"
#include "definitions/OrderDefinition.h"
#include "definitions/PieceDefinitions.h"
#include "definitions/ProfileDefinition.h"
#include "definitions/ReadGoods.h"
#include "definitions/Remote.h"
#include "definitions/Reports.h"
#include "definitions/Rewards.h"
#include "definitions/SeasonProductManager.h"
#include "definitions/ZooChestDefinition.h"
#include "engine/Moments.h"
#include "foundation/DevTools.h"
#include "foundation/Game.h"
#include "foundation/LoadScript.h"
#include "persistence/Player.h"
#include "persistence/SavedModules.h"

namespace {
// The loaders are entered under the moment "load" with a name for each. Types with a LoadData of
// their own pass that one, which may do more than fill the table; the others pass the one of Table
// directly.
void EnterTables() {
    Moments::Enter("load", "DialogDefinition", DialogDefinition::LoadData);
    Moments::Enter("load", "MistLandDefinition", MistLandDefinition::LoadData);
    Moments::Enter("load", "LvDefinition", LvDefinition::LoadData);
    Moments::Enter("load", "LootTables", LootTable::LoadData);
    Moments::Enter("load", "MatchRecipes", MatchRecipe::LoadData);
    Moments::Enter("load", "BranchDefinition", BranchDefinition::LoadData);
    Moments::Enter("load", "MatchObjectDefinitions", MatchObjectDefinition::LoadData);
    Moments::Enter("load", "OrderDefinition", OrderDefinition::LoadData);
    Moments::Enter("load", "ChestDefinition", ChestDefinition::LoadData);
    Moments::Enter("load", "ObstacleDefinition", ObstacleDefinition::LoadData);
    Moments::Enter("load", "PiecesMakingDefinition", Table<PiecesMakingDefinition>::LoadData);
    Moments::Enter("load", "PiecesMineDefinition", Table<PiecesMineDefinition>::LoadData);
    Moments::Enter("load", "LevelData", Table<LevelData>::LoadData);
    Moments::Enter("load", "ProfileDefinition", ProfileDefinition::LoadData);
    Moments::Enter("load", "MainGoalDefinition", Table<MainGoalDefinition>::LoadData);
    Moments::Enter("load", "DailyGoalDefinition", DailyGoalDefinition::LoadData);
    Moments::Enter("load", "ZooExperienceDefinition", Table<ZooExperienceDefinition>::LoadData);
    Moments::Enter("load", "MainFogDefinition", MainFogDefinition::LoadData);
    Moments::Enter("load", "ZooFogDefinition", ZooFogDefinition::LoadData);
    Moments::Enter("load", "MarketDefinition", MarketDefinition::LoadData);
    Moments::Enter("load", "LotteryDefinition", LotteryDefinition::LoadData);
    Moments::Enter("load", "PieceSpawnDefinition", Table<PieceSpawnDefinition>::LoadData);
    Moments::Enter("load", "ZooChestDefinition", ZooChestDefinition::LoadData);
}

void FollowThePlayersLevel() {
    using Player = QZUserModel::Player;
    // A level without a row is answered with nullopt and not with 0, so that the caller can tell a
    // missing level from one that costs nothing.
    Player::RequireExperience.Answer([](int level) {
        const LvDefinition* row = LvDefinition::GetDefinition(level);
        return row ? std::optional(row->RequireExperience) : std::nullopt;
    });
    Moments::Enter("area entry", "rewards owed", Rewards::OfferOwed);
    Moments::Enter("level-up", "rewards", LvDefinition::GiveLevelRewards);
    Moments::Enter("level-up", "LvDefinition", LvDefinition::UpdateLvOverrideWeightList);
    // Wrapped in a lambda so that the level is read at the level-up; an argument bound here would
    // stay at the level of the start.
    Moments::Enter("level-up", "Currencies", [] { Currencies::ReachLevel(PlayerLevel()); });
    ComplexDefinition::DropLvProduct.Answer(LvDefinition::DropLvProductPrefab);
    ComplexDefinition::InSeason.Answer(SeasonProductManager::FindCurSeasonChangePrefabName);
    // The name must be the same as the one that LootTable asks its sources for. The function is
    // called again at each weighted drop, so a changed list takes effect without a new table.
    LootTable::SetSource("#LvProduct", LvDefinition::GetWeightList);
    // Outside a home area the experience isn't added, and false tells the caller that the reward
    // wasn't taken.
    Rewards::SetReceiver("experience", [](const RewardItem& reward, const Rewards::From&) {
        if (!Game::InAHomeArea()) return false;
        Player::Instance().UpdateExprience(reward.Num);
        return true;
    });
}

void LetGoalsFollow() {
    // This closes the path from GameActionHandler::RegisterAction to the goals: the signal brings
    // the action to Count, which picks the goals of the current area.
    GameActionHandler::OnAction->Connect(GoalManager::Count);
    // The second argument is the amount before the change. It isn't compared, so spending wands
    // leads to a check just as gaining them does.
    Currencies::OnChanged->Connect([](CurrencyID id, int) {
        if (id == CurrencyID::MagicWand && Game::InAHomeArea()) GoalManager::CheckMainFogUnLock();
    });
    Moments::Enter("level-up", "goals", [] {
        if (Game::InAHomeArea()) GoalManager::CheckMainFogUnLock();
    });
}

// "coins,25", "PR_A1,3", "PR_A1,3,Zoo"
void GiveReward(const std::string& text) {
    // The whole text is refused if one of its goods is unknown, so nothing is granted by halves.
    // The test for an empty list is needed because all_of is true when there is nothing to look
    // at.
    const std::vector<RewardItem> goods = ReadGoods(text);
    if (goods.empty() || !std::ranges::all_of(goods, Rewards::IsKnown, &RewardItem::PrefabName))
        throw std::invalid_argument("there is no such reward");
    Rewards::Grant(goods, EnumEconEarnType::DEBUG);
}
void LetTestersSetMoney() {
    // Static, because the functions entered below use it long after this one has returned. The
    // commands and the shown state share it, so a currency that is added here appears in both.
    static constexpr std::pair<const char*, CurrencyID> currencies[] = {
        {"Coins", CurrencyID::Emblems},           {"Gems", CurrencyID::Premium},
        {"Energy", CurrencyID::Energy},           {"MagicWand", CurrencyID::MagicWand},
        {"EventEnergy", CurrencyID::EventEnergy}, {"NpcEventEnergy", CurrencyID::NpcEventEnergy},
    };
    for (const auto& [name, id] : currencies)
        DevTools::AddCommand(name, "so many there are", [id](int amount) {
            // Has to be read before the new amount is set, since listeners are told the old one.
            // Setting 10 coins to 25 raises the signal with Emblems and 10.
            const int before = Currencies::GetCurrencyAmount(id);
            Currencies::SetCurrencyAmount(id, amount);
            // Raised by hand here so that whoever follows the currencies notices; for wands at
            // home this also leads to the check of the fogs.
            Currencies::OnChanged->Raise(id, before);
        });
    DevTools::AddCommand("give", "as a reward: coins,25 or PR_A1,3 or PR_A1,3,Zoo", GiveReward);
    DevTools::AddState("currencies", [] {
        Json::Object money;
        for (const auto& [name, id] : currencies) money.push_back({name, Currencies::GetCurrencyAmount(id)});
        return money;
    });
}

// Each module has its own key in the save and a pair of functions that must agree on the format.
// Some work on values, as the coins do, and others on a stream, as ObjectDefState does; the two
// kinds of fields aren't interchangeable. Only the currencies are marked as vital.
void SaveWhatThePlayerHas() {
    SavedModules::Add(
        {.key = "coin", .saveValues = Currencies::SaveValues, .loadValues = Currencies::LoadValues, .vital = true});
    SavedModules::Add({.key = "merge_five_count",
                       .saveValues = ArchievementDefinition::Save,
                       .loadValues = ArchievementDefinition::Load});
    SavedModules::Add({.key = "mk_def", .save = ObjectDefState::WriteStream, .load = ObjectDefState::ReadStream});
    SavedModules::Add<BringSceneRewards>("mk_cacherewards");
}
} // namespace

void InstallDefinitions() {
    // Initialize runs when this wait is called, not while it is entered.
    LoadScript::waits.Enter("ConfigJson", {[] { return ConfigService::Initialize(true); }});
    // An empty document is only warned about and still goes to Parse, which therefore has to cope
    // with one. It fits mayBeEmpty below.
    const auto takeSwitches = [](const Json& document) {
        if (document.IsNullOrEmpty()) Log::Warning("GameNetConfig setting is null!");
        GameNetConfig::Parse(document);
    };
    CloudDocument::Add("configs_buff", "game_net_config", takeSwitches, {.again = 600, .mayBeEmpty = true});
    Reports::Install();
    EnterTables();
    Conditions::Install();
    FollowThePlayersLevel();
    LetGoalsFollow();
    SaveWhatThePlayerHas();
    LetTestersSetMoney();
    EUtils::Install();
    // Energies are brought up to date with each update of the game, and not only when somebody
    // asks for their amount.
    Game::OnUpdate->Connect(Currencies::UpdateAllEnergies);
}
