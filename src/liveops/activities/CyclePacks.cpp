/*
 * Turns the server's list of gifts into packs in the same order, and gives up the whole list by
 * throwing at the first spoiled one.
 */
#include "liveops/activities/CyclePacks.h"
#include "engine/Text.h"
#include "liveops/activities/ActivityBase.h"

std::vector<CyclePack> CyclePacks::Read(const Json& packages) {
    std::vector<CyclePack> packs;
    for (const Json& pack : packages.Items()) {
        // Counted before this one is added: the third pack, if it has no id, is called
        // "cycle_pack_2".
        packs.push_back({.type = pack.GetString("type"),
                         .pack_id = pack.GetString("pack_id", "cycle_pack_" + Text::Of(packs.size())),
                         .payID = ActivityText::Whole(pack, "pay_id"),
                         .cost = ActivityText::Whole(pack, "cost"),
                         .rewards = ActivityText::Rewards(pack["rewards"])});
        if (packs.back().IsSpoiled())
            throw std::invalid_argument("of no known type, or it costs something and is empty: " + pack.Write());
    }
    return packs;
}
