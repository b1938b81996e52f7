/*
 * Takes quests from their beginning to the history, in two separate lines, home and npc; LineHere
 * picks the one for the area. RefreshActiveGoals moves paid quests to the history and begins the
 * rows that may begin. Actions go through Count to Satisfy, and Pay rewards what is complete and
 * refreshes again, so that one action can set off several quests. The lists therefore change while
 * they are walked, and loops that may pay go over a copy from RefsTo. Area entry, level-up, a new
 * day and cleared fog have the quests looked through as well.
 */
#include "quests/MainGoalsManager.h"
#include "board/Board.h"
#include "definitions/BringSceneRewards.h"
#include "definitions/ComplexDefinition.h"
#include "definitions/EconTypes.h"
#include "definitions/FogDefinition.h"
#include "definitions/IslandNeighbour.h"
#include "definitions/LevelData.h"
#include "definitions/LiveEvent.h"
#include "definitions/MainGoalDefinition.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/Rewards.h"
#include "engine/Moments.h"
#include "engine/RunSettings.h"
#include "fog/Component_FogArea.h"
#include "foundation/DevTools.h"
#include "foundation/Game.h"
#include "foundation/Terms.h"
#include "foundation/TimerSystem.h"
#include "objects/Belongings.h"
#include "objects/ItemsDiscovered.h"
#include "persistence/Commit.h"
#include "persistence/SavedModules.h"
#include "quests/QuestNews.h"
#include "quests/UIPanel_DialogAbout.h"

namespace {
using Kept = BringSceneRewards::UIRewardManager;
// Only a lesson brings this one.
constexpr const char* byLessonOnly = "515_OpenChest_CH_NPC";

auto FindIn(auto& list, const std::string& id) {
    // The return type is spelt out so that the id is compared by reference and not copied for each
    // quest.
    return std::ranges::find(list, id, [](const auto& goal) -> const std::string& { return goal->GoalID; });
}
MainGoalsManager::Goals RefsTo(const auto& list) {
    MainGoalsManager::Goals goals;
    for (const auto& goal : list) goals.push_back(*goal);
    return goals;
}
// Somebody has spoken of it, or it is worth gems: then it is celebrated. The others are done in passing.
bool IsGreat(const MainGoals& goal) {
    // Needs a goal with a row, which Pay has made sure of. RewardsOf has swapped things by now, so
    // gems given in place of belongings would count, too.
    return !goal.GoalDefinition->DialogId.empty() ||
           std::ranges::any_of(MainGoalsManager::RewardsOf(goal),
                               [](const RewardItem& reward) { return reward.PrefabName == "Gems"; });
}
} // namespace

bool MainGoalsManager::Line::IsDone(const std::string& id) const {
    return FindIn(done, id) != done.end();
}
bool MainGoalsManager::Line::Has(const std::string& id) const {
    return IsDone(id) || FindIn(running, id) != running.end();
}
MainGoalsManager::Line& MainGoalsManager::LineOf(const MainGoalDefinition& row) {
    return row.IsEventNpcGoal() ? npc : home;
}
// Null in any other area: there no action counts and no quest begins.
MainGoalsManager::Line* MainGoalsManager::LineHere() {
    return Game::InAHomeArea() ? &home : Game::InAnNpcEventArea() ? &npc : nullptr;
}
MainGoalsManager::Goals MainGoalsManager::GetActiveGoals() {
    const Line* line = Instance().LineHere();
    return line ? RefsTo(line->running) : Goals();
}
bool MainGoalsManager::IsHistory(const std::string& id) {
    return Instance().home.IsDone(id);
}
// True from the beginning of a quest on, and also when it is in the history. The home line is
// asked wherever the player is.
bool MainGoalsManager::IsAriseByGoalID(const std::string& id) {
    return Instance().home.Has(id);
}
bool MainGoalsManager::IsAllDone() {
    const Line& home = Instance().home;
    // The last one is still among them while others hear of it. Those that no sheet knows today are there, too.
    return std::ranges::all_of(home.running, [](const auto& goal) { return goal->m_received; }) &&
           std::ranges::all_of(Table<MainGoalDefinition>::All(), [&](const MainGoalDefinition* row) {
               // MayAdd refuses the lesson's quest, so whoever never had that lesson could
               // otherwise never be done.
               return row->IsEventNpcGoal() || row->GoalID == byLessonOnly || home.Has(row->GoalID);
           });
}

// ---- How they begin

bool MainGoalsManager::MayAdd(const MainGoalDefinition& row) {
    const Line& line = LineOf(row);
    // A row begins once only, and an empty FrontGoal passes. Front goals must be in the history of
    // the same line: one that is complete but not moved there yet holds the next one back.
    return row.GoalID != byLessonOnly && !line.Has(row.GoalID) &&
           std::ranges::all_of(row.FrontGoal, [&](const std::string& id) { return line.IsDone(id); }) &&
           row.IsFullCondition() && MayBegin(row);
}

void MainGoalsManager::Begin(const MainGoalDefinition& row) {
    Line& line = LineOf(row);
    const bool isHome = &line == &home;
    auto made = std::make_unique<MainGoals>(row);
    // The reference stays good after made is moved away, since the quest itself lies on the heap
    // and only its pointer changes hands.
    MainGoals& goal = *made;
    // The first order opens the first land. Who has that goes on without.
    const bool isPast = row.GoalID == "1_2_CompleteOrder" && !Board::Current()->Fog().Has(FogGroupID::A4);
    // Such a home quest goes to the history unpaid, so that those waiting for it can begin. An
    // event's quest begins in any case.
    if (isHome && (isPast || goal.Check_Error() || goal.IsOutOfReach())) {
        goal.m_dialogShownBefore = true;
        line.done.push_back(std::move(made));
        return;
    }
    // In the list before it is checked: Skip pays and refreshes, and that refresh must find the
    // quest here, to move it and not to begin it a second time.
    line.running.push_back(std::move(made));
    if (goal.Check_Complete()) {
        Skip(goal);
        // A home quest that was done already is paid and not announced. One of the event is paid
        // and still announced.
        if (isHome) return;
    }
    if (Board::Current()->LookForIslands()) Component_FogArea::LayAll();
    UIPanel_DialogAbout::AddNewTask(goal);
    OnAddGoal->Raise(goal);
}

void MainGoalsManager::RefreshActiveGoals() {
    MainGoalsManager& all = Instance();
    Line* line = all.LineHere();
    if (!line || !Board::Current()) return;
    // With that fog gone no action would ever meet an open fog quest, so these are paid as if
    // done.
    if (line == &all.home && Board::Current()->IsAllFogClear_ExcludingFoggedPremium())
        for (const Ref<MainGoals>& goal : RefsTo(line->running))
            if (goal->GoalType() == GameActionTypeID::ClearFog && !goal->Complete()) Skip(*goal);
    // First of all, since MayAdd looks for the front goals in the history.
    all.MoveToHistory(*line);
    // In the order of the table: a quest that Begin sends straight to the history lets a later row
    // begin in this round, an earlier one at the next refresh.
    for (const MainGoalDefinition* row : Table<MainGoalDefinition>::All())
        if (&all.LineOf(*row) == line && all.MayAdd(*row)) all.Begin(*row);
    AutoCommit::Soon();
}
// Doesn't ask MayAdd, so front goals and conditions are passed over, and the lesson's quest can
// begin this way. False when the id has no row, when there is no board, or when the quest has
// begun before.
bool MainGoalsManager::AddFreeTask(const std::string& id) {
    const MainGoalDefinition* row = MainGoalDefinition::GetDefinition(id);
    if (!row || !Board::Current() || Instance().LineOf(*row).Has(id)) return false;
    Instance().Begin(*row);
    RefreshActiveGoals();
    return true;
}

// ---- How they go on, and end

void MainGoalsManager::Count(const GameAction& action) {
    const Line* line = LineHere();
    if (!line || action.amount < 1) return;
    for (const Ref<MainGoals>& goal : RefsTo(line->running)) // those that begin meanwhile count from the next time on
        if (goal && goal->Counts(action)) Satisfy(*goal, action.amount);
}
// Listeners hear of the progress before the payment, so a last step raises OnProgress first and
// OnComplete after it.
void MainGoalsManager::Satisfy(MainGoals& goal, int times) {
    goal.SatisfyValue(times);
    OnProgress->Raise(goal);
    if (goal.Complete()) Pay(goal);
}
// Adds the whole count and lets SatisfyValue cut it: 2 of 5 becomes 5, not 7. One that is complete
// but unpaid is just paid.
void MainGoalsManager::Skip(MainGoals& goal) {
    Instance().Satisfy(goal, goal.TimesToComplete);
}

std::vector<RewardItem> MainGoalsManager::RewardsOf(const MainGoals& goal) {
    std::vector<RewardItem> rewards;
    if (const MainGoalDefinition* row = goal.GoalDefinition)
        for (const RewardItem& reward : {row->Reward1, row->Reward2, row->Reward3})
            if (reward) rewards.push_back(reward);
    // The card shows what will lie there in the end.
    for (RewardItem& reward : rewards) {
        // The real name has to be there before the next step looks up the thing by it.
        reward.PrefabName = ComplexDefinition::TryGetParsePrefabNameSafe(reward.PrefabName); // a box of this season
        if (const auto* kind = MatchObjectDefinition::GetDefinition(reward.PrefabName);
            Belongings::AreNotNeeded(kind)) {
            // Two belongings, each worth 3 of another thing, become 6 of that.
            const PrefabItem worth = Belongings::WorthOf(*kind);
            reward.PrefabName = worth.name;
            reward.Num *= worth.num;
        }
    }
    return rewards;
}
void MainGoalsManager::Pay(MainGoals& goal) {
    // Marks and tests in one step. The refresh below may lead back here, and the mark keeps the
    // same quest from being paid twice. A quest without a row is never paid.
    if (!goal.GoalDefinition || std::exchange(goal.m_received, true)) return;
    // Below 0 there is no celebration: the stories are off, the quest isn't great, or the reward
    // wasn't kept. Then it is granted at once.
    const int rewardID = RunSettings::Instance().stories && IsGreat(goal) ? Kept::SaveReward(RewardsOf(goal)) : -1;
    if (rewardID >= 0) {
        UIPanel_DialogAbout::AddCompleteTask(goal, rewardID);
    } else {
        const std::vector<RewardItem> rewards = RewardsOf(goal);
        QuestNews::TellDone(goal);
        // One at a time, because each reward has a place of its own to come from.
        for (std::size_t i = 0; i < rewards.size(); ++i)
            Rewards::Grant({rewards[i]}, EnumEconEarnType::UI_COLLECT, QuestNews::PlaceOf(goal, i));
    }
    // The quest is still in the running list here; only the refresh after this moves it.
    OnComplete->Raise(goal);
    RefreshActiveGoals();
}
void MainGoalsManager::MoveToHistory(Line& line) {
    for (std::size_t i = 0; i < line.running.size();) {
        // Complete alone isn't enough: a quest that wasn't paid has to stay where it can still be
        // paid.
        if (!line.running[i]->Complete() || !line.running[i]->m_received) {
            ++i;
            continue;
        }
        line.done.push_back(std::move(line.running[i]));
        // The next quest slides into this place, so the index stays: with A, B, C and B paid,
        // place 1 holds C now and is looked at again.
        line.running.erase(line.running.begin() + std::ptrdiff_t(i));
    }
}

// The steward's ledger may be found as well as made.
void MainGoalsManager::TrySatisfyOnceNPC_B3() {
    for (const Ref<MainGoals>& goal : RefsTo(home.running))
        if (goal->GoalID == "66_CreatePiece_NPC_B3" && !goal->Complete()) return Satisfy(*goal, 1);
}
// What is there already needn't be made, and nobody waits half a year for his apples.
void MainGoalsManager::CountWhatIsThere() {
    // Check_Complete asks the board for its fog, so there must be one.
    if (!Game::InAHomeArea() || !Board::Current()) return;
    // Three cases are paid alike: complete but unpaid, fulfilled by what stands there, and out of
    // reach. One that stays open may still have its count raised by Check_Complete.
    for (const Ref<MainGoals>& goal : RefsTo(home.running))
        if (goal && !goal->m_received && (goal->Complete() || goal->Check_Complete() || goal->IsOutOfReach()))
            Skip(*goal);
}
// A newer version may ask for more or less than when it began, and its words say so.
void MainGoalsManager::TakeNewCounts() {
    for (const Ref<MainGoals>& goal : GetActiveGoals()) {
        // A row without a fixed count is passed over, since its number was drawn when the quest
        // began.
        if (!goal || goal->m_received || !goal->GoalDefinition || goal->GoalDefinition->Count <= 0) continue;
        goal->TimesToComplete = goal->GoalDefinition->Count;
        // With 3 of 5 done and a row that asks for 3 now, the quest is complete without any
        // action, so it has to be paid here.
        if (goal->Complete()) Skip(*goal);
    }
}
// In an area that was entered. What can't be made any more is let go.
void MainGoalsManager::LookThrough() {
    // Before the errors are sorted out: what counts as done is paid, while what is let go below
    // brings nothing.
    CountWhatIsThere();
    if (Game::InAHomeArea()) {
        for (const Ref<MainGoals>& goal : RefsTo(home.running))
            if (goal->Check_Error()) {
                // Sought by id each time, because every removal shifts the places in the list. The
                // loop itself walks a copy.
                const auto place = FindIn(home.running, goal->GoalID);
                home.done.push_back(std::move(*place));
                home.running.erase(place);
            }
    }
    // The event's line has to be emptied first if it belongs to another event; a plain refresh
    // would go on with the old quests.
    if (Game::InAnNpcEventArea())
        RefreshNpcEventGoal();
    else
        RefreshActiveGoals();
    // After the refresh, so that the quests begun or paid by it are seen as they are now.
    TakeNewCounts();
    // The game ended before their story was told.
    for (const Ref<MainGoals>& goal : GetActiveGoals())
        if (goal->GoalDefinition && !goal->m_dialogShownBefore) UIPanel_DialogAbout::AddNewTask(*goal);
}

// ---- The neighbour's event

void MainGoalsManager::RefreshNpcEventGoal() {
    const LiveEvent* event = LiveEvent::Of(EventTypeID::Type_NpcEvnet);
    if (!event) return;
    MainGoalsManager& all = Instance();
    // NpcGoalId tells which event the npc line belongs to. The new key is stored and the old one
    // compared: the same event keeps its quests, another one empties both the running and the
    // done.
    if (const std::string key = event->Key(); std::exchange(all.NpcGoalId, key) != key) all.npc = {};
    RefreshActiveGoals();
}
std::pair<int, int> MainGoalsManager::NpcProgress() {
    std::pair<int, int> progress;
    const LiveEvent* event = LiveEvent::Of(EventTypeID::Type_NpcEvnet);
    if (!event) return progress;
    for (const MainGoalDefinition* row : Table<MainGoalDefinition>::All()) {
        // Rows belong to the event by its level: with 6 of them and 2 in the history the result is
        // 2 and 6. Without an event both stay 0.
        if (row->PieceUnlocked != event->level) continue;
        progress.first += Instance().npc.IsDone(row->GoalID);
        ++progress.second;
    }
    return progress;
}
std::string MainGoalsManager::GetNpcEventGoalProgressText() {
    const auto [done, all] = NpcProgress();
    return std::to_string(done) + "/" + std::to_string(all);
}
// Without an event this is 0 == 0 and so true; whoever needs one running has to ask for that as
// well.
bool MainGoalsManager::IsNpcEventGoalFinish() {
    const auto [done, all] = NpcProgress();
    return done == all;
}

// ---- What is saved

template <class Archive> void MainGoalsManager::Fields(Archive& archive) {
    // Version 1 holds the running home quests, 2 adds the home history, 3 the event's two lists, 4
    // the event's key. Reading stops where an older save ends, so a new part belongs behind these,
    // with a higher number.
    const int version = archive.Version(std::uint8_t(4));
    // When reading, count says how many quests follow. When writing it isn't used, and the list
    // itself gives the number.
    const auto list = [&](List& goals, int count) {
        if constexpr (Archive::Reads) {
            goals.clear();
            for (; count > 0; --count) {
                auto goal = std::make_unique<MainGoals>();
                archive(*goal);
                goals.push_back(std::move(goal));
            }
        } else
            for (const auto& goal : goals) archive(*goal);
    };
    const auto counted = [&](List& goals) {
        auto count = std::int32_t(goals.size());
        archive(count);
        list(goals, count);
    };
    if (version < 1) return;
    // This count has 16 bits, those written by counted have 32. The widths must stay, or the rest
    // of a save is read from the wrong place.
    auto count = std::uint16_t(home.running.size());
    archive(count);
    list(home.running, count);
    if (version > 1) counted(home.done);
    if (version > 2) {
        counted(npc.running);
        counted(npc.done);
    }
    if (version > 3) archive(NpcGoalId);
}

void MainGoalsManager::Install() {
    SavedModules::Add<MainGoalsManager>("mk_maintask");
    GameActionHandler::OnAction->Connect([](const GameAction& action) { Instance().Count(action); });
    Board::HasCome.Answer([](FogGroupID group) {
        // Says whether an area of fog may come. Away from home it always may. A neighbour's land
        // waits for its own sign, and an area whose row names a quest waits until that quest has
        // begun or is over.
        if (!Game::InAHomeArea()) return true;
        if (IslandNeighbour::IsLandFog(group) && !Component_FogArea::HasNpcLandCome()) return false;
        const MainFogDefinition* row = MainFogDefinition::GetDefinition(group);
        return !row || row->Quest.empty() || IsAriseByGoalID(row->Quest);
    });
    Moments::Enter("area entry", "goal progress", [] { Instance().LookThrough(); });
    const auto look = [] {
        Instance().CountWhatIsThere();
        // Also when nothing was paid: a new level or day may let a row begin that had to wait.
        RefreshActiveGoals();
    };
    Moments::Enter("level-up", "goals", look);
    TimerSystem::Instance().RefreshOnNextDay.Connect(look);
    Component_FogArea::OnDestroyFog->Connect([look](FogGroupID) { look(); });
    Menu_ItemsDiscovered::onItemDiscovered->Connect([](const MatchObjectDefinition&) { RefreshActiveGoals(); });
    DrawnObject::OnBecomeAlive->Connect([](const DrawnObject& thing) {
        if (thing.GetPrefabName() == "NPC_B3") Instance().TrySatisfyOnceNPC_B3();
    });

    DevTools::AddState("quests", [] {
        Json::Object quests;
        for (const Ref<MainGoals>& goal : GetActiveGoals())
            quests.emplace_back(goal->GoalID,
                                std::to_string(goal->TimesDoneSoFar) + "/" + std::to_string(goal->TimesToComplete));
        return Json(std::move(quests));
    });
    // It goes through Skip, so rewards, news and the quests that follow come as if it had been
    // played. Only quests that run in the present area are found.
    DevTools::AddCommand("quest", "does it, whatever it asks for: quest 2_ClearFog", [](const std::string& id) {
        for (const Ref<MainGoals>& goal : GetActiveGoals())
            if (goal->GoalID == id) return Skip(*goal);
        throw std::invalid_argument("there is no quest " + id + " now");
    });
}
