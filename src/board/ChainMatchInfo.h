#pragma once
#include "board/DrawnObject.h"

// The book of one chain reaction: what came out of a merge meets its like, merges again, and so on. It is kept as long
// as anything that came out may still merge by itself.
struct ChainMatchInfo {
    // The leader of the merge that began it, and where the last one was. Nothing uses these yet.
    std::uint64_t MatchOriginatorGUID = 0;
    std::string OriginatorPrefabName;
    WorldPoint MostRecentMatchLeaderPosition;
    int ChainCount = 0;                                    // merges so far
    std::vector<Ref<DrawnObject>> activePotentialMatchers; // what may still merge by itself

    inline static PerLevel<std::vector<ChainMatchInfo>> ChainMatchInfos;
    // Whether a thing came out of a merge and hasn't looked around yet.
    static bool Contains(const DrawnObject& thing) { return Find(thing) != ChainMatchInfos->end(); }
    static void MasterCreatedAMatch(const DrawnObject::Merge& merge);
    // It found nothing to merge with, or may not.
    static void ObjectFailedToChain(const DrawnObject& thing);

private:
    static std::vector<ChainMatchInfo>::iterator Find(const DrawnObject& thing);
    static void CheckForChainEnd();
};
