/*
 * Finds packs that are sold for money and works out their price, goods and icon. Packs stand in
 * two places: the table of the sheet, and the ones that Register and Renew add while the game
 * runs. Lookups by SaveID and by product number ask the sheet first and then the added ones, so a
 * row of the sheet wins.
 */
#include "definitions/Catalogue.h"
#include "bridge/Region.h"

namespace {
using Pack = PremiumCurrencyPackDefinition;
// A deque, because the lookups hand out pointers to its elements: adding at the end leaves those
// in place, where a vector might move them.
PerRun<std::deque<Pack>> registered;
} // namespace

int Pack::PayID() const {
    return ConvertExtensions::Int(OrvelID);
}
// Cost stays as it is when no pack has this product number.
void Pack::TakeCost() {
    if (const Pack* sold = GetPackByPayID(PayID())) Cost = sold->Cost;
}
std::vector<RewardItem> Pack::Goods() const {
    std::vector<RewardItem> goods = BundleItems;
    if (NumberOfGems > 0) goods.insert(goods.begin(), {"Gems", NumberOfGems});
    return goods;
}
std::string Pack::LocalizedCost() const {
    return Cost > 0 && !ServerlessConnect::IsCN() ? "$" + Text::Of(Cost) : "???";
}
std::string Pack::IconName() const {
    if (!IconPrefab.empty()) return IconPrefab;
    // From large to small, since the first size reached wins: 700 gems miss 4500 and 2000 and get
    // Medium, 249 get Tiny.
    constexpr std::pair<int, const char*> sizes[] = {{4500, "PremiumPack_VeryLarge"},
                                                     {2000, "PremiumPack_Large"},
                                                     {600, "PremiumPack_Medium"},
                                                     {250, "PremiumPack_Small"}};
    for (const auto& [gems, icon] : sizes)
        if (NumberOfGems >= gems) return icon;
    return "PremiumPack_Tiny";
}

const Pack* Pack::GetPackBySaveID(const std::string& saveID) {
    if (const Pack* pack = Table<Pack>::Find(saveID)) return pack;
    const auto found = std::ranges::find(*registered, saveID, &Pack::SaveID);
    return found == registered->end() ? nullptr : &*found;
}
const Pack* Pack::GetPackByPayID(int payID) {
    // Compared as text, so a product written "012" is not found by 12.
    const std::string product = std::to_string(payID);
    for (const Pack* pack : Table<Pack>::All())
        if (pack->OrvelID == product) return pack;
    const auto found = std::ranges::find(*registered, product, &Pack::OrvelID);
    return found == registered->end() ? nullptr : &*found;
}
std::vector<const Pack*> Pack::GetPackByPayIDList(int payID) {
    const std::string product = std::to_string(payID);
    std::vector<const Pack*> packs = Table<Pack>::All();
    for (const Pack& pack : *registered) packs.push_back(&pack);
    std::erase_if(packs, [&](const Pack* pack) { return pack->OrvelID != product; });
    return packs;
}
const Pack* Pack::GetPackBy(std::string Pack::* name, const std::string& product) {
    const auto& all = Table<Pack>::All(); // only these have one
    const auto found = std::ranges::find_if(all, [&](const Pack* pack) { return pack->*name == product; });
    // A pack without a name in this store has an empty one, so an empty question would otherwise
    // match it.
    return product.empty() || found == all.end() ? nullptr : *found;
}
const Pack* Pack::Register(Pack pack) {
    if (!GetPackBySaveID(pack.SaveID)) return &registered->emplace_back(std::move(pack));
    Log::Error("PremiumCurrencyPackDefinition saveId repeat!!saveId: " + pack.SaveID);
    return nullptr;
}
// Overwrites the element itself, so pointers handed out before show the new contents. A SaveID
// that only the sheet has goes on to Register, which refuses it.
const Pack* Pack::Renew(Pack pack) {
    const auto known = std::ranges::find(*registered, pack.SaveID, &Pack::SaveID);
    if (known == registered->end()) return Register(std::move(pack));
    *known = std::move(pack);
    return &*known;
}

void Pack::Read(const SheetRow& cell) {
    if (!cell.Has("AppleID")) throw BadRow("has no \"AppleID\": nobody sells it");
    cell("Save ID", SaveID);
    cell("Orvel ID", OrvelID);
    cell("Cost", Cost);
    cell("Amount", NumberOfGems);
    // Gaps among the four columns are skipped, so the goods close up.
    for (int i = 1; i <= 4; ++i) {
        const std::string column = "Bundle Item " + std::to_string(i);
        if (!cell.Has(column)) continue;
        BundleItem& item = BundleItems.emplace_back(cell.GetString(column), 1, RewardTargetType::Garden);
        cell(column + " Count", item.Num);
    }
    cell("Name", Name);
    cell("Icon Prefab", IconPrefab);
    cell("Analytics Name", DebugAnalyticsStoreItemName);
    cell("Key - Sizzle", SizzleTextLocKey);
    cell("Value Sticker Multiple", ValueStampText);
    cell("AppleID", AppleProductID);
    cell("GooglePlayID", GooglePlayProductID);
    cell("Subscription Days", SubscriptionDays);
    cell("Limite to One?", LimitToOne);
    cell("Currency Pack?", IsCurrencyPack);
    cell.Names("Tag", Tags);
}
