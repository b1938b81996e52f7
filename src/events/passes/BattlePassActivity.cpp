/*
 * Runs a pass whose tasks are done one after the other and which is renewed when the UTC month
 * changes. Game actions come in through Count, SetSatisfactionCount stores the progress, and a
 * full count moves the pass on through SetLevel. ReadLevels builds both levels and track.steps,
 * and nearly everything else relies on the two matching. BeginSeason hands out what is owed before
 * it resets the season. Install ties all this to saving, the clock, the main screen and the quest
 * list.
 */
#include "events/passes/BattlePassActivity.h"
#include "board/Board.h"
#include "bridge/AnalyticsUtils.h"
#include "bridge/QZAnalyticsHelper.h"
#include "definitions/GameActionHandler.h"
#include "engine/Moments.h"
#include "fog/balloons/UIPanel_Tip_AirBalloon.h"
#include "foundation/DevTools.h"
#include "foundation/Game.h"
#include "foundation/Sum.h"
#include "foundation/Terms.h"
#include "foundation/TimerSystem.h"
#include "hud/MainScreen.h"
#include "persistence/Commit.h"
#include "persistence/Player.h"
#include "purchases/Billing.h"
#include "purchases/StoreVisits.h"
#include "quests/QuestFinder.h"
#include "quests/UIPanel_PellimarMainPanel_TaskItem.h"
#include "quests/UIPanel_TaskCompleteForBP.h"
#include "ui/GuideGate.h"

using enum GameActionTypeID;

namespace {
constexpr int OpenLevel = 5;
constexpr const char *ReportName = "battlepass", *SaveID = "battlepass", *Shop = "UIPanel_NewShop";

// Land that comes back to life counts wherever it lies.
bool IsHealing(GameActionTypeID action) {
    return action == HealLandCell || action == HealAllLand || action == HealDeadLandWithMatch || action == KillGrumkins;
}
} // namespace

bool BattlePassActivity::IsOpen() const {
    return PlayerLevel() >= OpenLevel && !levels.empty();
}
int BattlePassActivity::Points() const {
    if (levels.empty()) return 0; // this build has no sheet, the next one may
    // If the first two tasks take 10 and 20, their steps need 10 and 30. With one task done and 5
    // counted for the second, this gives 15. The index stays in range because m_curentLevel is
    // held to the number of levels.
    const int done = m_curentLevel < 1 ? 0 : track.steps[std::size_t(m_curentLevel) - 1].need;
    const BattlePassData* next = NextLevelData();
    // The open task gives at most one point less than it takes, so only SetLevel can reach the
    // next step. If a new sheet asks for 3 where 5 are done, 2 are counted.
    return done + (next ? std::min(nextLevelTimesDoneSoFar, next->levelTimesToComplete - 1) : 0);
}
const BattlePassData* BattlePassActivity::NextLevelData() const {
    // m_curentLevel counts finished tasks, so as an index from zero it names the next one. Past
    // the last level there is none, and a level with a count below 1 gives none either.
    const auto next = std::size_t(m_curentLevel);
    return next < levels.size() && levels[next].levelTimesToComplete > 0 ? &levels[next] : nullptr;
}

// ---- The season

void BattlePassActivity::ReadLevels() {
    const auto& sheet = Table<BattlePassData>::All();
    // Without a sheet there are no levels, otherwise always LEVEL_MAX of them, whatever number of
    // rows the sheet has. Rows with a level outside that range are dropped by at().
    levels.assign(sheet.empty() ? 0 : BattlePassData::LEVEL_MAX, {});
    const auto at = [&](int level) {
        return level > 0 && std::size_t(level) <= levels.size() ? &levels[std::size_t(level) - 1] : nullptr;
    };
    for (const BattlePassData* row : sheet)
        if (BattlePassData* level = at(row->level)) *level = *row;
    // With a ticket the levels as they were sold are laid over the sheet, and the kept override
    // isn't read at all. It applies only to players without a pass or without a record of it.
    if (track.hasPass && !m_payRecord.empty()) {
        for (const BattlePassData& row : m_payRecord)
            if (BattlePassData* level = at(row.level)) level->TakeSold(row);
    } else {
        const Json changes = BattlePassOverride::TryGetLocalOverrideData();
        for (const Json& row : changes.Items())
            if (BattlePassData* level = at(row.GetInt("lv"))) level->Override(row);
    }
    track.steps.clear();
    int need = 0;
    for (std::size_t i = 0; i < levels.size(); ++i) {
        levels[i].level = int(i) + 1;
        // Each level adds at least 1, so the needs always rise: counts of 5, 0 and 10 give 5, 6
        // and 16.
        need += std::max(1, levels[i].levelTimesToComplete);
        track.steps.push_back({need, {levels[i].normalRewardMonthly, levels[i].payRewardMonthly}});
    }
}
bool BattlePassActivity::IsOver() const {
    // A month time of zero means that no season has begun yet, and that doesn't count as over.
    return m_monthTime != TimeStamp::TimeZero() && TimerService::UtcNow() >= m_seasonEndTime.ConvertUtcTime();
}
// Who bought the ticket in its last moments did so for what he had reached, and the store's answer may come a little
// later.
bool BattlePassActivity::TakesLateTicket() const {
    constexpr double patience = 60;
    return IsOver() && TimerService::UtcNow() < m_seasonEndTime.ConvertUtcTime() + patience;
}
void BattlePassActivity::BeginSeason() {
    if (levels.empty()) return; // what he has earned is given when its sheet is there again
    constexpr double longest = 31 * 86400;
    const DateTime now = TimerService::UtcNow(), began = m_monthTime.ConvertUtcTime();
    // Within the same UTC month nothing happens, so this may be called as often as one likes.
    if (now.Year() == began.Year() && now.Month() == began.Month()) return;
    // One that a clock ahead began goes on until its own month has passed.
    if (began > now && began < now + longest) return;
    const auto* ticket = PremiumCurrencyPackDefinition::GetPackBySaveID(SaveID);
    // If the store still owes an answer about the ticket, the old season stays for up to a minute
    // after its end, so that the ticket counts for it.
    if (TakesLateTicket() && ticket && StoreVisits::Instance().IsAwaited(ticket->PayID())) return;
    // Asked before TakeAll, which hands out the waiting prizes. TakeAll in turn must come before
    // track.Begin, while the old track still knows what was earned.
    const bool owes = Waiting() > 0;
    TakeAll();
    if (owes) UIPanel_Tip_AirBalloon::Explain("screen.pass.previous");
    track.Begin();
    m_payRecord.clear();
    m_payGoldTime = TimeStamp::TimeZero();
    m_monthTime = TimeStamp(now);
    const bool isDecember = now.Month() == 12;
    // The season ends at the start of the first day of the next month. In December isDecember adds
    // 1 to the year and the month becomes 1.
    m_seasonEndTime = TimeStamp(DateTime(now.Year() + isDecember, isDecember ? 1 : now.Month() + 1, 1));
    // m_payRecord has to be empty by now, or the old season's sold levels could be laid over the
    // new ones. SetLevel comes after, since it clamps to the number of levels.
    ReadLevels();
    SetLevel(0);
    BattlePassOverride::Request();
    Billing::GiveMissing(); // a ticket may have waited for it
    Billing::AskForOrders();
}
void BattlePassActivity::SetLevel(int level) {
    // What was counted beyond a task's end isn't carried over: the next one always starts at 0.
    m_curentLevel = std::clamp(level, 0, int(levels.size()));
    nextLevelTimesDoneSoFar = 0;
    AutoCommit::Soon();
    Refresh();
}

// ---- Its tasks

void BattlePassActivity::Count(const GameAction& action) {
    const BattlePassData* task = NextLevelData();
    if (!task || !IsOpen()) return;
    // This kind of task asks how much land is alive now, so the count is set and not added to.
    // Other tasks add up and stop at their end: 8 of 10 and an action of 5 make 10.
    if (action.type == HealLandCell && task->levelTaskType == HaveHealedLand)
        SetSatisfactionCount(int(Board::Current()->LivingCells().size()));
    else if (action.type == task->levelTaskType &&
             (IsHealing(action.type) || ((Game::InAHomeArea() || action.type == MatchOnDeadLand) &&
                                         MainGoals::Verifiy_Conform(action, "", task->levelTargetCategory))))
        SetSatisfactionCount(std::min(Sum(nextLevelTimesDoneSoFar, action.amount), task->levelTimesToComplete));
    if (action.type != HealLandCell) return;
    // Perhaps there is no more to heal, also for a task that has begun just now.
    task = NextLevelData();
    if (task && (task->levelTaskType == HealLandCell || task->levelTaskType == HealAllLand) &&
        Board::Current()->IsAllLandHealed_ExcludingFoggedPremium())
        SetSatisfactionCount(task->levelTimesToComplete);
}
// count is the new total and not an increase. There must be a task, as NextLevelData is used
// unchecked. One call finishes at most one task.
void BattlePassActivity::SetSatisfactionCount(int count) {
    const BattlePassData& task = *NextLevelData();
    nextLevelTimesDoneSoFar = count;
    AutoCommit::Soon();
    if (count < task.levelTimesToComplete) return;
    const std::string all = std::to_string(task.levelTimesToComplete);
    UIPanel_TaskCompleteForBP::Open(
        {.name = Say(task.levelTasklocKeyText), .picture = task.IconPrefab, .progress = all + "/" + all});
    SetLevel(m_curentLevel + 1);
    GuideGate::IsLegal_Local(SoftGuideType::lockBattlePass);
}
void BattlePassActivity::LookAtTask() {
    const BattlePassData* task = NextLevelData();
    // Passing on the same count is enough, because SetSatisfactionCount compares it with what the
    // task asks for now.
    if (task && nextLevelTimesDoneSoFar >= task->levelTimesToComplete) SetSatisfactionCount(nextLevelTimesDoneSoFar);
}
std::optional<BattlePassTask> BattlePassActivity::Task() const {
    const BattlePassData* task = IsOpen() ? NextLevelData() : nullptr;
    if (!task) return {};
    return BattlePassTask{.icon = task->IconPrefab,
                          .title = Say(task->levelTasklocKeyText),
                          .done = nextLevelTimesDoneSoFar,
                          .all = task->levelTimesToComplete,
                          .find = [type = task->levelTaskType, category = task->levelTargetCategory] {
                              // type and category are copied into the lambda, so it still works
                              // after ReadLevels has rebuilt the levels. If there is nothing to
                              // point at, the pass panel opens instead.
                              if (!QuestFinder::Find(type, "", category))
                                  UIManager::OpenUIPanel(Instance().names.panel);
                          }};
}

// ---- Its prizes

TrackPanel::Data BattlePassActivity::Tell() const {
    const DateTime end = m_seasonEndTime.ConvertUtcTime();
    const auto* product = PremiumCurrencyPackDefinition::GetPackBySaveID(SaveID);
    // atEnd closes the panel when the season runs out. The check each second in Install waits
    // until no window is open, so this lets the next season begin.
    TrackPanel::Data data{.title = Say("OtherSystem/GoldPass/Title"),
                          .head = {.end = end, .atEnd = [this] { UIManager::CloseUIPanel(names.panel); }},
                          .manner = {.sparks = TrackView::Manner::Sparks::ReadyOfPass,
                                     .points = [](int, Row) { return true; },
                                     .saysReady = true,
                                     .isVeiled = true},
                          .ticket = {.product = product ? *product : PremiumCurrencyPackDefinition(), .end = end}};
    if (const auto task = Task()) {
        data.head.picture = task->icon;
        data.head.desc = task->title;
        data.head.points = task->done;
        data.head.needed = task->all;
        data.head.step = m_curentLevel + 1;
    } else {
        data.head.picture = "icon_Pass";
        data.head.desc = Say("screen.pass.done");
    }
    return data;
}
void BattlePassActivity::Report(int step, Row row) {
    const int level = step + 1;
    const bool isFree = row == Row::Free;
    QZAnalyticsHelper::AdjustEventTrack((isFree ? "bp_rewards_free_" : "bp_rewards_pay_") + std::to_string(level));
    if (isFree && level == 1) AnalyticsUtils::TrackActivityStart(ReportName, "");
    if (isFree && level == int(levels.size())) AnalyticsUtils::TrackActivityEnd(ReportName);
    // Steps come in from zero and are reported from 1, with 100 added in the paid row. Step 4 is
    // reported as 5 if free and as 105 if paid.
    AnalyticsUtils::TrackActivityStep(ReportName, isFree ? level : level + 100);
}
bool BattlePassActivity::TakeTicket(const PremiumCurrencyPackDefinition& pack) {
    if (levels.empty() || (IsOver() && !TakesLateTicket())) return false; // the next one is about to begin
    m_payGoldTime = TimeStamp(QZDate::UtcNow());
    // A copy of the levels as they are at the purchase. ReadLevels lays it over later sheets until
    // BeginSeason clears it.
    m_payRecord = levels;
    AnalyticsUtils::TrackActivityEvent(ReportName, pack.SaveID, pack.Cost, true);
    AnalyticsUtils::TrackActivityEvent(ReportName, "passgold", pack.Cost, false);
    if (UIManager::GetUIByPrefabName(Shop)) {
        UIManager::CloseUIPanel(Shop);
        if (!UIManager::GetUIByPrefabName(names.panel))
            UIManager::OpenUIPanel(names.panel, UILayer::Normal, ShowUIType::RefreshSame);
    }
    return true;
}

void BattlePassActivity::Install() {
    BattlePassActivity& pass = Instance();
    pass.Enter("battle pass", PackSeller::Is(SaveID));
    Moments::Enter("load", "BattlePassActivity", Table<BattlePassData>::LoadData);
    SavedModules::Add({.key = "mk_bp",
                       .save = [&pass](QZBinaryWriter& writer) { writer(pass); },
                       .load = [&pass](QZBinaryReader& reader) { reader(pass); },
                       .loadValues = [&pass] { pass.ReadLevels(); }});
    // New settings rebuild the levels but leave the level and the count as they are. If the open
    // task now asks for less, LookAtTask finishes it at the next entry to a home area, unless a
    // counted action does so before.
    BattlePassOverride::Install([&pass] { pass.ReadLevels(); });
    // A device whose clock is wrong must not end a season.
    Moments::Enter("area entry", "live events", [&pass] {
        const auto begin = [&pass] {
            // The season comes first, so that LookAtTask sees the task that holds from now on and
            // not one of a month gone by.
            pass.BeginSeason();
            pass.LookAtTask();
        };
        if (Game::InAHomeArea()) TimerSystem::TryExcuteWithServerUtc(begin, begin);
    });
    // One that ends while he plays goes on until he has closed what is open.
    TimerSystem::Instance().OnUpdatePerSecond.Connect([&pass] {
        if (pass.IsOver() && TimerService::IsKnown() && Game::InAHomeArea() && !UIManager::HasUI()) pass.BeginSeason();
    });
    GameActionHandler::OnAction->Connect([&pass](const GameAction& action) { pass.Count(action); });
    UIGridInTask::GetBPCurentTask.Answer([&pass] { return pass.Task(); });
    MainScreen::AddIcon({.icon = "icon_Pass",
                         .name = "btn_BattlePass",
                         .title = "screen.main.pass",
                         .place = MainScreen::Place::LowerRight,
                         .rank = 35,
                         .open = [&pass] { return pass.IsOpen(); },
                         .ends = [&pass] { return std::optional(pass.m_seasonEndTime.ConvertUtcTime()); },
                         .dot = [&pass]() -> std::string {
                             // Waiting prizes go before the tick, which appears only when all
                             // levels are done and nothing is left to take.
                             if (const int waiting = pass.Waiting(); waiting > 0) return std::to_string(waiting);
                             return pass.m_curentLevel < BattlePassData::LEVEL_MAX ? "" : "<sprite name=icon_Tick>";
                         },
                         .tap = pass.names.panel});
    DevTools::AddCommand("pass", "so many tasks of the garden pass are done",
                         [&pass](int level) { pass.SetLevel(level); });
}
