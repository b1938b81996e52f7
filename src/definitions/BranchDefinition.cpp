/*
 * Answers questions about the book from the rows of the Branch table. OfType picks one branch and
 * puts it in order, and the queries by area filter that or the whole table. Two ways of comparing
 * areas stand side by side: some methods go through SameArea, the others want Level to be written
 * exactly alike. Lists of rows hold pointers into the table, not copies.
 */
#include "definitions/BranchDefinition.h"
#include "definitions/IslandNeighbour.h"
#include "definitions/MatchObjectDefinition.h"
#include "foundation/Game.h"

namespace {
using Rows = BranchDefinition::Rows;

BranchDefinition::Keys KeysOf(const Rows& rows) {
    BranchDefinition::Keys keys;
    for (const BranchDefinition* row : rows) keys.push_back(row->KeyChain);
    return keys;
}
// Blanks around a name and the case of its letters don't count, so "all" finds "All".
bool SameArea(std::string_view a, std::string_view b) {
    return Text::SameLetters(Text::Trim(a), Text::Trim(b));
}
} // namespace

void BranchDefinition::Read(const SheetRow& cell) {
    cell("Branch", Type);
    cell("Key - Chain", KeyChain);
    cell("Sort", Sort);
    cell("Level", Level);
}

const BranchDefinition* BranchDefinition::GetBranchDefinition(const std::string& chain) {
    return Table<BranchDefinition>::Find(chain);
}

Rows BranchDefinition::OfType(int type) {
    Rows rows;
    std::ranges::copy_if(Table<BranchDefinition>::All(), std::back_inserter(rows),
                         [&](const BranchDefinition* row) { return row->Type == type; });
    // Rows with the same Sort keep the order of the sheet.
    std::ranges::stable_sort(rows, {}, &BranchDefinition::Sort);
    return rows;
}

BranchDefinition::Keys BranchDefinition::GetBranchIndex(int type) {
    return KeysOf(OfType(type));
}
std::vector<BranchDefinition::Chain> BranchDefinition::GetBranchsInHome(int type) {
    std::vector<Chain> chains;
    // A key without members still adds an empty chain, so the result stays in step with
    // GetBranchIndex.
    for (const std::string& key : GetBranchIndex(type)) chains.push_back(DiscoveryChain::GetChainListByKeyChain(key));
    return chains;
}
std::vector<Rows> BranchDefinition::GetCurrentLevelShowBranchs(std::string_view area) {
    std::map<int, Rows> branches;
    // A row for "all" belongs to every area. One without a Level is left out expressly, else it
    // would match an empty area.
    for (const BranchDefinition* row : Table<BranchDefinition>::All())
        if (SameArea(row->Level, "all") || (!row->Level.empty() && SameArea(row->Level, area)))
            branches[row->Type].push_back(row);
    std::vector<Rows> sorted;
    // The map runs by rising type, and a type without a fitting row never gets into it.
    for (auto& [type, rows] : branches) {
        std::ranges::stable_sort(rows, {}, &BranchDefinition::Sort);
        sorted.push_back(std::move(rows));
    }
    return sorted;
}
BranchDefinition::Keys BranchDefinition::GetNPCKeyChain(std::string_view area) {
    Rows rows = OfType(0); // those who come from islands stand there, too
    std::erase_if(rows, [&](const BranchDefinition* row) {
        // Here "all" is a wish of the caller and lets every area through. Asked for "Level_Home",
        // a row whose Level is "All" is not among the answers.
        return IslandNeighbour::HasChain(row->KeyChain) || !(SameArea(area, "all") || SameArea(area, row->Level));
    });
    return KeysOf(rows);
}
BranchDefinition::Keys BranchDefinition::GetBuildingChain(std::string_view area) {
    Rows rows = OfType(1);
    std::erase_if(rows,
                  [&](const BranchDefinition* row) { return !(SameArea(area, "all") || SameArea(area, row->Level)); });
    return KeysOf(rows);
}

bool BranchDefinition::IsNPCKeyChain(Definition definition) {
    return definition && definition->HasChain && GetIndexByDefinition(definition) == 0;
}
int BranchDefinition::GetIndexByDefinition(Definition definition) {
    const BranchDefinition* row = definition ? GetBranchDefinition(definition->locKey_Chain) : nullptr;
    // No branch can't be 0, as that is the neighbours' one; IsNPCKeyChain relies on the
    // difference.
    return row ? row->Type : -1;
}
std::optional<int> BranchDefinition::TryGetSort(Definition definition) {
    const BranchDefinition* row = definition ? GetBranchDefinition(definition->locKey_Chain) : nullptr;
    // 0 may be a real Sort, so a missing row gives none instead.
    return row ? std::optional(row->Sort) : std::nullopt;
}

std::string BranchDefinition::TryGetCurentLevelPremiseKeyChain(Definition definition) {
    // The definition isn't checked, unlike in the methods above: the caller must have one.
    const BranchDefinition* row = GetBranchDefinition(definition->locKey_Chain);
    if (!row) return {};
    const std::string area = Game::CurrentLevelID();
    std::string before;
    // Goes through the branch in order and remembers the last chain of this area. With A, B and C
    // there, B gives A, and A gives an empty text. A row of another area is skipped before it can
    // be found, so it ends empty as well.
    for (const BranchDefinition* other : OfType(row->Type)) {
        if (area.empty() || other->Level != area) continue;
        if (other == row) return before;
        before = other->KeyChain;
    }
    return {};
}

std::vector<std::pair<int, std::vector<BranchDefinition::Chain>>> BranchDefinition::GetAllBranchs() {
    std::string area = Game::CurrentLevelID();
    // This area shows the pages of Level_Zoo, together with those for "All".
    if (area == "Level_Zoo_Wonderland") area = "Level_Zoo";
    Rows rows = Table<BranchDefinition>::All();
    // Sorted by type first, because the loop below starts a new branch whenever the type differs
    // from the last one. Types 0, 1, 0 unsorted would open branch 0 twice. The rows are a copy, so
    // the table keeps its order.
    std::ranges::stable_sort(rows, {}, [](const BranchDefinition* row) { return std::pair(row->Type, row->Sort); });
    std::vector<std::pair<int, std::vector<Chain>>> branches;
    for (const BranchDefinition* row : rows) {
        if (row->Type == -1 || (row->Level != "All" && row->Level != area)) continue;
        Chain chain = DiscoveryChain::GetChainListByKeyChain(row->KeyChain);
        // Must come before the branch is opened, else one with nothing to show would appear empty.
        if (chain.empty()) continue;
        if (branches.empty() || branches.back().first != row->Type) branches.push_back({row->Type, {}});
        branches.back().second.push_back(std::move(chain));
    }
    return branches;
}

Rows BranchDefinition::GetBranchListByLevel(std::string_view area) {
    Rows rows;
    // An empty area gives nothing, even if rows without a Level exist.
    if (!area.empty())
        std::ranges::copy_if(Table<BranchDefinition>::All(), std::back_inserter(rows),
                             [&](const BranchDefinition* row) { return row->Level == area; });
    return rows;
}

const BranchDefinition* BranchDefinition::GetBranchByIndexFromBranchList(const Rows& rows, int sort) {
    // Sort is looked for, not a position in the list. If several branches in it share the number,
    // the first row counts.
    const auto found = std::ranges::find(rows, sort, &BranchDefinition::Sort);
    return found == rows.end() ? nullptr : *found;
}
