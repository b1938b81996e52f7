#pragma once
#include "definitions/RewardItem.h"
#include "definitions/Table.h"
#include "definitions/Weighted.h"
#include "engine/Hook.h"
#include "engine/Signal.h"

class OrderDefinition;

// A level of the player: what it takes to leave it, what reaching it gives, and what opens with it. What opens stays
// open; a later level may change its weight, and end it with 0.
class LvDefinition {
public:
    int IndexLv = 0, RequireExperience = 0, EnergyCap = 0;
    int RewardCoins = 0, RewardCrystals = 0, RewardEnergy = 0;
    WeightDefinitionList Orders, Pieces, Resources; // orders of neighbours; crops in chests and loot; goods in chests

    static void LoadData() { Table<LvDefinition>::LoadData(); }
    static const LvDefinition* GetDefinition(int level) { return Table<LvDefinition>::Find(level); }
    // The level at which an order opens, by a weight of exactly 1; the highest number for one that never does.
    static int TryGetOrderOpenLevel(const std::string& order);
    // How much energy a player of that level can hold.
    static int EnergyCapAt(int level);

    // All that is open to the player.
    static WeightDefinitionList LvOrders() { return Open(&LvDefinition::Orders); }
    static WeightDefinitionList LvPieces() { return Open(&LvDefinition::Pieces); }
    static WeightDefinitionList LvResources() { return Open(&LvDefinition::Resources); }
    // Of what grows from that seed the larder is full.
    inline static const Hook<bool(const std::string& seed)> HasPlenty{[](const std::string&) { return false; }};
    // The crops that may drop now; from level 13 on those of the season. A crop of which the larder is full is left
    // out, unless all are.
    static WeightDefinitionList GetWeightList();
    // The same for baskets of what they bear.
    static WeightDefinitionList GetGoods();
    static std::string DropLvProductPrefab() { return GetWeightList().GetRandomElementWeighted(); }

    // ---- The player reached his next level.

    // Given at once, unless somebody shows it first and hands it out then.
    static const Hook<void(std::vector<RewardItem>)> GiveRewards;
    static void GiveLevelRewards();
    // Neighbours may ask for something new.
    inline static PerRun<Signal<const std::vector<const OrderDefinition*>&>> OnNewOrders;
    static void UpdateLvOverrideWeightList();

    static constexpr SheetInfo Sheet{
        .name = "Lv",
        .repeatedText = "ERROR:LvDefinition Found two Match Object Definitions with the same Prefab Name! --> [",
    };
    int Key() const { return IndexLv; }
    void Read(const SheetRow& cell);

private:
    static WeightDefinitionList Open(WeightDefinitionList LvDefinition::* list);
    static WeightDefinitionList OpenAt(int level, WeightDefinitionList LvDefinition::* list);
    static std::vector<const OrderDefinition*> NewOrders(int level);
};
