/*
 * Connects the parts of the live events to the game, each through its own install function, and
 * adds two small jobs of its own. One listens to objects that spawn and, in a home area, swaps an
 * event's neighbour for the home version of the same one. The other runs on each update and
 * reports every full minute of play on a neighbour's island. Both do nothing outside their own
 * kind of area.
 */
#include "events/Install.h"
#include "board/DrawnObject.h"
#include "bridge/QZAnalyticsHelper.h"
#include "definitions/MatchObjectDefinition.h"
#include "engine/Time.h"
#include "events/BuffEventActivity.h"
#include "events/BuffWind.h"
#include "events/Component_SpecialObstacle.h"
#include "events/EventHelp.h"
#include "events/EventIslands.h"
#include "events/EventLand.h"
#include "events/EventNpcHelper.h"
#include "events/EventPacks.h"
#include "events/EventSpawns.h"
#include "events/EventTalks.h"
#include "events/EventTrack.h"
#include "events/FlyingPoints.h"
#include "events/NpcFinallyGoalManager.h"
#include "events/OldEventReward.h"
#include "events/passes/BattlePassActivity.h"
#include "events/passes/ScoreFindTreasureActivity.h"
#include "events/passes/ScorePassManager.h"
#include "events/PiggyBankActivity.h"
#include "events/PiggyBankEventActivity.h"
#include "events/QZEventManager.h"
#include "events/SeasonGiftEventManager.h"
#include "events/SSMineManager.h"
#include "events/UI_MainPanel_Event_Level.h"
#include "foundation/Game.h"
#include "levels/Level.h"

namespace {
// A neighbour from an event who comes home is one of the family from then on.
void SettleAtHome(DrawnObject& neighbour) {
    // Only the prefix changes: "NPC_EN_X" loses its first six letters and becomes "NPC_X". The
    // neighbour stays as he came when home has no definition under that name.
    const std::string name = neighbour.GetPrefabName(), visitor = "NPC_EN";
    if (!Game::InAHomeArea() || !name.starts_with(visitor)) return;
    const std::string settled = "NPC" + name.substr(visitor.size());
    if (!MatchObjectDefinition::ContainsKey(settled)) return;
    // Read before the old object is destroyed, since the new one starts from the same place and
    // moves to a free cell from there.
    const WorldPoint at = neighbour.Position2D();
    neighbour.DestroyDrawnObject_Immediate();
    DrawnObject::CreateAtPointAndSwoopToFreeCell(settled, at);
}

// Seconds of play since the last report, counted for each level apart.
PerLevel<float> sinceReport;

// Each minute on a neighbour's island.
void ReportMinutes() {
    const Ref<Level> level = Level::Current();
    if (!Game::InAnNpcEventArea() || !level || level->State() != LevelStateID::Playing) return;
    // Time counts only while the level is being played, and in unscaled seconds. Taking off 60
    // instead of starting at zero keeps the rest: 60.03 leaves 0.03. One report goes out per
    // update, so a single step of 150 seconds leaves 90, and the next update reports again.
    if ((*sinceReport += Time::UnscaledDelta()) <= 60) return;
    *sinceReport -= 60;
    QZAnalyticsHelper::AdjustEventTrack("event_npc_daytime");
}
} // namespace

void InstallEvents() {
    FlyingPoints::Install();
    QZEventManager::Install();
    InstallEventIslands();
    EventTrack::Install();
    UI_MainPanel_Event_Level::Install();
    OldEventReward::Install();
    EventPacks::Install();
    InstallEventLand();
    EventNpcHelper::Install();
    InstallEventSpawns();
    Component_SpecialObstacle::Install();
    InstallEventTalks();
    NpcFinallyGoalManager::Install();
    EventHelp::Install();
    SeasonGiftEventManager::Install();
    BuffEventActivity::Install();
    InstallBuffWind();
    PiggyBankActivity::Install();
    PiggyBankEventActivity::Install();
    SSMineManager::Install();
    BattlePassActivity::Install();
    ScorePassManager::Install();
    ScoreFindTreasureActivity::Install();
    DrawnObject::OnObjectSpawn->Connect(SettleAtHome);
    Game::OnUpdate->Connect(ReportMinutes);
}
