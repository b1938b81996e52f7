/*
 * Sets up the quest modules at start: it installs the managers, registers the panels by their
 * templates, ties the market to the level-ups and puts the task icon on the main screen.
 */
#include "quests/Install.h"
#include "engine/Moments.h"
#include "hud/MainScreen.h"
#include "persistence/Player.h"
#include "purchases/market/MarketManager.h"
#include "quests/ArchievementManager.h"
#include "quests/DailyGoalsManager.h"
#include "quests/MainGoalsManager.h"
#include "quests/UIPanel_DailyObjectives.h"
#include "quests/UIPanel_DialogAbout.h"
#include "quests/UIPanel_PellimarMainPanel_TaskItem.h"
#include "quests/UIPanel_TaskCompleteForBP.h"
#include "quests/UIPanel_TaskQuest.h"

void InstallQuests() {
    MainGoalsManager::Install();
    DailyGoalsManager::Install();
    ArchievementManager::Install();
    UIGridInTask::Install();
    UIPanel_DialogAbout::Install();
    Templates::Add<UIPanel_DailyObjectives>();
    Templates::Add<UIPanel_TaskQuest>();
    Templates::Add<UIPanel_TaskCompleteForBP>();
    // The quest that leads to the market finds it filled up. Who gets on without it has other goods with each level.
    Moments::Enter("level-up", "market", [] {
        // From level 6 on, and only while 21_OpenChest has neither begun nor ended. Once that
        // quest is there, a level-up leaves the market's goods alone.
        if (PlayerLevel() > 5 && !MainGoalsManager::IsAriseByGoalID("21_OpenChest"))
            MarketManager::Instance().Refresh();
    });
    // Lock, text and dot are handed over as functions, since values taken here would be out of
    // date as soon as a task moves on.
    MainScreen::AddIcon({.icon = "icon_Tasks",
                         .name = "btn_Task",
                         .title = "screen.main.tasks",
                         .place = MainScreen::Place::LowerLeft,
                         .rank = 30,
                         .open = [] { return !DailyGoalsManager::IsLocked(); },
                         .count = DailyGoalsManager::Progress,
                         .dot = DailyGoalsManager::CountToCollect,
                         .tap = "UIPanel_DailyObjectives"});
}
