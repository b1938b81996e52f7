/*
 * Follows chain reactions by remembering which things may still merge by themselves. A merge led
 * by a remembered thing continues that chain, another begins a new one, and the matchable results
 * are remembered in turn. Things drop out when they fail to chain or die, and a chain without any
 * is erased.
 */
#include "board/ChainMatchInfo.h"
#include "definitions/MatchObjectDefinition.h"

std::vector<ChainMatchInfo>::iterator ChainMatchInfo::Find(const DrawnObject& thing) {
    // Compares by identity, not by kind: an equal thing elsewhere doesn't belong to the chain.
    return std::ranges::find_if(*ChainMatchInfos, [&](const ChainMatchInfo& chain) {
        return ::Contains(chain.activePotentialMatchers, &thing, &Ref<DrawnObject>::Get);
    });
}

void ChainMatchInfo::MasterCreatedAMatch(const DrawnObject::Merge& merge) {
    auto chain = Find(*merge.leader);
    if (chain == ChainMatchInfos->end())
        chain = ChainMatchInfos->insert(chain, {merge.leader->Guid(), merge.kind->PrefabName});
    chain->MostRecentMatchLeaderPosition = merge.leader->Position2D();
    ++chain->ChainCount;
    for (const auto* made : {&merge.outputs, &merge.leftovers})
        for (const Ref<DrawnObject>& thing : *made)
            if (thing->Definition()->Matchable()) chain->activePotentialMatchers.push_back(thing);
    // Has to come after the results are added, or a new chain would be erased as empty. It may
    // erase entries, so the iterator isn't used afterwards.
    CheckForChainEnd();
}
void ChainMatchInfo::ObjectFailedToChain(const DrawnObject& thing) {
    const auto chain = Find(thing);
    if (chain == ChainMatchInfos->end()) return;
    std::erase_if(chain->activePotentialMatchers, [&](const auto& matcher) { return matcher == &thing; });
    CheckForChainEnd();
}
// What is gone merges no more either.
void ChainMatchInfo::CheckForChainEnd() {
    std::erase_if(*ChainMatchInfos, [](ChainMatchInfo& chain) {
        std::erase_if(chain.activePotentialMatchers,
                      [](const auto& matcher) { return !matcher || matcher->State() == MatchStateID::Death; });
        return chain.activePotentialMatchers.empty();
    });
}
