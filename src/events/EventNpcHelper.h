#pragma once
#include "engine/Pch.h"

class MatchObjectDefinition;

// What is special about the neighbours who invite to their islands.
class EventNpcHelper {
public:
    using Definition = const MatchObjectDefinition*;
    static bool IsEventNpcID(std::string_view event) { return event.starts_with("event_npc_"); }

    // Of the island that is visited, or of the one that could be: a thing by its kind ("building") and step. None when
    // there is no such thing, or no event.
    static Definition GetEventNpcCategoryRule(std::string_view category, int position);

    // What some patterns in sheets mean.
    static void Install();

private:
    static Definition GetEventNpcRewardRule(int position);
    static std::vector<std::string> GetBranchPrefabNames(int position, bool isFinished);
};
