#pragma once
#include "definitions/RewardItem.h"
#include "engine/Hook.h"
#include "quests/MainGoals.h"

// The quests: which the player has, what he did for them, what comes after them. Those of home are a long line; a
// neighbour's island has a short one of its own as long as its event lasts.
//
// A quest that is done is saved together with what it brings; the story shows it and hands that out.
class MainGoalsManager : public Singleton<MainGoalsManager> {
public:
    using Goals = std::vector<Ref<MainGoals>>;
    static void Install();

    // Those of the area that is played, in the order in which they began. None elsewhere.
    static Goals GetActiveGoals();
    static bool IsHistory(const std::string& id);
    static bool IsAriseByGoalID(const std::string& id); // it has begun, or is done
    static bool IsAllDone();                            // at home, until a newer version brings more

    // What may begin now does so. Said when the player has got further in some way that quests may wait for.
    static void RefreshActiveGoals();
    // Whatever it waits for: lessons give some. False for one that isn't there, has begun or is done.
    static bool AddFreeTask(const std::string& id);
    // As if the player had done all of it.
    static void Skip(MainGoals& goal);

    // ---- For those who show them

    inline static PerRun<Signal<MainGoals&>> OnAddGoal, OnProgress, OnComplete;
    static std::vector<RewardItem> RewardsOf(const MainGoals& goal);
    // Lessons hold back what they begin themselves.
    inline static const Hook<bool(const MainGoalDefinition&)> MayBegin{[](const MainGoalDefinition&) { return true; }};

    // ---- The neighbour's event

    // Begins its quests; those of another event, or of another time, are forgotten.
    static void RefreshNpcEventGoal();
    static std::pair<int, int> NpcProgress();         // done, of so many
    static std::string GetNpcEventGoalProgressText(); // "3/7" are done
    static bool IsNpcEventGoalFinish();

    template <class Archive> void Fields(Archive& archive);

private:
    using List = std::vector<std::unique_ptr<MainGoals>>;
    struct Line {
        List running, done;
        bool Has(const std::string& id) const;
        bool IsDone(const std::string& id) const;
    };
    Line& LineOf(const MainGoalDefinition& row);
    Line* LineHere();
    bool MayAdd(const MainGoalDefinition& row);
    void Begin(const MainGoalDefinition& row);
    void Satisfy(MainGoals& goal, int times);
    void Pay(MainGoals& goal);
    void MoveToHistory(Line& line);
    void Count(const GameAction& action);
    void TrySatisfyOnceNPC_B3();
    void CountWhatIsThere();
    void TakeNewCounts();
    void LookThrough();
    Line home, npc;
    std::string NpcGoalId;
};
