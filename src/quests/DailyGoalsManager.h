#pragma once
#include "definitions/GameActionHandler.h"
#include "definitions/RewardItem.h"
#include "definitions/Rewards.h"
#include "foundation/TimeStamp.h"

class DailyGoalDefinition;

// One of today's tasks.
struct DailyGoals {
    std::string GoalID;
    int TimesDoneSoFar = 0;
    bool m_received = false; // the player has collected what it brings
    const DailyGoalDefinition* GoalDefinition = nullptr;

    bool IsOfAll() const;        // it asks for all the others
    int TimesToComplete() const; // of that one: so many others there are
    bool Complete() const { return TimesDoneSoFar >= TimesToComplete(); }
    bool MayCollect() const { return Complete() && !m_received; }
    bool Counts(const GameAction& action) const;

    template <class Archive> void Fields(Archive& archive) {
        archive.Version(std::uint8_t(1));
        auto count = std::uint16_t(std::clamp(TimesDoneSoFar, 0, int(UINT16_MAX)));
        archive(GoalID, count, m_received);
        if constexpr (Archive::Reads) TimesDoneSoFar = count;
    }
};

// Today's tasks, drawn anew at midnight by the server's clock (UTC). Who collects for all of them gets the big reward
// of the day, the next of five in a circle: a day without it offers the same again.
class DailyGoalsManager : public Singleton<DailyGoalsManager> {
public:
    static void Install();

    // What can be collected comes first, and what was collected last.
    static std::vector<DailyGoals> GetTodayGoals();
    static DateTime GetDailyRefreshTime();
    // True when another day has begun: its tasks are there now.
    static bool UpdateTodayGoals();
    // The player collects what a task brings. False: it isn't done, or he has that already.
    static bool FinishDailyGoals(const std::string& id, const Rewards::From& from);
    static int CountToCollect();
    static std::string Progress(); // "3/8" are done
    // They wait until the player has learned of them.
    static bool IsLocked();

    // The big rewards, and which of them is today's.
    static const std::vector<RewardItem>& PermanentCircle();
    static int CurentPermanentIndex() { return Instance().index; }
    static bool IsTodayReceived();

    inline static PerRun<Signal<>> OnChanged;

    template <class Archive> void Fields(Archive& archive);

private:
    friend struct DailyGoals;
    static void CollectWhatIsLeft();
    void Count(const GameAction& action);
    void Satisfy(DailyGoals& goal, int times);
    DailyGoals* OfAll();
    std::vector<DailyGoals> today, unknown; // without a row now
    TimeStamp drawn = TimeStamp::TimeZero();
    int index = 0;
};
