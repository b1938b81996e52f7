/*
 * Keeps which lands were bought and when each pack was last bought, and moves both to and from
 * PlayerDataPrefs. Install hands SavedModules the two callbacks that do so. Save writes a flag for
 * each land in the table below and packs the times, as ticks, into one JSON object; Load reads the
 * same keys back. The other sets of the class aren't written by Save.
 */
#include "purchases/ShopSaveManager.h"
#include "foundation/Clock.h"
#include "foundation/TimeStamp.h"
#include "persistence/SavedModules.h"

namespace {
constexpr const char* TimesKey = "lastByData";
struct Land {
    const char *saveID, *key;
};
// The order counts: the first four are those at home, the last four those in the zoo, and the
// PurchaseAll methods pick them by position. A land that isn't listed can be bought, but Save
// passes over it.
constexpr Land Lands[] = {
    {"premium_land", "land1"},          {"premium_land_2", "land2"},        {"premium_land_3", "land3"},
    {"premium_land_4", "land4"},        {"zoo_premium_land1", "zoo_land1"}, {"zoo_premium_land2", "zoo_land2"},
    {"zoo_premium_land3", "zoo_land3"}, {"zoo_premium_land4", "zoo_land4"},
};
} // namespace

void ShopSaveManager::Install() {
    SavedModules::Add(
        {.key = "land1", .saveValues = [] { Instance().Save(); }, .loadValues = [] { Instance().Load(); }});
}

void ShopSaveManager::PurchaseNow(const PremiumCurrencyPackDefinition& pack) {
    // A later purchase overwrites the earlier one, so there is one time for each pack.
    lastBuyDataTimeDict[pack.SaveID] = TimerService::UtcNow();
}
bool ShopSaveManager::IsBuyToday(const std::string& saveID) const {
    const auto found = lastBuyDataTimeDict.find(saveID);
    return found != lastBuyDataTimeDict.end() && DateTimeExtensions::IsToday(found->second);
}

std::int64_t ShopSaveManager::GetBuyTime(const std::string& saveID) const {
    const auto found = lastBuyDataTimeDict.find(saveID);
    return found == lastBuyDataTimeDict.end() ? 0 : found->second.Ticks();
}
bool ShopSaveManager::PurchaseAllPremiumLand_Home() const {
    return std::ranges::all_of(std::span(Lands).first(4), [this](const Land& land) { return IsBought(land.saveID); });
}
bool ShopSaveManager::PurchaseAllPremiumLand_Event() const {
    return std::ranges::all_of(std::span(Lands).last(4), [this](const Land& land) { return IsBought(land.saveID); });
}
void ShopSaveManager::NewUnlockActivated(const std::string& id) {
    // insert leaves the set as it was when the id is there already; only the log tells.
    if (!PlayerActivatedUnlocks.insert(id).second)
        Log::Error("ShopSaveManager already contains " + id +
                   " in its PlayerAcivatedUnlocks list, but you're trying to add it again.");
}

void ShopSaveManager::Save() const {
    PlayerDataPrefs& prefs = PlayerDataPrefs::Instance();
    for (const Land& land : Lands) prefs.SetBool(land.key, IsBought(land.saveID));
    Json::Object times;
    for (const auto& [pack, time] : lastBuyDataTimeDict) times.emplace_back(pack, time.Ticks());
    prefs.SetString(TimesKey, Json(std::move(times)).Write());
}
void ShopSaveManager::Load() {
    PlayerDataPrefs& prefs = PlayerDataPrefs::Instance();
    // A flag that isn't set takes nothing away from the set.
    for (const Land& land : Lands)
        if (prefs.GetBool(land.key)) lands.insert(land.saveID);
    for (const auto& [pack, ticks] : prefs.GetCustomObject(TimesKey).Members())
        lastBuyDataTimeDict[pack] = DateTime::FromTicks(ConvertExtensions::Long(ticks.ToText()));
}
