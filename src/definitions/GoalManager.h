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

    // ---- Nothing uses these yet
    // Goals that follow each other in a chain, at home or on the island of a weekly event. Enters it like Add, and
    // gives it the next number in its chain; none, and an error, without a chain or elsewhere.
    static Goal* AddChainGoal(Goal goal);
    static std::vector<Goal*> GoalChain(std::string_view level, GoalChainID chain);
    static int GoalChainTotalCount(std::string_view level);
    static int GoalsCompleteInAllChains(std::string_view level);
    static int CountCompleteGoalsInList(const std::vector<Goal*>& goals);
    // One for each part of the fog of a zoo or an island. None at home.
    static std::vector<Goal*> StarGoals(std::string_view level);
    // Where goals stand in chains, these are what counts, elsewhere those of the fog.
    static int MaxStars(std::string_view level);
    static int GoalsCompleteTotal(std::string_view level);

    // The player looks at a goal of this area, by its place in StarGoals.
    static void SetGoalInfoPanelTextAndState(int index);
    static bool VerifyGoalIndex(int index);
    inline static PerRun<Signal<>> OnGoalInfo;
    // The land that is sold in an area, 1 to 4; of a neighbour's island only one is.
    static Goal* GetPremiumLandGoal(int land = 1) { return FindLand(Game::LevelHomeID, land); }
    static Goal* GetZooPremiumLandGoal(int land = 1) { return FindLand("Level_Zoo", land); }
    static Goal* GetNpcEventPremiumLandGoal() { return FindLand("Level_Event_NPC_", 1); }

private:
    static Goal* FindLand(std::string_view level, int land);
    std::deque<Goal> all;
};
