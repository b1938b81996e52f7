/*
 * Reads the steps of clearing an obstacle and works out what each one drops. Drop finds the row of
 * the step; a last step may give fixed things, and otherwise GetLots gathers the weighted lists to
 * draw from and GetHoldersAmountRewards adds holders. Which family the holders come from depends
 * on the mines and castles on the board at that moment, so the same step can give other holders
 * later. The key is shared by the steps of an obstacle, so a row is found by template and step
 * together.
 */
#include "definitions/ObstacleDefinition.h"
#include "definitions/CategoryID.h"
#include "definitions/ComplexDefinition.h"
#include "definitions/DiscoveryChain.h"
#include "definitions/LvDefinition.h"
#include "definitions/MatchObjectDefinition.h"
#include "foundation/Game.h"
#include "persistence/Player.h"

namespace {
using Kind = MatchObjectDefinition;
using Mine = ObstacleDefinition::Mine;

// An empty family matches every name, so HasCastle("") asks for any castle on the board.
bool HasCastle(std::string_view family) {
    return std::ranges::any_of(Kind::GetMap(), [&](const Kind* kind) {
        return kind->Template.starts_with("MK_") && kind->PrefabName.starts_with(family) &&
               ComplexDefinition::IsOnBoard(kind);
    });
}

// The family whose holders an obstacle may drop now: its own, or the next one that has a mine at work. Empty: none.
std::string HolderCategory(const Kind& obstacle) {
    const std::vector<Mine> mines = ObstacleDefinition::MinesOnBoard();
    const auto parts = Text::Split(obstacle.PrefabName, '_');
    // The family is the second part of the name: "X_A_1" gives "A". A name without one has no
    // holders to offer.
    if (mines.empty() || PlayerLevel() < 6 || parts.size() < 2 || parts[1].empty()) return {};
    if (Game::InHomeCampArea() && ObstacleDefinition::IsGoalOpen(FogGroupID::F4)) return {};
    // Categories[1] is read unchecked; GetHoldersAmountRewards calls this only for obstacles with
    // exactly two categories.
    const std::string family(parts[1]), own = obstacle.Categories[1];
    // A lone mine need not be at work here, and its family is not compared; any castle at all ends
    // the drops.
    if (mines.size() == 1) return HasCastle("") ? "" : own;
    const auto isOfFamily = [&](const Mine& mine) {
        return mine.isAtWork && mine.kind->PrefabName.starts_with("MN_" + family);
    };
    // An obstacle whose own family has no mine at work drops nothing, even if a later family could
    // use holders.
    if (std::ranges::none_of(mines, isOfFamily)) return {};
    if (!HasCastle(family + "M")) return own;
    const auto isLater = [&](const Mine& mine) {
        // In a name such as "MN_C1" the character at index 3 is the family letter, so C comes
        // after A. The size test keeps the index in range.
        return mine.isAtWork && mine.kind->PrefabName.size() > 3 && mine.kind->PrefabName[3] > family[0];
    };
    // Only one-letter families can pass their holders on. The first match in the order of the
    // mines is taken, not the nearest letter.
    const auto next = family.size() == 1 ? std::ranges::find_if(mines, isLater) : mines.end();
    return next != mines.end() && next->kind->Categories.size() == 2 ? next->kind->Categories[1] : "";
}
} // namespace

void ObstacleDefinition::Read(const SheetRow& cell) {
    cell("Uid", templateId);
    cell("Index", index);
    cell("Price", Price);
    cell("StepRewards", StepRewards);
    cell("ProductionAmount", ProductionAmount, 0, 100);
    cell("CharactersAmount", CharactersAmount, 0, 100);
    cell("HoldersAmount", HoldersAmount, 0, 100);
    cell("EventnpcAmount", EventPiecesAmount, 0, 100);
    cell("ProSTChest", ProSTChest);
    cell("Delay", Delay);
    cell("ChestId", ChestId);
    cell("PieceAmount", PieceAmount, 0, 100);
    cell.Numbered("Piece", 6, PieceWeights, SheetRow::ListEnd::Empty);
}

const ObstacleDefinition* ObstacleDefinition::GetDefinition(const std::string& templateId, int step) {
    const auto& steps = Table<ObstacleDefinition>::FindAll(templateId);
    // Steps are matched by their index, not by their place in the list, so rows may stand in any
    // order.
    const auto found = std::ranges::find(steps, step, &ObstacleDefinition::index);
    return found == steps.end() ? nullptr : *found;
}

Lots::Names ObstacleDefinition::Drop(const Kind& obstacle, int step) {
    Lots::Names drop;
    const ObstacleDefinition* row = GetDefinition(obstacle.Template, step);
    if (!row || step > obstacle.ItemLevel) return drop;
    // With ItemLevel 3, steps 1 and 2 go straight to the draw; step 3 first looks for a next
    // holder and a ChestId thing, and draws only if both are missing.
    if (step == obstacle.ItemLevel) {
        const DiscoveryChain* chain = obstacle.HasCategory(CategoryID::holder) ? obstacle.ChainObj : nullptr;
        if (const Kind* next = chain ? chain->GetNextAfter(&obstacle) : nullptr) drop.push_back(next->PrefabName);
        if (std::string left = ComplexDefinition::TryGetParsePrefabName(row->ChestId, &obstacle); !left.empty())
            drop.push_back(std::move(left));
    }
    if (!drop.empty()) return drop;
    drop = row->GetLots(obstacle).Draw(obstacle);
    std::ranges::move(row->GetHoldersAmountRewards(obstacle), std::back_inserter(drop));
    return drop;
}

Lots::Names ObstacleDefinition::PossibleDrops(const Kind& obstacle) const {
    Lots::Names names;
    // Names come from the averages, so asking does not roll anything.
    for (const auto& [name, amount] : GetLots(obstacle).Average(obstacle)) names.push_back(name);
    return names;
}

Lots ObstacleDefinition::GetLots(const Kind& obstacle) const {
    Lots lots;
    lots.Add(ProductionAmount, LvDefinition::GetWeightList());
    lots.Add(CharactersAmount, ChestDefinition::GetCharactersAmountRandomList(templateId));
    lots.Add(PieceAmount, PieceWeights);
    lots.Add(EventPiecesAmount, GetEventNpcPiecesRewardList(obstacle));
    return lots;
}

// The first belongings of the island's neighbour, the smallest the most likely.
WeightDefinitionList ObstacleDefinition::GetEventNpcPiecesRewardList(const Kind& obstacle) const {
    WeightDefinitionList list;
    if (EventPiecesAmount.Max < 1 || obstacle.Categories.size() < 2 || obstacle.Categories[0] != "obstacle")
        return list;
    constexpr int weights[] = {21, 12, 3};
    for (const Kind* kind : Kind::GetDefinitionsForCategory(obstacle.Categories[1]))
        if (kind->HasCategory(CategoryID::eventnpc) && list.Count() < int(std::size(weights)))
            list.Add(kind->PrefabName, weights[list.Count()]);
    if (list.IsNullOrEmpty()) Log::Error("找不到奖励物品" + obstacle.PrefabName);
    return list;
}

Lots::Names ObstacleDefinition::GetHoldersAmountRewards(const Kind& obstacle) const {
    Lots::Names holders;
    if (HoldersAmount.Max < 1 || obstacle.Categories.size() != 2) return holders;
    const std::string category = HolderCategory(obstacle);
    // An empty category gives a count of 0, so the loop below adds nothing. Each kind is added at
    // most once, so a family with few first links may give fewer than the count.
    const int count = category.empty() ? 0 : HoldersAmount.Random();
    for (const Kind* kind : Kind::GetDefinitionsForCategory(category))
        if (int(holders.size()) < count && kind->HasCategory(CategoryID::holder) && kind->ChainPosition == 1)
            holders.push_back(kind->PrefabName);
    return holders;
}
