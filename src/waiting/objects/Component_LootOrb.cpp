/*
 * Fills an orb with loot and prices it by that. Start draws from the table of the thing's tap,
 * AddTreasure puts each name into the LootBundle, and the sell value is set anew after each
 * addition.
 */
#include "waiting/objects/Component_LootOrb.h"
#include "board/DrawnObject.h"
#include "definitions/CategoryID.h"
#include "definitions/LootTable.h"
#include "definitions/MatchObjectDefinition.h"
#include "objects/LootBundle.h"

void Component_LootOrb::AddTreasure(std::string name) {
    Thing().Add<LootBundle>().AddLoot(std::move(name));
    RefreshDynamicSellValue();
}
void Component_LootOrb::AddAllTreasures(const LootBundle& bundle) {
    // Goes over a copy, because the bundle may be the orb's own, which grows in the loop.
    for (const std::string& name : std::vector(bundle.PrefabLoot)) AddTreasure(name);
}
void Component_LootOrb::RefreshDynamicSellValue() {
    if (const Ref<LootBundle> loot = Thing().Part<LootBundle>(); loot && loot->HasLoot())
        Thing().SetDynamicSellValue(loot->GetSellValueOfLoot());
}
void Component_LootOrb::Start() {
    const Ref<LootBundle> loot = Thing().Part<LootBundle>();
    const auto& tap = Thing().OriginalDefinition()->TapBehavior;
    const auto table = tap ? LootTable::GetLoot_CreateIfNecessary(tap->CreateOnTap) : nullptr;
    // An orb that already has loot gets no more. An empty draw still uses up one of the count, so
    // there may be fewer treasures than that.
    if (table && !(loot && loot->HasLoot()))
        for (int left = tap->CreationCount_Range.Random(); left > 0; --left)
            if (std::string name = table->DropPrefab(); !name.empty()) AddTreasure(std::move(name));
    RefreshDynamicSellValue();
}

void Component_LootOrb::Install() {
    ObjectParts::Enter<Component_LootOrb>("LootOrb",
                                          [](const auto& kind) { return kind.HasCategory(CategoryID::LootOrbs); });
}
