#pragma once
#include "definitions/DiscoveryChain.h"
#include "definitions/Table.h"

// The pages of the book: which chains belong together, in which order, and to which area. Branch 0 holds the
// neighbours, 1 the buildings.
class BranchDefinition {
public:
    using Definition = const MatchObjectDefinition*;
    using Chain = DiscoveryChain::Members;
    using Keys = std::vector<std::string>;
    using Rows = std::vector<const BranchDefinition*>;

    int Type = 0, Sort = 0;
    std::string KeyChain, Level; // "Level_Home", or "All"

    static void LoadData() { Table<BranchDefinition>::LoadData(); }
    static const BranchDefinition* GetBranchDefinition(const std::string& chain);
    // Those of an area, or of "all"; however the name is written.
    static Keys GetNPCKeyChain(std::string_view area);
    static Keys GetBuildingChain(std::string_view area);
    static bool IsNPCKeyChain(Definition definition);
    static int GetIndexByDefinition(Definition definition); // -1: in no branch
    static std::optional<int> TryGetSort(Definition definition);
    // The chain before this one, in its branch and in the area that is played; empty when it is the first.
    static std::string TryGetCurentLevelPremiseKeyChain(Definition definition);

    // The book in this area: the branches that have something to show, by type.
    static std::vector<std::pair<int, std::vector<Chain>>> GetAllBranchs();
    static Rows GetBranchListByLevel(std::string_view area);
    static const BranchDefinition* GetBranchByIndexFromBranchList(const Rows& rows, int sort);

    static constexpr SheetInfo Sheet{.name = "Branch", .repeatedText = "Branch LoadRowBaseData repeat key:["};
    const std::string& Key() const { return KeyChain; }
    void Read(const SheetRow& cell);

    // ---- Nothing uses it yet

    // The chains of a branch, in its order.
    static Keys GetBranchIndex(int type);
    static std::vector<Chain> GetBranchsInHome(int type);
    // Those of an area, and of "all", however that is written; branches without any are left out.
    static std::vector<Rows> GetCurrentLevelShowBranchs(std::string_view area);

private:
    static Rows OfType(int type);
};
