/*
 * Works out what a chest may give, from its row in the sheet and from the state of the player.
 * GetLots pairs each amount of the row with a weighted list; opening draws from these lots and the
 * preview takes their averages, so both follow the same rules. The lots are built anew on each
 * call, because the lists depend on the level and the neighbours of the moment.
 */
#include "definitions/ChestDefinition.h"
#include "definitions/CategoryID.h"
#include "definitions/DiscoveryChain.h"
#include "definitions/EUtils.h"
#include "definitions/LvDefinition.h"
#include "persistence/Player.h"

namespace {
// Which of the things in a chest are shown first.
int GetSortOrder(const MatchObjectDefinition& kind) {
    using enum CategoryID;
    // The first category that fits counts, so a building that is also a product sorts as 0.
    constexpr std::pair<CategoryID, int> orders[] = {{building, 0}, {character, 1}, {creature, 1}, {spawnA, 2},
                                                     {spawnB, 2},   {spawnC, 2},    {spawnD, 2},   {currency, 3},
                                                     {booster, 4},  {product, 5}};
    for (const auto& [category, order] : orders)
        if (kind.HasCategory(category)) return order;
    return 6;
}
// Of the crops that the player may get now. As many as a trunk holds are worth what it costs.
WeightDefinitionList YoungPlants() {
    // Counted from one: it takes chain[2], and a shorter chain adds nothing. The plant keeps the
    // weight of its seed.
    constexpr std::size_t position = 3;
    WeightDefinitionList plants;
    const WeightDefinitionList seeds = LvDefinition::GetWeightList();
    for (const auto& [seed, weight] : seeds.Elements())
        if (const auto* kind = MatchObjectDefinition::GetDefinition(seed))
            if (const auto chain = DiscoveryChain::GetChainListByKeyChain(kind->locKey_Chain); chain.size() >= position)
                plants.Add(chain[position - 1]->PrefabName, weight);
    return plants;
}
} // namespace

void ChestDefinition::Read(const SheetRow& cell) {
    cell("Uid", templateId);
    cell("Index", index);
    cell("Score", Score);
    cell("ProductionAmount", ProductionAmount, 0, 100);
    cell("ResourcesAmount", ResourcesAmount, 0, 100);
    cell("CharactersAmount", CharactersAmount, 0, 100);
    cell.Pair("EventnpcAmount", EventNpcPosition, EventNpcAmout);
    // The amount is clamped after the pair is read; the position is checked only where it is used.
    EventNpcAmout = std::clamp(EventNpcAmout, 0, 100);
    cell("PieceAmount", PieceAmount, 0, 100);
    cell.Numbered("PieceWeights", 10, PieceWeights, SheetRow::ListEnd::Empty);
}

const ChestDefinition* ChestDefinition::GetDefinition(const MatchObjectDefinition& chest) {
    return GetDefinition(chest.Template, chest.ItemLevel);
}

Lots ChestDefinition::GetLots() const {
    Lots lots;
    lots.Add(ProductionAmount, LvDefinition::GetWeightList());
    lots.Add(ResourcesAmount, LvDefinition::GetGoods());
    // Both kinds need level 4 or more, and a chest gives one or the other: event pieces only come
    // where CharactersAmount cannot rise above zero.
    if (PlayerLevel() > 3) {
        if (CharactersAmount.Max > 0)
            lots.Add(CharactersAmount, GetCharactersAmountRandomList(templateId));
        else
            lots.Add(EventNpcAmout, GetEventNpcPiecesRewardList());
    }
    lots.Add(PieceAmount, PieceWeights);
    return lots;
}

Lots::Names ChestDefinition::OpenChestByTap(const MatchObjectDefinition& chest) {
    const ChestDefinition* row = GetDefinition(chest);
    return row ? row->GetLots().Draw(chest) : Lots::Names();
}

Lots::Names ChestDefinition::GetChestObjectChancePrefabs(const MatchObjectDefinition& chest) {
    std::vector<const MatchObjectDefinition*> kinds;
    if (const ChestDefinition* row = GetDefinition(chest))
        for (const auto& [name, average] : row->GetLots().Average(chest))
            if (const auto* kind = MatchObjectDefinition::GetDefinition(name)) kinds.push_back(kind);
    std::ranges::sort(kinds, {}, [](const auto* kind) { return std::pair(GetSortOrder(*kind), kind->Code); });
    Lots::Names names;
    for (const auto* kind : kinds) names.push_back(kind->PrefabName);
    return names;
}

WeightDefinitionList ChestDefinition::GetCharactersAmountRandomList(const std::string& templateId) {
    WeightDefinitionList list;
    const auto* npc = EUtils::GetRecentCollectNpcDefinition();
    const bool forNpc = templateId == "CH_NPC";
    if (!npc) return forNpc ? YoungPlants() : list;
    const auto chain = DiscoveryChain::GetChainListByKeyChain(npc->locKey_Chain);
    // Three links or fewer leave CH_NPC with Hard5 alone, and the others with an empty list.
    if (chain.size() <= 3) {
        if (forNpc) list.Add("Hard5", 2);
        return list;
    }
    const auto* known = EUtils::FindMaxLevelNPC();
    const int third = forNpc || (known && known->PrefabName == "NPC_A") ? 2 : 3;
    // Weights count against their sum. Usually that is 21 + 12 + 3 + 6 = 42, so the first link has
    // half of it; for CH_NPC it is 2 + 4 + 2 + 2 = 10, and the second link leads with four tenths.
    list.Add(chain[0]->PrefabName, forNpc ? 2 : 21);
    list.Add(chain[1]->PrefabName, forNpc ? 4 : 12);
    list.Add(chain[2]->PrefabName, third);
    list.Add("Boost_WR1", forNpc ? 2 : 6);
    return list;
}

WeightDefinitionList ChestDefinition::GetEventNpcPiecesRewardList() const {
    WeightDefinitionList list;
    const auto* npc = EventNpcAmout > 0 ? EUtils::GetRecentEventNpcDefinition() : nullptr;
    if (!npc) return list;
    const auto chain = DiscoveryChain::GetChainListByKeyChain(npc->locKey_Chain);
    // Counted from one, with zero or less taken as the first; position 5 in a chain of 4 gives an
    // empty list.
    const auto position = std::size_t(std::max(EventNpcPosition, 1));
    if (position <= chain.size()) list.Add(chain[position - 1]->PrefabName, 1);
    return list;
}
