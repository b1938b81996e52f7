#include "levels/AreaEntry.h"
#include "board/Board.h"
#include "board/DrawnObject.h"
#include "bridge/QZAnalyticsHelper.h"
#include "definitions/LotteryDefinition.h"
#include "engine/Moments.h"
#include "foundation/DelayInvoke.h"
#include "foundation/Game.h"
#include "foundation/Terms.h"
#include "levels/Level.h"
#include "levels/LevelGoals.h"
#include "levels/VersionUpdate.h"
#include "persistence/Player.h"

namespace {
constexpr int ZooNeeds = 9; // the player's level, for all that is done there

const PerRun<bool> hasBeenHome, hasBeenInZoo;

// How the player stands when he comes home; the first time, also who he is and how far he has got.
void ReportEntry() {
    const int fogs = LevelGoals::GetUnLockFogCount();
    if (Game::InAnZooArea() && PlayerLevel() >= ZooNeeds && !std::exchange(*hasBeenInZoo, true))
        QZAnalyticsHelper::OnUnFogCountUpdate("zoo", fogs);
    if (!Game::InAHomeArea()) return;
    const Board::LandCellCountStats land = Board::Current()->GetLandCellCountStats();
    QZAnalyticsHelper::OnEnterCampSetUserPropertys(land.unlocked, land.shown);
    if (std::exchange(*hasBeenHome, true)) return;
    QZAnalyticsHelper::login_completed();
    QZAnalyticsHelper::save_user_attribute(ScriptLocalization::Language());
    QZAnalyticsHelper::TrackEvent_UserInfo();
    QZAnalyticsHelper::OnUnFogCountUpdate("home", fogs);
}

// When the first seconds are over, and the services have nothing better to do.
void AskServices() {
    LotteryDefinition::TryChangeLotterysByRemoteConfig();
    VersionUpdate::CheckNewVersion();
}
// The keeper of the zoo comes by himself, once.
Routine BringKeeper() {
    constexpr const char* keeper = "NPC_I_Zoo";
    co_await Seconds{1.5f};
    if (!DrawnObject::GetDefObject(keeper).empty()) co_return;
    const WorldPoint place = Board::MapGridToWorld({31.5f, 43.5f});
    DrawnObject::CreateInFreeCell(keeper, {.near = place, .allowLootOrb = false});
}

void DoTasks() {
    if (Game::InAHomeArea() && !*hasBeenHome)
        DelayInvoke::DelayDo(AskServices, 3);
    else if (Game::InAnZooArea() && PlayerLevel() >= ZooNeeds)
        Level::Current()->StartRoutine(BringKeeper());
}
} // namespace

void AreaEntry::Install() {
    Moments::Enter("area entry", "area tasks", DoTasks);
    Moments::Enter("area entry", "analytics", ReportEntry);
}
