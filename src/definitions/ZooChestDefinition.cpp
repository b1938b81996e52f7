/*
 * Decides which animals come out of zoo chests and animal boxes. Both start from the youngest of
 * each family: a chest filters them by rarity and by whether the breed is discovered, then takes
 * its amounts from its row in the sheet, while a box looks for its own animal category and has a
 * fixed range. The results are lists of prefab names in which a name stands once for each piece.
 */
#include "definitions/ZooChestDefinition.h"
#include "definitions/CategoryID.h"
#include "definitions/DiscoveryChain.h"
#include "definitions/Extensions.h"
#include "definitions/MatchObjectDefinition.h"
#include "foundation/RandomUtil.h"

namespace {
using enum RarityID;
using Kind = MatchObjectDefinition;
using Names = std::vector<std::string>;

// The youngest of every family.
std::vector<const Kind*> Young() {
    std::vector<const Kind*> young = Kind::GetDefinitionsForCategory("zoopack");
    std::erase_if(young, [](const Kind* kind) {
        return !kind->HasCategory(CategoryID::creature) || !kind->HasChain ||
               DiscoveryChain::GetFirstPosition(kind->locKey_Chain) != kind;
    });
    return young;
}
} // namespace

Names ZooChestDefinition::AnimalsOf(RarityID rarity) {
    Names animals;
    // Kinds without rarity data are left out, as are breeds not yet discovered, so the list can be
    // empty for a new player.
    for (const Kind* kind : Young())
        if (kind->Rarity && kind->Rarity->Rareness == rarity && DiscoveryChain::IsDiscoveredBreed(kind->locKey_Chain))
            animals.push_back(kind->PrefabName);
    return animals;
}

void ZooChestDefinition::Read(const SheetRow& cell) {
    cell("Uid", templateId);
    // Limits of 0 to 100 keep a mistyped cell from filling the board with pieces.
    cell("CommonAmount", CommonAmount, 0, 100);
    cell("RareAmount", RareAmount, 0, 100);
    cell("LegendaryAmount", LegendaryAmount, 0, 100);
}

Names ZooChestDefinition::GetPieceAmoutReward(RarityID rarity, const RangeI& amount) {
    const Names animals = amount.Max > 0 ? AnimalsOf(rarity) : Names();
    if (animals.empty()) return {};
    // One animal is drawn and then repeated: an amount of 3 gives three pieces of the same animal,
    // not three draws.
    return Names(std::size_t(std::max(0, amount.Random())), RandomUtil::RandomElement(animals));
}

bool ZooChestDefinition::IsAnimalBox(const Kind& kind) {
    return kind.HasCategory(CategoryID::box);
}
Names ZooChestDefinition::OpenAnimalBox(const Kind& box) {
    const RangeI count{7, 10};
    const std::string animal = Extensions::GetAnimalCategory(&box);
    for (const Kind* kind : Young())
        if (kind->HasCategory(animal)) return Names(std::size_t(count.Random()), kind->PrefabName);
    return {};
}

Names ZooChestDefinition::OpenZooChestByTap(const Kind& chest) {
    Names animals;
    // A chest without a row in the sheet gives an empty list.
    if (const ZooChestDefinition* row = GetDefinition(chest.PrefabName))
        for (const auto& [rarity, amount] :
             {std::pair(Common, row->CommonAmount), {Rare, row->RareAmount}, {Legendary, row->LegendaryAmount}})
            std::ranges::move(GetPieceAmoutReward(rarity, amount), std::back_inserter(animals));
    return animals;
}

Names ZooChestDefinition::GetChestObjectChancePrefabs(const Kind& chest) {
    const ZooChestDefinition* row = GetDefinition(chest.PrefabName);
    // Lists what may come, without drawing amounts. A chest without a row shows the common animals
    // only.
    Names animals = AnimalsOf(Common);
    if (row && (row->RareAmount.Max > 0 || row->LegendaryAmount.Max > 0))
        std::ranges::move(AnimalsOf(Rare), std::back_inserter(animals));
    if (row && row->LegendaryAmount.Max > 0) std::ranges::move(AnimalsOf(Legendary), std::back_inserter(animals));
    return animals;
}

RarityID ZooChestDefinition::GetRarityID(const Kind& chest) {
    constexpr RarityID rarities[] = {NONE, Common, Rare, Legendary};
    // The level is the index: 2 gives Rare. The test keeps levels outside 1 to 3 from reading past
    // the array.
    return chest.ItemLevel >= 1 && chest.ItemLevel <= 3 ? rarities[chest.ItemLevel] : NONE;
}
