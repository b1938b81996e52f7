/*
 * Runs the treasure hunt through time: it finds the one that is on, reads its document, and closes
 * it when it is over. RefreshActivity_ByDateTime drives this; LookForNext begins a hunt or asks
 * for its document, and the answer arrives later in Request. Begin wipes all progress, and
 * UpdateEventScoreData then brings the data, from which ReadTrack builds the steps. After
 * ReadTrack there is data only together with at least one step, and the code for points relies on
 * that. The rest shows the prizes, reports them and sells the ticket for gems.
 */
#include "events/passes/ScoreFindTreasureActivity.h"
#include "bridge/AnalyticsUtils.h"
#include "bridge/CloudDocument.h"
#include "bridge/QZAnalyticsHelper.h"
#include "definitions/EconTypes.h"
#include "events/passes/Token_Balloon.h"
#include "events/QZEventManager.h"
#include "foundation/Game.h"
#include "foundation/Terms.h"
#include "hud/MainScreen.h"
#include "objects/EventScoreSceneIconManager.h"
#include "persistence/Commit.h"
#include "persistence/Player.h"
#include "persistence/Prefs.h"
#include "quests/QuestFinder.h"

namespace {
constexpr int OpenLevel = 8;
constexpr double Patience = 10;
constexpr const char* Kept = "event_score_next";
} // namespace

bool ScoreFindTreasureActivity::IsOpen() const {
    // The test of data comes first, and callers lean on it: once IsOpen is true they use data
    // without asking again.
    return data && PlayerLevel() >= OpenLevel && TimeStamp(TimerService::UtcNow()).InTwoTime(start, end);
}

// ---- Which one runs

void ScoreFindTreasureActivity::RefreshActivity_ByDateTime() {
    // Away from home nothing moves on, so a hunt that ends meanwhile is closed at the first call
    // after the return.
    if (!Game::InAHomeArea()) return;
    const DateTime now = TimerService::UtcNow();
    const bool goesOn = !currentEventNameID.empty();
    const auto takeTokens = [&] {
        if (const int points = data ? Token_Balloon::TakeAll(start) : 0; points > 0) AddScore(points, {});
    };
    // Tokens are looked up by the start they were made with, so they are taken before it changes;
    // end is worked out while the old start is still there. A hunt from noon to noon three days
    // later, seen at nine that morning, now ends at nine three days later.
    if (goesOn && start > TimeStamp(now)) { // a clock that was ahead began it: now it goes on for as long
        takeTokens();
        end = TimeStamp(now + (end.ConvertUtcTime() - start.ConvertUtcTime()));
        start = TimeStamp(now - 1);
    }
    // The order matters: tokens still lying about become points, the points open prizes, TakeAll
    // gives them, and only then does Begin with an empty turn wipe track and data.
    if (goesOn && TimeStamp(now) >= end) {
        takeTokens();
        TakeAll();
        Begin({});
        for (const char* panel : {names.ticketPanel, names.panel}) UIManager::CloseUIPanel(panel);
    }
    if (!isAsking && Clock::Elapsed() >= askAgain) LookForNext(now);
    // The mission is empty while the hunt is closed to this player. Comparing it with the one
    // shown last means that icons are redrawn when it changes, not at each call.
    const auto mission = IsOpen() ? std::optional(data->MissionType) : std::nullopt;
    if (std::exchange(shownMission, mission) != mission) {
        EventScoreSceneIconManager::ReloadDrawnObject();
        MainScreen::Refresh();
    }
    if (mission)
        Token_Balloon::TryClearAll(start);
    else
        Token_Balloon::ClearAll();
}
// Of several the first one counts. Its document is read when it is announced: so it begins also without a network.
void ScoreFindTreasureActivity::LookForNext(DateTime now) {
    const std::vector<EventSchedule::Turn> turns = schedule.AllAt(now);
    const auto on = std::ranges::find_if(turns, [&](const auto& turn) { return turn.when.IsOn(now); });
    if (currentEventNameID.empty() && on != turns.end() && !QZEventManager::IsFirstTime()) {
        const Json kept = LocalCachePrefs::Instance().GetCustomObject(Kept);
        if (kept.GetString("id") != on->id) return Request(*on);
        Guarded("ParseScoreFindTreasureActivity_EventJson", [&] {
            // Read throws for a document that can't be played, so it stands before Begin: until it
            // has succeeded no progress is touched.
            ScoreFindTreasureData known = ScoreFindTreasureData::Read(kept["document"]);
            Begin(*on);
            UpdateEventScoreData(std::move(known));
        });
        // UpdateEventScoreData has just set this to true. Taking it back makes the next condition
        // ask for the running hunt at once, while the kept document already serves.
        isFresh = false; // there may be a newer one by now
        LocalCachePrefs::Instance().ClearKey(Kept);
    }
    if (!isFresh && !currentEventNameID.empty())
        return Request({currentEventNameID, {{}, start.ConvertUtcTime(), end.ConvertUtcTime()}});
    // The name in announced is not saved, so a coming hunt is asked for once more in each run of
    // the game, and its kept document is replaced.
    const auto next = std::ranges::find_if(turns, [&](const auto& turn) { return turn.when.IsAnnounced(now); });
    if (next != turns.end() && next->id != announced) Request(*next);
}
void ScoreFindTreasureActivity::Request(const EventSchedule::Turn& turn) {
    // The wait counts from the question, not from the answer. With isAsking it keeps the calls of
    // the following seconds from asking again, and after a failure the next try comes when the
    // wait is over.
    askAgain = Clock::Elapsed() + Patience;
    isAsking = true;
    const Promise<Json> answer = CloudDocument::Read("configs_score", turn.id);
    // The turn is captured by value, because the caller's one is gone when the answer comes.
    answer.Then([this, turn](const Json& document) {
        // Cleared before the document is read, so that one that throws can't block later
        // questions.
        isAsking = false;
        Guarded("ParseScoreFindTreasureActivity_EventJson", [&] {
            ScoreFindTreasureData fresh = ScoreFindTreasureData::Read(document);
            if (turn.when.IsAnnounced(TimerService::UtcNow())) {
                announced = turn.id;
                return LocalCachePrefs::Instance().SetCustomObject(
                    Kept, Json::Object{{"id", turn.id}, {"document", document}});
            }
            // Asked for before it began, it may come while he still has prizes of the last one.
            if (!currentEventNameID.empty() && currentEventNameID != turn.id) return;
            // An answer for the hunt that already runs only renews its data; Begin would set its
            // points back to zero.
            if (currentEventNameID.empty()) Begin(turn);
            UpdateEventScoreData(std::move(fresh));
        });
    });
    answer.Catch([this](const std::string&) { isAsking = false; });
}
// An empty turn ends the hunt: without a name nothing runs. With a named one the caller must bring
// the data afterwards, since until then there are no steps and IsOpen is false.
void ScoreFindTreasureActivity::Begin(const EventSchedule::Turn& turn) {
    currentEventNameID = turn.id;
    start = TimeStamp(turn.when.start);
    end = TimeStamp(turn.when.end);
    BuyGoldTime = TimeStamp::TimeZero();
    CurrentLevel = CurrentPoints = 0;
    StepRewardCollectedArray.clear();
    track.Begin();
    data.reset();
    isFresh = false;
    ReadTrack();
    AutoCommit::Soon();
}
void ScoreFindTreasureActivity::UpdateEventScoreData(ScoreFindTreasureData fresh) {
    // Set before the early return, so that one who keeps the hunt he paid for is not asked about
    // again in this run.
    isFresh = true;
    if (track.hasPass && data && data->IsSecurityScoreData()) return;
    data = std::move(fresh);
    ReadTrack();
    AutoCommit::Soon();
    Refresh();
}
void ScoreFindTreasureActivity::ReadTrack() {
    // Steps are built from data each time, so this has to follow every change of data, loading
    // included.
    track.steps.clear();
    if (data && data->Rewards.empty()) data.reset(); // a damaged one is read anew
    if (!data) return;
    for (const auto& tier : data->Rewards) track.steps.push_back({tier.needCount, {tier.freeItem, tier.goldItem}});
    // The marks only grow. With five saved, a document of eight tiers makes eight, and one of
    // three leaves five, so what was given stays marked.
    StepRewardCollectedArray.resize(std::max(StepRewardCollectedArray.size(), track.steps.size()));
}
void ScoreFindTreasureActivity::Debug_ResetToNewAddEvent(const std::string& id) {
    const DateTime now = TimerService::UtcNow();
    // Another hunt has to go first, or Request would drop the answer as one that came too early.
    if (currentEventNameID != id) Begin({});
    // Announced two hours ago, begun an hour ago, over in an hour: so the answer starts it at once
    // and is not put aside as a coming one.
    Request({id, {now - 7200, now - 3600, now + 3600}});
}

// ---- Its prizes

ScoreFindTreasureActivity::Progress ScoreFindTreasureActivity::At(int points) const {
    const auto& steps = track.steps;
    if (steps.empty()) return {0, 0, 1};
    // With needs of 10, 30 and 60, 35 points have reached two steps: that is step 3, with 5 of 30.
    // At 60 the index is held at the last step, which then shows 30 of 30.
    const std::size_t next = std::min(std::size_t(track.Reached(points)), steps.size() - 1);
    const int before = next == 0 ? 0 : steps[next - 1].need;
    // Two steps may have the same need. At least 1 is returned, as with no steps, because the icon
    // divides by it.
    return {int(next) + 1, points - before, std::max(1, steps[next].need - before)};
}
TrackPanel::Data ScoreFindTreasureActivity::Tell() const {
    if (!data) return {};
    // This is the Now of this class, the progress within one step; the one in Pass, which builds
    // the panel's data, is hidden here.
    const Progress now = Now();
    const bool isWhole = track.Reached(CurrentPoints) >= float(track.steps.size());
    return {.title = Say(data->NameKey),
            .head = {.picture = data->EventIconName,
                     .desc = Say(isWhole ? "screen.pass.done" : data->TipLocKey),
                     .end = end.ConvertUtcTime(),
                     .points = now.points,
                     .needed = now.needed,
                     .step = now.step,
                     .word = Say("quest.arrow.progress"),
                     .button = isWhole ? "" : Say("common.button.show"),
                     .play =
                         [mission = data->MissionType] {
                             // The mission is captured by value, so the button works even if the
                             // hunt has ended and its data is gone.
                             UIManager::CloseAllUI();
                             using Manager = EventScoreSceneIconManager;
                             if (QuestFinder::FindPrefabByDrawnObjectCondition(Manager::AllowHasEventIcon)) return;
                             // Without a site he needs what becomes one.
                             QuestFinder::Find(mission, "", mission == GameActionTypeID::Create ? "building" : "");
                         }},
            .note = Say("Script/Event_GoldenTicketAvailabl"),
            .manner = {.takesByAny = true},
            .ticket = {.price = PrefabItem("gems", data->GoldPassPrice), .take = [] { Instance().TryBuyGoldPass(); }}};
}
void ScoreFindTreasureActivity::Report(int step, Row row) {
    const auto& marks = track.taken[row];
    const auto taken = std::ranges::count(marks, true);
    const bool isFree = row == Row::Free, isAll = taken == std::ssize(track.steps);
    if (isFree && taken == 1) AnalyticsUtils::TrackActivityStart(data->ID, "");
    if (isFree && isAll) AnalyticsUtils::TrackActivityEnd(data->ID);
    // Both rows share one numbering, and steps count from zero: the fifth prize is 4 in the free
    // row and 104 in the other.
    AnalyticsUtils::TrackActivityStep(data->ID, isFree ? step : step + 100);
    if (isAll && step + 1 == int(track.steps.size()))
        QZAnalyticsHelper::AdjustEventTrack(isFree ? "claim_event_all_free" : "claim_event_all_purchase");
}
// Notes the time and agrees, but leaves hasPass to the caller, be it the paid order or the
// purchase with gems. When the hunt is closed the answer is no, and the order stays open.
bool ScoreFindTreasureActivity::TakeTicket(const PremiumCurrencyPackDefinition&) {
    if (!IsOpen()) return false;
    BuyGoldTime = TimeStamp(QZDate::UtcNow());
    QZAnalyticsHelper::AdjustEventTrack("claim_gold_ticket");
    return true;
}
void ScoreFindTreasureActivity::TryBuyGoldPass() {
    // Charge stands last because it takes the gems: the other tests must have passed by then.
    if (track.hasPass || !IsOpen() || !PrefabItem("gems", data->GoldPassPrice).Charge(EnumEconSpendType::BUY_GOLDPASS))
        return;
    track.hasPass = TakeTicket({});
    AnalyticsUtils::TrackActivityEvent(data->ID, "passgold", float(data->GoldPassPrice), false);
    // Saved here and now, not soon as elsewhere, since gems were spent for the ticket.
    Commit();
    Refresh();
}
