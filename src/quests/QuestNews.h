#pragma once
#include "definitions/Rewards.h"
#include "quests/MainGoals.h"
#include "quests/TaskDoneCard.h"

// What is told of quests without stopping the player: a small page beside their column says "Well done!", with what
// that has brought; then come the cards of new ones, which fly into the column. Nothing of it takes a touch, and it
// makes room for a finger that comes there, and for what the player is asked over the board.
class QuestNews : public Panel {
public:
    static constexpr float Scale = 0.56f;
    static constexpr Vec2 Size{TaskDoneCard::Size.x * Scale, TaskDoneCard::Size.y* Scale};
    static void TellDone(const MainGoals& goal);
    // From where one of its rewards flies.
    static Rewards::From PlaceOf(const MainGoals& goal, std::size_t reward);
    static void TellNew(MainGoals& goal);
    // Another saved game is loaded.
    static void Forget() { *waiting = {}; }
    bool isInTheWay = false; // the column is laid out below it: then it is over in no time
    void Awake() override;

private:
    struct Done {
        std::string id;
        TaskDoneCard::Data data;
    };
    // Also while there is no column, or a panel covers it.
    struct Waiting {
        std::vector<Done> done;
        std::vector<Ref<MainGoals>> begun;
    };
    inline static const PerRun<Waiting> waiting;
    inline static const PerRun<Ref<QuestNews>> current;
    static void Begin();
    Routine Tell();
    Routine ShowDone();
    Routine ShowNew();
    bool HasRoom() const;
    Routine LetRead(Ref<Panel> page, float seconds);
    Panel& AddPage(const char* name);
    Ref<TaskDoneCard> card;
    std::string shown; // the first quest on it
    Ref<RunningRoutine> telling;
};
