#include "definitions/ChestDefinition.h"
#include "definitions/ComplexDefinition.h"
#include "definitions/DiscoveryChain.h"
#include "definitions/EUtils.h"
#include "definitions/LvDefinition.h"
#include "definitions/OrderDefinition.h"
#include "definitions/SeasonProductManager.h"
#include "foundation/RandomUtil.h"
#include "persistence/Player.h"

namespace {
using Names = ChestDefinition::Names;

void Append(Names& names, Names more) {
    std::ranges::move(more, std::back_inserter(names));
}

// A blank among the lots: whoever draws it gets nothing.
bool IsBlank(std::string_view name) {
    return name.starts_with("Match_prop");
}

// Which of the things in a chest are shown first.
int GetSortOrder(const MatchObjectDefinition& kind) {
    using enum CategoryID;
    constexpr std::pair<CategoryID, int> orders[] = {{building, 0}, {character, 1}, {creature, 1}, {spawnA, 2},
                                                     {spawnB, 2},   {spawnC, 2},    {spawnD, 2},   {currency, 3},
                                                     {booster, 4},  {product, 5}};
    for (const auto& [category, order] : orders)
        if (kind.HasCategory(category)) return order;
    return 6;
}
bool ComesBefore(const std::string& a, const std::string& b) {
    const auto *first = MatchObjectDefinition::GetDefinition(a), *second = MatchObjectDefinition::GetDefinition(b);
    if (!first || !second) return first || (!second && a < b);
    return std::pair(GetSortOrder(*first), first->Code) < std::pair(GetSortOrder(*second), second->Code);
}
} // namespace

void ChestDefinition::Read(const SheetRow& cell) {
    cell("Uid", templateId);
    cell("Index", index);
    cell("Score", Score);
    cell("ProductionAmount", ProductionAmount);
    cell("ResourcesAmount", ResourcesAmount);
    cell("CharactersAmount", CharactersAmount);
    if (cell.Has("EventnpcAmount")) {
        const std::string text = cell.GetString("EventnpcAmount");
        const auto parts = Text::Split(text, ',');
        EventNpcAmout.emplace();
        if (parts.size() == 2) EventNpcAmout = {ConvertExtensions::Int(parts[0]), ConvertExtensions::Int(parts[1])};
    }
    cell("PieceAmount", PieceAmount);
    cell.Numbered("PieceWeights", 10, PieceWeights);
}

const ChestDefinition* ChestDefinition::GetDefinition(const MatchObjectDefinition& chest) {
    return GetDefinition(chest.Template, chest.ItemLevel);
}

Names ChestDefinition::OpenChestByTap(const MatchObjectDefinition& chest) {
    Names loot;
    const ChestDefinition* row = GetDefinition(chest);
    if (!row) return loot;
    Append(loot, GetProductionAmountReward(row->ProductionAmount));
    Append(loot, GetResourcesAmountRewards(row->ResourcesAmount));
    if (QZUserModel::Player::Instance().curentLevel > 3) {
        if (row->CharactersAmount.Max > 0)
            Append(loot, GetCharactersAmountRewards(row->templateId, row->CharactersAmount));
        else if (row->EventNpcAmout)
            Append(loot, row->GetEventNpcPiecesRewardList().Draw(row->EventNpcAmout->second));
    }
    Append(loot, GetPieceAmountRewards(row->PieceAmount, row->PieceWeights, chest));
    return loot;
}

Names ChestDefinition::GetProductionAmountReward(const RangeI& amount) {
    return amount.Max > 0 ? LvDefinition::GetWeightList().Draw(amount.Random()) : Names();
}

Names ChestDefinition::GetResourcesAmountRewards(const RangeI& amount) {
    if (amount.Max <= 0) return {};
    const int count = amount.Random();
    if (!SeasonProductManager::RulesHere()) return LvDefinition::LvResources().Draw(count);
    Names goods;
    for (int i = 0; i < count; ++i)
        if (std::string one = SeasonProductManager::TryRandomGetCurSeasonFruit(); !one.empty())
            goods.push_back(std::move(one));
    return goods;
}

// Small things of the next neighbour are the most likely, and a helper may come in between.
WeightDefinitionList ChestDefinition::GetCharactersAmountRandomList(const std::string& templateId,
                                                                    const RangeI& amount) {
    WeightDefinitionList list;
    const auto* npc = amount.Max > 0 ? EUtils::GetRecentCollectNpcDefinition() : nullptr;
    if (!npc) return list;
    const auto chain = DiscoveryChain::GetChainListByKeyChain(npc->locKey_Chain);
    const bool forNpc = templateId == "CH_NPC";
    if (chain.size() <= 3) {
        if (forNpc) list.Add("Hard5", 2);
        return list;
    }
    const auto* known = EUtils::FindMaxLevelNPC();
    const int third = forNpc || (known && known->PrefabName == "NPC_A") ? 2 : 3;
    list.Add(chain[0]->PrefabName, forNpc ? 2 : 21);
    list.Add(chain[1]->PrefabName, forNpc ? 4 : 12);
    list.Add(chain[2]->PrefabName, third);
    list.Add("Boost_WR1", forNpc ? 2 : 6);
    return list;
}
Names ChestDefinition::GetCharactersAmountRewards(const std::string& templateId, const RangeI& amount) {
    return GetCharactersAmountRandomList(templateId, amount).Draw(amount.Random());
}

WeightDefinitionList ChestDefinition::GetEventNpcPiecesRewardList() const {
    WeightDefinitionList list;
    const auto* npc = EventNpcAmout && EventNpcAmout->second > 0 ? EUtils::GetRecentEventNpcDefinition() : nullptr;
    if (!npc) return list;
    const auto chain = DiscoveryChain::GetChainListByKeyChain(npc->locKey_Chain);
    const auto position = std::size_t(std::max(EventNpcAmout->first, 1));
    if (position <= chain.size()) list.Add(chain[position - 1]->PrefabName, 1);
    return list;
}

Names ChestDefinition::GetPieceAmountRewards(int count, const WeightDefinitionList& weights,
                                             const MatchObjectDefinition& source) {
    Names pieces;
    for (const std::string& drawn : weights.Draw(count)) {
        if (IsBlank(drawn)) continue;
        std::string piece = RandomUtil::RandomElement(ComplexDefinition::TryGetParsePrefabNameList(drawn));
        if (piece.empty())
            piece = ComplexDefinition::InSeason(ComplexDefinition::TryGetParsePrefabName(drawn, &source));
        if (!piece.empty()) pieces.push_back(std::move(piece));
    }
    return pieces;
}

Names ChestDefinition::GetChestObjectChancePrefabs(const MatchObjectDefinition& chest) {
    Names names;
    const ChestDefinition* row = GetDefinition(chest);
    if (!row) return names;
    const auto list = [&](const std::string& name) {
        if (!name.empty() && std::ranges::find(names, name) == names.end()) names.push_back(name);
    };
    const auto listAll = [&](const Names& some) { std::ranges::for_each(some, list); };
    if (row->ProductionAmount.Max > 0)
        for (const std::string& crop : LvDefinition::GetWeightList().GetTotalItem())
            if (MatchObjectDefinition::ContainsKey(crop)) list(crop);
    if (row->ResourcesAmount.Max > 0)
        for (const std::string& crop : OrderDefinition::SeasonCrops(GetSeason())) {
            const auto* kind = MatchObjectDefinition::GetDefinition(crop);
            if (kind && kind->DiscoveryState != DiscoveryItemStateID::Undiscovered) list(crop);
        }
    listAll(row->CharactersAmount.Max > 0
                ? GetCharactersAmountRandomList(row->templateId, row->CharactersAmount).GetTotalItem()
                : row->GetEventNpcPiecesRewardList().GetTotalItem());
    if (row->PieceAmount > 0)
        for (const auto& [piece, weight] : row->PieceWeights.Elements()) {
            if (IsBlank(piece)) continue;
            const Names several = ComplexDefinition::TryGetParsePrefabNameList(piece);
            listAll(several.empty() ? Names{ComplexDefinition::TryGetParsePrefabName(piece, &chest)} : several);
        }
    std::ranges::sort(names, ComesBefore);
    return names;
}
