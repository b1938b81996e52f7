#include "events/EventNpcHelper.h"
#include "board/DrawnObject.h"
#include "definitions/ComplexDefinition.h"
#include "definitions/DiscoveryChain.h"
#include "definitions/EUtils.h"
#include "definitions/IslandNeighbour.h"

namespace {
using Kind = MatchObjectDefinition;
const Kind::List& ThingsOfEvent() {
    return Kind::GetDefinitionsForCategory(EUtils::GetCategoriesForNpcEvent());
}
} // namespace

EventNpcHelper::Definition EventNpcHelper::GetEventNpcCategoryRule(std::string_view category, int position) {
    const auto fits = [&](Definition kind) {
        return kind->HasCategory(category) && kind->ChainPosition == position && kind->HasChain;
    };
    const Kind::List& things = ThingsOfEvent();
    const auto found = std::ranges::find_if(things, fits);
    return found == things.end() ? nullptr : *found;
}

// A part of the neighbour's own house once it stands, else a box of the season.
EventNpcHelper::Definition EventNpcHelper::GetEventNpcRewardRule(int position) {
    const auto isHouse = [](Definition kind) { return kind->HasCategory("building"); };
    const auto stands = [&](Definition kind) {
        return isHouse(kind) && kind->IsUnique && DrawnObject::IsExists(kind->PrefabName);
    };
    const Kind::List& things = ThingsOfEvent();
    if (std::ranges::any_of(things, stands))
        for (const Definition kind : things)
            if (isHouse(kind) && kind->ChainPosition == position - 1) return kind;
    return EUtils::GetSeasonThing("SN_CH_", position);
}

// One step of each neighbour's castle at home: of those that are finished, or still being built. Without any it is the
// first one's.
std::vector<std::string> EventNpcHelper::GetBranchPrefabNames(int position, bool isFinished) {
    const auto step = std::size_t(std::max(position, 1)) - 1;
    const auto chainOf = [](const IslandNeighbour& neighbour) {
        return DiscoveryChain::GetChainListByKeyChain(std::string("window.codex.Sranch.") + neighbour.letter);
    };
    std::vector<std::string> names;
    for (const IslandNeighbour& neighbour : IslandNeighbours) {
        const auto chain = chainOf(neighbour);
        if (step >= chain.size()) continue;
        const std::string& castle = chain.back()->PrefabName;
        const bool stands = DrawnObject::IsExists(castle);
        if (isFinished ? stands : !stands && DrawnObject::IsExists(castle + "Fake"))
            names.push_back(chain[step]->PrefabName);
    }
    const auto first = chainOf(IslandNeighbours[0]);
    if (names.empty() && step < first.size()) names.push_back(first[step]->PrefabName);
    return names;
}

void EventNpcHelper::Install() {
    ComplexDefinition::SetRule("EN_NPCM_", GetEventNpcRewardRule);
    ComplexDefinition::SetListRule("eventnpcfakem", [](int position) { return GetBranchPrefabNames(position, false); });
    ComplexDefinition::SetListRule("eventnpcunlockm",
                                   [](int position) { return GetBranchPrefabNames(position, true); });
}
