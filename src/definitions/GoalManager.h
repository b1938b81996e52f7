#pragma once
#include "definitions/Goal.h"
#include "engine/Hook.h"
#include "foundation/Game.h"
#include <deque>

// The goals of all areas. The fogs' sheets and the events enter theirs; they stay where they are until the run ends.
class GoalManager : public Singleton<GoalManager> {
public:
    // One that is known already, by its area and id, takes on what this one says, and keeps its progress.
    static Goal& Add(Goal goal);
    static std::vector<Goal*> Of(std::string_view level);
    // Of the area that is played. None when that fog has no goal.
    static Goal* OfFog(FogGroupID group);

    // Whoever shows a fog looks again whether it may open: wands or a level were gained, somebody moved in.
    static void CheckMainFogUnLock();
    inline static PerRun<Signal<>> OnCheckMainFogUnLock;
    // A new one: the server may tell of an event when the player is on its island already.
    inline static PerRun<Signal<Goal&>> OnAdded;
    // The numbers of a goal changed; it was completed, by play and not by a purchase.
    inline static PerRun<Signal<const Goal&>> OnCounted, OnComplete;

    // Only as long as the area is played.
    inline static const Hook<bool()> ProgressAllowed{[] { return Game::InLevelOrHome(); }};
    // What the player does counts for the goals of the area that he is in. Those of home only have their wands.
    static void Count(const GameAction& action);

private:
    std::deque<Goal> all;
};
