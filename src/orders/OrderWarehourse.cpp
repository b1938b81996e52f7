/*
 * Keeps the count of each good that orders use, adds to it with Push and takes from it with Pop.
 * Both hold to one rule, that a good in materials has a count above 0, so a missing entry means
 * none. In memory goods go by prefab name, in the save by code, and Fields translates between the
 * two. Install offers the counts to orders and levels, and puts Push among the keepers of
 * collected things.
 */
#include "orders/OrderWarehourse.h"
#include "board/DrawnObject.h"
#include "bridge/QZAnalyticsHelper.h"
#include "definitions/DiscoveryChain.h"
#include "definitions/LvDefinition.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/OrderDefinition.h"
#include "definitions/SeasonProductManager.h"
#include "foundation/DevTools.h"
#include "foundation/Game.h"
#include "foundation/Sum.h"
#include "objects/Component_Makings.h"
#include "objects/LootBundle.h"
#include "persistence/Commit.h"
#include "persistence/SavedModules.h"

namespace {
constexpr int Plenty = 60; // of one kind: enough for some days of orders
}

// The tap behaviour may be absent, so it is tested before its function is read.
bool OrderWarehourse::IsWarehourseItem(const MatchObjectDefinition& kind) {
    return kind.CanCollect && kind.TapBehavior && kind.TapBehavior->Event_CustomTapFunction == "CustomCall_PushPackgae";
}
// Looks the name up with find, since operator[] would leave an entry of 0 for each good that is
// merely asked about.
int OrderWarehourse::GetMaterialCount(const std::string& name) {
    const auto& all = Instance().materials;
    const auto found = all.find(name);
    return found == all.end() ? 0 : found->second;
}
int OrderWarehourse::Ripe(const std::string& name) {
    int ripe = 0;
    for (const Ref<DrawnObject>& thing : DrawnObject::GetAllDrawnObjects())
        if (thing->OnLivingLand()) ripe += CountIn(*thing, name);
    return ripe;
}
// A thing counts for itself and for each time the name stands in its loot. One called A that bears
// A, A and B gives 1 + 2 = 3 for A.
int OrderWarehourse::CountIn(const DrawnObject& thing, const std::string& name) {
    const Ref<LootBundle> harvest = thing.Part<LootBundle>();
    return int(thing.GetPrefabName() == name) + (harvest ? int(std::ranges::count(harvest->PrefabLoot, name)) : 0);
}
// Counts below 1 and foreign kinds are refused before operator[] can create an entry.
bool OrderWarehourse::Push(const std::string& name, int count) {
    const MatchObjectDefinition* kind = MatchObjectDefinition::GetDefinition(name);
    if (!kind || count < 1 || !IsWarehourseItem(*kind)) return false;
    int& held = Instance().materials[name];
    held = Sum(held, count);
    QZAnalyticsHelper::recordCoreAction("warehourse", count);
    AutoCommit::Soon();
    return true;
}
// The entry goes when its count reaches 0. With 3 held, asking for 5 returns false and leaves the
// 3.
bool OrderWarehourse::Pop(const std::string& name, int count) {
    auto& all = Instance().materials;
    const auto found = all.find(name);
    if (count < 1 || found == all.end() || found->second < count) return false;
    if ((found->second -= count) == 0) all.erase(found);
    AutoCommit::Soon();
    return true;
}
std::vector<OrderWarehourse::WarehourseGrid> OrderWarehourse::GetWarehouseList() {
    std::vector<WarehourseGrid> list;
    for (const auto& [name, count] : Instance().materials)
        if (const auto* kind = MatchObjectDefinition::GetDefinition(name); kind && count > 0)
            list.push_back({kind, count});
    // false sorts before true, so the negated test puts goods of the season in front; within both
    // groups the code decides.
    std::ranges::sort(list, {}, [](const WarehourseGrid& one) {
        return std::pair(!SeasonProductManager::IsCurSeasonProduct(*one.materialDef), one.materialDef->Code);
    });
    return list;
}

template <class Archive> void OrderWarehourse::Fields(Archive& archive) {
    archive.Version(std::uint8_t(1));
    if constexpr (Archive::Reads) {
        materials.clear();
        unknown.clear();
        for (int left = archive.template Read<std::uint16_t>(); left > 0; --left) {
            archive.Version(std::uint8_t(1));
            const int code = archive.template Read<std::uint16_t>(), count = archive.template Read<std::int32_t>();
            const MatchObjectDefinition* kind = MatchObjectDefinition::GetDefinitionByCode(code);
            // A code that is unknown, or no longer belongs in the warehouse, is kept apart with
            // its count instead of being lost.
            if (count > 0) (kind && IsWarehourseItem(*kind) ? materials[kind->PrefabName] : unknown[code]) = count;
        }
    } else {
        // Starts from the codes set aside at loading, so they are written back with the rest and
        // survive further saves.
        std::map<int, int> all = unknown;
        for (const WarehourseGrid& one : GetWarehouseList()) all[one.materialDef->Code] = one.count;
        archive(std::uint16_t(all.size()));
        for (const auto& [code, count] : all) {
            archive.Version(std::uint8_t(1));
            archive(std::uint16_t(code), std::int32_t(count));
        }
    }
}

void OrderWarehourse::Install() {
    SavedModules::Add<OrderWarehourse>("mk_ware");
    OrderDefinition::InWarehouse.Answer(GetMaterialCount);
    // The first warehouse good in the seed's chain decides, and later ones are not looked at. 59
    // of it are not plenty, 60 are.
    LvDefinition::HasPlenty.Answer([](const std::string& seed) {
        const MatchObjectDefinition* kind = MatchObjectDefinition::GetDefinition(seed);
        if (!kind) return false;
        for (const auto* grown : DiscoveryChain::GetChainListByKeyChain(kind->ChainLocID()))
            if (IsWarehourseItem(*grown)) return GetMaterialCount(grown->PrefabName) >= Plenty;
        return false;
    });
    // The answer tells whether the things were taken in. In the zoo area it is false before Push
    // is tried, so the stock stays as it is.
    Component_Makings::Keepers->push_back(
        [](const std::string& name, int count) { return !Game::InAnZooArea() && Push(name, count); });
    DevTools::AddState("warehouse", [] {
        Json::Object all;
        for (const auto& [name, count] : Instance().materials) all.emplace_back(name, count);
        return Json(std::move(all));
    });
    // Fills up to count without taking anything away: for 50 with 20 held it pushes 30, while with
    // 60 held it would push -10, which Push refuses.
    DevTools::AddCommand("goods", "so many of all that orders ask for lie in the warehouse", [](int count) {
        for (const OrderDefinition* order : OrderDefinition::GetOrderDefinitions())
            for (const PrefabItem& price : order->PricesList) Push(price.name, count - GetMaterialCount(price.name));
    });
}
