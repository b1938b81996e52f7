#pragma once
#include "engine/Hook.h"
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

    // That land isn't there until the story brings it: somebody tells of it, and a lesson looks out for it. Who has
    // heard that before, has lifted some of its fog or been on such an island finds it there, and so does who plays
    // without stories.
    static bool IsPlayCousinGuide();
    static void StartGuideEventNpc();
    // It fades in, and the neighbour invites to his island.
    static void ShowEventNpcCellLand();
    static void Invite(); // if there is one to invite
    // Shows or hides it, as long as he is at home.
    static void SetNpcLandActive(bool show);
    // He has been on such an island.
    static bool HasNpcEventData();
    // Whether the lesson about it is still to come.
    inline static const Hook<bool()> IsGuideToCome{[] { return false; }};

    // What some patterns in sheets mean.
    static void Install();

private:
    static Definition GetEventNpcRewardRule(int position);
    static std::vector<std::string> GetBranchPrefabNames(int position, bool isFinished);
};
