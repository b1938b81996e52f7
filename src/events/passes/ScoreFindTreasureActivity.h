#pragma once
#include "events/EventSchedule.h"
#include "events/passes/Pass.h"
#include "events/passes/ScoreFindTreasureData.h"

class DrawnObject;
class MatchObjectDefinition;

// The treasure hunt: for some days all things at home of one sort earn points, by merging, opening or building them.
class ScoreFindTreasureActivity : public Singleton<ScoreFindTreasureActivity>, public Pass {
public:
    static void Install();

    bool IsOpen() const override; // it runs, and the player is far enough for it
    int Points() const override { return CurrentPoints; }
    bool IsCheckEventID(const std::string& id) const { return !id.empty() && IsOpen() && data->ID == id; }

    // What something is worth that was done with a thing of that kind.
    static int GetCurrentScore(GameActionTypeID action, const MatchObjectDefinition& kind);

    template <class Archive> void Fields(Archive& archive) {
        const int version = archive.Version(3);
        if (version < 1) return;
        archive(currentEventNameID);
        Seconds(archive, start); // of its announcement, which nobody sees
        Seconds(archive, start);
        Seconds(archive, end);
        archive(CurrentLevel, CurrentPoints, track.hasPass);
        Seconds(archive, BuyGoldTime);
        archive(track);
        if (version > 1) archive.Optional(data);
        if (version > 2 && !(data && data->readFormat == 3)) archive.Array(StepRewardCollectedArray);
    }
    static constexpr const char* ReadError = "ScoreFindTreasureActivity ReadStream error!";

private:
    friend Singleton;
    ScoreFindTreasureActivity() : Pass({"UIPanel_EventScore", "UIPanel_EventScore_Worker"}) {}

    // ---- Which one runs
    void RefreshActivity_ByDateTime();
    void LookForNext(DateTime now);
    void Request(const EventSchedule::Turn& turn);
    void UpdateEventScoreData(ScoreFindTreasureData fresh);
    void Begin(const EventSchedule::Turn& turn);
    void ReadTrack();
    void Debug_ResetToNewAddEvent(const std::string& id);

    // ---- Its points
    void RegistAction(GameActionTypeID action, const DrawnObject& thing, const MatchObjectDefinition& kind);
    void GetScore(DrawnObject& token);
    void AddScore(int points, const Rewards::From& from);
    void ShowFirst(DrawnObject& token, int points) const;
    void CheckStepRewardCollect();
    struct Progress {
        int step, points, needed; // since the one before
    };
    Progress At(int points) const;
    Progress Now() const { return At(CurrentPoints); }
    Progress Shown() const; // on the main screen

    // ---- Its prizes
    TrackPanel::Data Tell() const override;
    void Report(int step, Row row) override;
    bool TakeTicket(const PremiumCurrencyPackDefinition&) override;
    void TryBuyGoldPass();

    std::string currentEventNameID; // none: nothing runs
    TimeStamp start = TimeStamp::TimeZero(), end = start, BuyGoldTime = start;
    std::optional<ScoreFindTreasureData> data;
    int CurrentLevel = 0, CurrentPoints = 0;
    std::vector<bool> StepRewardCollectedArray;

    EventSchedule schedule;
    bool isFresh = false;  // its document was read in this run
    std::string announced; // the next one, whose document is kept
    bool isAsking = false;
    double askAgain = 0; // not before this moment
    std::optional<GameActionTypeID> shownMission;
};
