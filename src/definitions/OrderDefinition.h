#pragma once
#include "definitions/Price.h"
#include "definitions/RewardItem.h"
#include "definitions/Season.h"
#include "definitions/Table.h"
#include "engine/Hook.h"

class MatchObjectDefinition;

// What a neighbour's house asks for: goods from the warehouse, some time, and what the finished order gives when it is
// taken. It stands on the board as a thing of its name.
class OrderDefinition {
public:
    using List = std::vector<const OrderDefinition*>;

    std::string PrefabName, KeyName;
    int Delay = 0; // seconds
    std::vector<PrefabItem> PricesList;
    std::vector<RewardItem> Rewards;
    std::vector<Season> Seasons; // none: it comes with the player's level
    int OpenLevel = 0;

    std::string Name() const; // of the dish

    static void LoadData() { Table<OrderDefinition>::LoadData(); }
    static const OrderDefinition* GetDefinition(const std::string& name) { return Table<OrderDefinition>::Find(name); }
    static const List& GetOrderDefinitions() { return Table<OrderDefinition>::All(); }
    // By the level at which they open; and those of a beginner.
    static List LevelOrders();
    static List GetNewBirdOrder();

    // The orders of a season, the goods that they need, and when something is needed.
    static List SeasonOrderBySeason(Season season);
    static std::vector<std::string> SeasonCrops(Season season);
    static std::vector<Season> SeasonOrderCropssByName(const std::string& crop);

    bool IsCurSeasonOrder() const { return IsOf(GetSeason()); }
    bool IsOf(Season season) const { return Contains(Seasons, season); }
    // So much is asked for only when the larder is full.
    bool IsBanquet() const;
    // The player knows all that it needs, if only by its seeds; and has it.
    bool IsPricesUnlock() const;
    bool IsPricesFull() const;
    inline static const Hook<int(const std::string& name)> InWarehouse{[](const std::string&) { return 0; }};

    static constexpr SheetInfo Sheet{
        .name = "Orders",
        .repeatedText = "ERROR:OrderDefinition Found two Match Object Definitions with the same Prefab Name! --> [",
    };
    const std::string& Key() const { return PrefabName; }
    void Read(const SheetRow& cell);
};
