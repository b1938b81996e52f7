#pragma once
#include "definitions/RewardItem.h"
#include "engine/Ref.h"
#include "engine/Signal.h"
#include "foundation/Clock.h"
#include "foundation/TimeWindow.h"
#include "liveops/activities/SavedKeys.h"

enum class ActivityModuleState : std::int32_t {
    None, // it was not listed, or the time isn't known yet
    Success,
    Error, // its text can't be read
    Closed,
    NeedRefresh // in the same second
};

// Something that goes on for a while, as a text of the server says. ActivitySystem lists it, and gives it that text
// when the game starts, when the server has a new one, and when it asks for it. It keeps what the player has done; what
// he gets for it is granted by whoever shows it, and saved together with the mark: see
// CommitTogether.
class ActivityBase : public Living {
public:
    ActivityModuleState InitState() const { return state; }
    bool IsOn() const { return state == ActivityModuleState::Success; }
    Signal<> OnActivityStateChanged; // or what is told of it

    // One that can't be read is named in the log, and ends it.
    void InitActivity(const std::string& config);
    void SetNeedRefresh() { state = ActivityModuleState::NeedRefresh; }
    // What goes on is over, or what it waited for has begun.
    virtual bool IsOutdated(DateTime) const { return false; }

    // What the player had earned and not taken before it began anew: it is his, once.
    std::vector<RewardItem> TakeLeftOver();

    // Its progress as the cloud keeps it.
    Json GetCloudData();
    void SetCloudData(Json copy);

protected:
    // The server's text, or what somebody goes by in its place. Throws for one that can't be read. False: it is
    // switched off.
    virtual bool ReadText(const std::string& text) { return !text.empty() && ReadConfig(ParseText(text)); }
    virtual bool ReadConfig(const Json&) { return true; }
    static Json ParseText(const std::string& text);
    // Brings the progress to this moment. False: nothing goes on.
    virtual bool Begin(DateTime) { return true; }
    virtual void Fields(SavedKeys& keys) = 0;
    void LoadFromLocal();
    void SaveToLocal();
    std::vector<RewardItem> leftOver;

private:
    ActivityModuleState state = ActivityModuleState::None;
    bool isLoaded = false;
};

// One that has turns: {"notice", "start", "end", "cycle"}. With each the player begins anew.
class DatedActivity : public ActivityBase {
public:
    // The one that goes on, or is announced.
    const TimeWindow& Turn() const { return turn; }
    bool HasBegun() const { return IsOn() && turn.IsOn(TimerService::UtcNow()); }
    bool IsOutdated(DateTime now) const override;

protected:
    bool ReadText(const std::string& text) override;
    bool ReadConfig(const Json& document) override;
    bool Begin(DateTime now) override;
    virtual void ResetProgress() = 0;
    virtual std::vector<RewardItem> Unclaimed() const { return {}; }
    DateTime EndDate; // of the turn that the progress belongs to, as it is saved

private:
    TimeWindow window, turn;
};

// Strict readers for the texts of activities: what is missing is 0 or nothing, what can't be read is thrown.
namespace ActivityText {
int Whole(const Json& document, std::string_view name, int missing = 0);
// [{"name": "gems", "num": 30}]: without "num" it is one. Or a single one, which must have both.
std::vector<RewardItem> Rewards(const Json& goods);
// {"7": ...}. With a last number, what is none from 1 to that one is passed over.
std::map<int, std::vector<RewardItem>> NumberedRewards(const Json& document, std::optional<int> last = {});
} // namespace ActivityText
