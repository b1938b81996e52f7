/*
 * Reads the orders and answers questions about them: by level, by season, and whether their prices
 * are known or in stock. The list methods copy the table's list of pointers before sorting or
 * thinning it, so the shared list keeps its order. Read settles the prices, seasons and opening
 * level once, and the other methods rely on that cleaned data. Stock comes through the InWarehouse
 * hook, which answers 0 until it is set.
 */
#include "definitions/OrderDefinition.h"
#include "definitions/DiscoveryChain.h"
#include "definitions/LvDefinition.h"
#include "definitions/MatchObjectDefinition.h"

namespace {
// The sheet counts from 1 and the enum from 0: 1 becomes Season(0), 4 becomes Season(3), and 0 or
// 5 becomes NONE.
Season SeasonOf(std::string_view cell) {
    const int number = ConvertExtensions::Int(cell); // from 1
    return number >= 1 && number <= 4 ? Season(number - 1) : Season::NONE;
}
template <class T> void AddOnce(std::vector<T>& list, const T& item) {
    if (!Contains(list, item)) list.push_back(item);
}
} // namespace

// Without a first price nobody can take an order, whatever else stands in its row.
void OrderDefinition::Read(const SheetRow& cell) {
    cell("Prefab", PrefabName);
    cell("Delay", Delay);
    // The price list then stays empty, which IsPricesUnlock refuses.
    if (cell.GetString("Prices1").empty()) return;
    cell.Numbered("Prices", 3, PricesList);
    cell.Numbered("Rewards", 3, Rewards);
    cell("Key_Name", KeyName);
    std::erase_if(PricesList, [](const PrefabItem& price) { return !price; });
    std::erase_if(Rewards, [](const RewardItem& reward) { return !reward; });
    // A negative amount would lower the sum in IsBanquet.
    for (PrefabItem& price : PricesList) price.num = std::max(0, price.num);

    std::vector<std::string> seasons;
    cell("Season", seasons);
    for (const std::string& season : seasons) AddOnce(Seasons, SeasonOf(season));
    OpenLevel = LvDefinition::TryGetOrderOpenLevel(PrefabName);
}

std::string OrderDefinition::Name() const {
    const MatchObjectDefinition* dish = MatchObjectDefinition::GetDefinition(PrefabName);
    return dish ? dish->Name() : PrefabName;
}

OrderDefinition::List OrderDefinition::LevelOrders() {
    List orders = GetOrderDefinitions();
    // Stable, so orders of the same level keep their order in the table.
    std::ranges::stable_sort(orders, {}, &OrderDefinition::OpenLevel);
    return orders;
}
OrderDefinition::List OrderDefinition::GetNewBirdOrder() {
    List orders = LevelOrders();
    // Level 12 still counts as a beginner's, 13 no longer.
    std::erase_if(orders, [](const OrderDefinition* order) { return order->OpenLevel > 12; });
    return orders;
}

OrderDefinition::List OrderDefinition::SeasonOrderBySeason(Season season) {
    List orders = GetOrderDefinitions();
    std::erase_if(orders, [&](const OrderDefinition* order) { return !order->IsOf(season); });
    return orders;
}
std::vector<std::string> OrderDefinition::SeasonCrops(Season season) {
    std::vector<std::string> crops;
    for (const OrderDefinition* order : SeasonOrderBySeason(season))
        for (const PrefabItem& price : order->PricesList) AddOnce(crops, price.name);
    return crops;
}
std::vector<Season> OrderDefinition::SeasonOrderCropssByName(const std::string& crop) {
    std::vector<Season> seasons;
    for (const OrderDefinition* order : GetOrderDefinitions())
        if (Contains(order->PricesList, crop, &PrefabItem::name))
            for (const Season season : order->Seasons) AddOnce(seasons, season);
    return seasons;
}

bool OrderDefinition::IsBanquet() const {
    // The amounts of all goods are added up: 10, 12 and 8 make 30, which is just enough.
    constexpr int least = 30;
    int goods = 0;
    for (const PrefabItem& price : PricesList) goods += price.num;
    return goods >= least;
}
bool OrderDefinition::IsPricesUnlock() const {
    // The empty list needs its own test, since all_of is true for it. A price without a definition
    // counts as unknown.
    return !PricesList.empty() && std::ranges::all_of(PricesList, [](const PrefabItem& price) {
        const auto* kind = MatchObjectDefinition::GetDefinition(price.name);
        return kind &&
               (kind->IsDiscovered() || (kind->HasChain && DiscoveryChain::IsDiscoveredBreed(kind->ChainLocID())));
    });
}
bool OrderDefinition::IsPricesFull() const {
    return std::ranges::all_of(PricesList,
                               [](const PrefabItem& price) { return InWarehouse(price.name) >= price.num; });
}
