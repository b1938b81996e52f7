/*
 * Moves the goals of the current area along by what happens in it, and carries their progress to
 * and from the record. ReportActions turns events into actions to be counted, while Recount sets
 * the goals that ask how much there is now. Begin restores the goals that exist when the area is
 * built and puts records without a goal into "unknown", where Join finds them if such a goal is
 * added later. GetSaveDataObjects starts from what still lies there, so those records outlive a
 * save.
 */
#include "levels/LevelGoals.h"
#include "board/Board.h"
#include "board/DrawnObject.h"
#include "definitions/Currencies.h"
#include "definitions/DiscoveryChain.h"
#include "definitions/FogDefinition.h"
#include "definitions/GoalManager.h"
#include "definitions/MatchObjectDefinition.h"
#include "engine/Moments.h"
#include "foundation/QZServices.h"
#include "levels/Level.h"
#include "objects/Component_Makings.h"
#include "objects/LootBundle.h"
#include "objects/ObstacleObject.h"
#include "persistence/LevelRecord.h"

namespace {
using enum GameActionTypeID;

// Skipped ones count, too.
void CountStars(const Goal& goal) {
    // Works out the whole number anew each time instead of adding one, since both OnCounted and
    // OnComplete lead here.
    if (goal.m_completed && Game::InAHomeArea())
        QZServices::GetGameStatsService().Update("hometotalstar",
                                                 GoalManager::GoalsCompleteInAllChains(Game::CurrentLevelID()));
}

// Of an event that isn't there now: they stay in the record.
PerLevel<std::vector<SaveData_Goal>> unknown;

std::vector<Goal*> CurrentGoals() {
    return GoalManager::Of(Game::CurrentLevelID());
}
void Tell(GameActionTypeID type, const MatchObjectDefinition* kind = nullptr, int amount = 1) {
    GameActionHandler::RegisterAction({.type = type, .kind = kind, .amount = amount});
}

int CountThings(const Goal& goal) {
    // A category, if the goal names one, goes before the single prefab.
    const auto& things = goal.TargetCategory.empty() ? DrawnObject::GetDefObject(goal.PrefabName)
                                                     : DrawnObject::GetCategoryObjects(goal.TargetCategory);
    // The lists may still hold things that are dead; those no longer count.
    return int(std::ranges::count_if(things, [](const Ref<DrawnObject>& thing) { return thing && !thing->Dead(); }));
}
// Goals that ask how much there is now, and not what was done.
void Recount() {
    const Ref<Board> board = Board::Current();
    // Home has no such recount, and elsewhere it waits until the level is being played, which is
    // what ProgressAllowed answers.
    if (!board || Game::InAHomeArea() || !GoalManager::ProgressAllowed()) return;
    for (Goal* goal : CurrentGoals()) {
        // A goal once reached stays so, even if the things it asked for are gone later.
        if (goal->m_completed) continue;
        if (goal->GoalType == Have) goal->SetSatisfactionCount(CountThings(*goal));
        if (goal->GoalType == HaveHealedLand) goal->SetSatisfactionCount(int(board->LivingCells().size()));
        if (goal->GoalType == Score) goal->SetSatisfactionCount(Level::Current()->Points());
        const bool isHealing = goal->GoalType == HealLandCell || goal->GoalType == HealAllLand;
        // When no land is left to heal, no further action could complete a healing goal, so it is
        // skipped.
        if (isHealing && board->IsAllLandHealed_ExcludingFoggedPremium()) goal->Skip();
    }
}

void ReportActions() {
    DrawnObject::OnCreated->Connect([](DrawnObject& thing) {
        Tell(Create, thing.Definition());
        Recount();
    });
    // What lay on land that wakes up is there now, which islands may ask for. Nobody has made it, though.
    DrawnObject::OnBecomeAlive->Connect(
        [](DrawnObject& thing) { GoalManager::Count({.type = Create, .kind = thing.Definition()}); });
    DrawnObject::OnMerged->Connect([](const DrawnObject::Merge& merge) {
        // One merge can be several actions: five things merged in the zoo give Match5Plus, Match
        // and ZooMatch, four things at home only Match.
        if (merge.inputs >= 5) Tell(Match5Plus, merge.kind);
        Tell(Match, merge.kind);
        if (Game::InAnZooArea()) Tell(ZooMatch, merge.kind);
    });
    DrawnObject::OnObjectDestroy->Connect([](DrawnObject& thing) {
        if (thing.DeathReason() == DeathReasonID::LifeTimedOut) Tell(DieFromTimeout, thing.Definition());
        if (Game::InAHomeArea() && thing.Part<ObstacleObject>() && thing.GetMetaCell())
            Tell(KillTree, thing.Definition());
    });
    ObstacleObject::OnStepDone->Connect([](ObstacleObject& obstacle) { Tell(HitTree, obstacle.Thing().Definition()); });
    Board::OnPulledFromDeadLand->Connect([](DrawnObject& thing) {
        Tell(HealDeadLandWithMatch);
        Tell(MatchOnDeadLand, thing.Definition());
    });
    Board::OnLandRevived->Connect([](Cell&, int) {
        Tell(HealLandCell);
        // Each cell counts by itself, and the last one also reports that all the land is healed.
        if (!Board::Current()->HasDeadCells()) Tell(HealAllLand);
        Recount();
    });
    LootBundle::OnEmptied->Connect([](DrawnObject& thing) {
        if (thing.OriginalDefinition()->IsChest()) Tell(OpenChest, thing.OriginalDefinition());
    });
    Component_Makings::OnCollected->Connect([](DrawnObject& first, int count) {
        // One action carries the whole amount: three collected things are one action with 3, not
        // three actions.
        if (!Game::InAnZooArea()) Tell(CollectIngredient, first.OriginalDefinition(), count); // no nuts
    });
    Currencies::OnEarned->Connect([](CurrencyID id, int amount, EnumEconEarnType) {
        if (id == CurrencyID::Emblems) Tell(CoinCollect, nullptr, amount);
    });
    Currencies::OnSpent->Connect([](CurrencyID id, int amount, EnumEconSpendType, const MatchObjectDefinition*) {
        // Both currencies are reported when spent, but only Emblems when earned.
        if (id == CurrencyID::Emblems) Tell(CoinSpend, nullptr, amount);
        if (id == CurrencyID::Premium) Tell(CurrencySpend, nullptr, amount);
    });
}

// What is to be made may stand there already, or something that grew out of it.
bool IsMade(const Goal& goal) {
    const MatchObjectDefinition* kind = MatchObjectDefinition::GetDefinition(goal.PrefabName);
    // Only a goal to create a single thing can be met by what stands there; with more to make, the
    // goal has to be counted.
    if (goal.GoalType != Create || goal.TimesToComplete > 1 || !kind) return false;
    if (DrawnObject::IsExists(kind->PrefabName)) return true;
    // If the goal asks for step 2 of a chain and a thing of step 4 exists, it counts as made.
    // Below position 1 the chain isn't searched.
    return kind->ChainPosition >= 1 &&
           std::ranges::any_of(DiscoveryChain::GetChainListByKeyChain(kind->ChainLocID()), [&](const auto* step) {
               return step->ChainPosition > kind->ChainPosition && DrawnObject::IsExists(step->PrefabName);
           });
}
void Restore(Goal& goal, const std::vector<SaveData_Goal>& saved) {
    const auto record = std::ranges::find(saved, goal.LocalID, &SaveData_Goal::localID);
    // Such a goal keeps the state it has already, instead of being reset by an empty record.
    if (record == saved.end() && Game::InAHomeArea() && goal.ChainQuestNumber > 0) return; // home saves no goals
    // Without a record the goal starts from one that holds only its id.
    goal.InitFromSaveData(record == saved.end() ? SaveData_Goal{goal.LocalID} : *record);
    // Asked after the record is read, because that sets whether the goal is completed.
    if (!goal.m_completed && (Game::InAnEventArea() || Game::InAnNpcEventArea()) && IsMade(goal)) goal.Skip();
}
void Join(Goal& goal) {
    // Goals of other areas are left alone here; Begin restores them when their area is built.
    if (!Level::Current() || goal.LevelID != Game::CurrentLevelID()) return;
    Restore(goal, *unknown);
    // Restore has read the record by now. If it stayed, the next save would hold it twice, once
    // from here and once from the goal.
    std::erase_if(*unknown, [&](const SaveData_Goal& record) { return record.localID == goal.LocalID; });
    // Lets the listeners of OnCounted, CountStars among them, take in the restored goal.
    GoalManager::OnCounted->Raise(goal);
}
// A fog that is gone is reached, however that came.
void CompleteGoalsOfOpenLand() {
    for (Goal* goal : CurrentGoals())
        if (!goal->m_completed && goal->FogGroup != FogGroupID::NONE && !Board::Current()->Fog().Has(goal->FogGroup))
            goal->Skip();
}
} // namespace

void LevelGoals::Install() {
    ReportActions();
    // The answer is no without a level, and in every state but Playing.
    GoalManager::ProgressAllowed.Answer([] {
        const Ref<Level> level = Level::Current();
        return level && level->AllowGoalProgress();
    });
    GoalManager::OnAdded->Connect(Join);
    GoalManager::OnCounted->Connect(CountStars);
    GoalManager::OnComplete->Connect(CountStars);
    GoalManager::OnCheckMainFogUnLock->Connect(CompleteGoalsOfOpenLand);
    // What changed before play began was not recounted, so it is made up for here, along with fogs
    // that are already gone.
    Moments::Enter("area entry", "goal progress", [] {
        Recount();
        GoalManager::CheckMainFogUnLock();
    });
}

void LevelGoals::Begin(const std::vector<SaveData_Goal>& saved) {
    const auto goals = CurrentGoals();
    // Must be sorted out before the goals are restored from the same list, or at least within the
    // same visit: "unknown" lives only as long as the level.
    for (const SaveData_Goal& record : saved)
        if (!Contains(goals, record.localID, &Goal::LocalID)) unknown->push_back(record);
    for (Goal* goal : goals) Restore(*goal, saved);
}
std::vector<SaveData_Goal> LevelGoals::GetSaveDataObjects() {
    std::vector<SaveData_Goal> records = *unknown;
    // At home only the records without a goal are written.
    if (!Game::InAHomeArea())
        for (const Goal* goal : CurrentGoals()) records.push_back(goal->GetSaveDataObject());
    return records;
}
int LevelGoals::GetUnLockFogCount() {
    return int(std::ranges::count_if(CurrentGoals(), [](const Goal* goal) {
        // This counts goals and not fogs: with two fog goals completed and the fog of a third
        // gone, the result is 3.
        return goal->FogGroup != FogGroupID::NONE && (goal->m_completed || !FogDefinition::IsFogged(goal->FogGroup));
    }));
}
