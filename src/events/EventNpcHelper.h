#pragma once
#include "foundation/FogGroupID.h"

class MatchObjectDefinition;

// What is special about the neighbours who invite to their islands.
class EventNpcHelper {
public:
    using Definition = const MatchObjectDefinition*;
    static bool IsEventNpcID(std::string_view event) { return event.starts_with("event_npc_"); }

    // Of the island that is visited, or of the one that could be: a thing by its kind ("building") and step. None when
    // there is no such thing, or no event.
    static Definition GetEventNpcCategoryRule(std::string_view category, int position);

    // Their land at home opens part by part: of what is closed the player sees the next one alone, or all that waits
    // for the same neighbour.
    static bool IsVisibileEventNpcFogID(FogGroupID group);

    // What some patterns in sheets mean.
    static void Install();

private:
    static Definition GetEventNpcRewardRule(int position);
    static std::vector<std::string> GetBranchPrefabNames(int position, bool isFinished);
};
