/*
 * Answers what a level of the player opens, gives and allows. What is open is merged from the rows
 * of level 1 up to the level asked for, in that order, so that a later row can change an earlier
 * one. Where the season's rules hold, crops and goods come from SeasonProductManager instead.
 * GiveLevelRewards and UpdateLvOverrideWeightList read the player's current level, so it has to be
 * raised before they are called.
 */
#include "definitions/LvDefinition.h"
#include "definitions/Currencies.h"
#include "definitions/EconTypes.h"
#include "definitions/OrderDefinition.h"
#include "definitions/Rewards.h"
#include "definitions/SeasonProductManager.h"
#include "persistence/Player.h"

constinit const Hook<void(std::vector<RewardItem>)> LvDefinition::GiveRewards{
    [](std::vector<RewardItem> rewards) { Rewards::Grant(rewards, EnumEconEarnType::LEVEL_UPDATE); }};

void LvDefinition::Read(const SheetRow& cell) {
    cell("Index", IndexLv);
    cell("Experience", RequireExperience);
    cell("EnergyCap", EnergyCap);
    cell("Rewards_Coins", RewardCoins);
    cell("Rewards_Crystals", RewardCrystals);
    cell("Rewards_Energy", RewardEnergy);
    cell.Numbered("Orders", 5, Orders, SheetRow::ListEnd::Last);
    cell.Numbered("Piece", 2, Pieces, SheetRow::ListEnd::Last);
    cell.Numbered("Resources", 2, Resources, SheetRow::ListEnd::Last);
}

int LvDefinition::TryGetOrderOpenLevel(const std::string& order) {
    // The first row in the table's order wins. An order that comes in with a weight of 2 is passed
    // over until some row gives it exactly 1.
    for (const LvDefinition* level : Table<LvDefinition>::All())
        if (const auto* pair = level->Orders.GetPairByName(order); pair && pair->Weight == 1) return level->IndexLv;
    return INT32_MAX;
}
int LvDefinition::EnergyCapAt(int level) {
    const LvDefinition* row = GetDefinition(level);
    // A level without a row has the base cap, and a row can only raise it: a smaller EnergyCap has
    // no effect.
    return std::max(Currencies::k_energyBaseCap, row ? row->EnergyCap : 0);
}

WeightDefinitionList LvDefinition::OpenAt(int level, WeightDefinitionList LvDefinition::* list) {
    WeightDefinitionList open;
    // Levels without a row are skipped. A level of 0 gives an empty list, so for level 1 NewOrders
    // finds nothing that came before.
    for (int i = 1; i <= level; ++i)
        if (const LvDefinition* row = GetDefinition(i)) open.AddRange(row->*list);
    return open;
}
WeightDefinitionList LvDefinition::Open(WeightDefinitionList LvDefinition::* list) {
    return OpenAt(PlayerLevel(), list);
}

WeightDefinitionList LvDefinition::GetWeightList() {
    WeightDefinitionList all, wanted;
    const auto add = [&](const std::string& name, int weight) {
        // The weights stay as they are when a full crop drops out. Of 2, 3 and 5 with the last one
        // full, the first comes 2 times in 5 and the second 3 times in 5.
        all.Add(name, weight);
        if (!HasPlenty(name)) wanted.Add(name, weight);
    };
    if (SeasonProductManager::RulesHere()) {
        for (const auto* first : SeasonProductManager::GetAllCurSeasonProductFirstLevel()) add(first->PrefabName, 1);
    } else {
        // The list has a name so that it lives as long as the loop over its elements.
        const WeightDefinitionList open = LvPieces();
        for (const auto& [name, weight] : open.Elements())
            if (weight > 0 && !name.empty()) add(name, weight);
    }
    return wanted.IsNullOrEmpty() ? all : wanted;
}
WeightDefinitionList LvDefinition::GetGoods() {
    return SeasonProductManager::RulesHere() ? SeasonProductManager::GetCurSeasonFruits() : LvResources();
}

void LvDefinition::GiveLevelRewards() {
    const LvDefinition* row = GetDefinition(PlayerLevel());
    if (!row) return;
    // A negative cell counts as 0, so a new level takes nothing away.
    GiveRewards({{"Coins", std::max(0, row->RewardCoins)},
                 {"Crystals", std::max(0, row->RewardCrystals)},
                 {"Energy", std::max(0, row->RewardEnergy)}});
}

// The very first order is taught in a lesson, and what an earlier level ended doesn't come back.
std::vector<const OrderDefinition*> LvDefinition::NewOrders(int level) {
    std::vector<const OrderDefinition*> orders;
    const LvDefinition* row = GetDefinition(level);
    if (!row) return orders;
    const WeightDefinitionList before = OpenAt(level - 1, &LvDefinition::Orders);
    for (const auto& [name, weight] : row->Orders.Elements()) {
        // A weight of 0 from an earlier level bars the order, even if this row gives it a weight
        // again. An order that no earlier level names passes.
        const auto* known = before.GetPairByName(name);
        const OrderDefinition* order = OrderDefinition::GetDefinition(name);
        if (weight > 0 && order && name != "RC_I" && (!known || known->Weight > 0)) orders.push_back(order);
    }
    return orders;
}
void LvDefinition::UpdateLvOverrideWeightList() {
    const auto orders = NewOrders(PlayerLevel());
    if (!orders.empty() && !SeasonProductManager::CanUseSeasonOrder()) OnNewOrders->Raise(orders);
}
