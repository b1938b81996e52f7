/*
 * Enters what lies over the board: templates, icons, tools and the calls that run at certain
 * moments. InstallHud itself shows nothing of the main screen; "level ready" passes on to "main
 * screen", which runs ShowMainScreen, and "area entry" runs SetUpHome. Changes that need a new
 * layout end in MainScreen::Refresh, which only marks the screen as dirty.
 */
#include "hud/Install.h"
#include "board/Board.h"
#include "board/DrawnObject.h"
#include "bridge/TarvoSdkListener.h"
#include "definitions/MatchObjectDefinition.h"
#include "engine/Moments.h"
#include "foundation/DevTools.h"
#include "foundation/Game.h"
#include "foundation/Terms.h"
#include "hud/Counters.h"
#include "hud/ExperienceBar.h"
#include "hud/Opinions.h"
#include "hud/RemoveTool.h"
#include "hud/UIHelper.h"
#include "hud/UIPanel_LevelUP.h"
#include "hud/UIPanel_PellimarMainPanel.h"
#include "hud/UIPanel_Settings.h"
#include "hud/UIPanel_Travel.h"
#include "objects/Arrivals.h"
#include "objects/Worker.h"
#include "persistence/Player.h"
#include "ui/GuideGate.h"
#include "ui/Toast.h"
#include "ui/UIManager.h"

namespace {
void ShowMainScreen() {
    // Made once and then used again. The lines below need Current() to be there, so this comes
    // first.
    if (!UIPanel_PellimarMainPanel::Current())
        Templates::Make(UIPanel_PellimarMainPanel::Template, &UIManager::GetUIParent(UILayer::Background));
    UIPanel_PellimarMainPanel::Current()->ShowMainPanel_ForLevelOrHome();
    // Whoever hid it, or wrote something there, may have gone with the area that was left.
    UIPanel_PellimarMainPanel::Current()->SetAlpha(true);
    UIHelper::CloseShowText();
    UIHelper::HideTopMatchText();
}
// What everybody knows who has a garden, and workers that still stand about.
void SetUpHome() {
    // The main screen's moment comes in all areas, but these steps are for home alone.
    if (!Game::InAHomeArea()) return;
    for (const char* name : {"PR_C1", "PR_C2", "PR_C3", "NPC_A1"})
        if (const MatchObjectDefinition* known = MatchObjectDefinition::GetDefinition(name))
            known->DiscoveryState = DiscoveryItemStateID::Discovered;
    // Walks a copy, because a tap may change the list of workers while the loop runs. Empty
    // references and workers off the living land are left alone.
    for (const Ref<DrawnObject>& waiting : std::vector(DrawnObject::GetDefObject("Worker1")))
        if (waiting && waiting->OnLivingLand()) waiting->Tapped();
    MainScreen::Refresh();
}
// Equal things gather, so that they can be merged: as soon as there are enough of them to be looked for.
void AddSorting() {
    constexpr int openLevel = 5;
    // Hidden at level 4, there from level 5 on. IsOpen asks the call anew each time, so no one has
    // to add the icon later.
    MainScreen::AddIcon({.icon = "icon_Sort",
                         .name = "btn_Sort",
                         .title = "screen.main.sort",
                         .place = MainScreen::Place::LowerLeft,
                         .rank = 50,
                         .area = MainScreen::Everywhere,
                         .open = [] { return PlayerLevel() >= openLevel; },
                         .tap =
                             [] {
                                 Arrivals::Forget();
                                 // A tap while the flag is set starts no second sorting, though
                                 // the arrivals are forgotten all the same.
                                 if (!*DrawnObject::autoSorting) Board::Current()->DrawnObjectAutoSort();
                             }});
}
} // namespace

void InstallHud() {
    // Has to be entered before the moment "main screen" runs, since ShowMainScreen makes the panel
    // from this template.
    Templates::Add(UIPanel_PellimarMainPanel::Template,
                   [](Object& object) { object.Add<UIPanel_PellimarMainPanel>(); });
    AddCounters();
    RemoveTool::Install();
    AddSorting();
    UIPanel_LevelUP::Install();
    InstallSettings();
    Opinions::Install();
    UIPanel_Travel::Install();
    Moments::Enter("level ready", "in-level handler", [] { Moments::Run("main screen"); });
    Moments::Enter("main screen", "layout", ShowMainScreen);
    Moments::Enter("area entry", "area tasks", SetUpHome);
    Moments::Enter("level-up", "experience bar", ExperienceBar::CalculateExpIncreaseSpeedWhenLevelUp);
    Moments::Enter("level-up", "main screen", MainScreen::Refresh);
    Worker::OnChanged->Connect([] {
        // Also true when the number falls back to one; that costs no more than another refresh.
        if (Worker::WorkerCount() == 1) MainScreen::Refresh(); // the first one brings their counter along
    });
    TarvoSdkListener::OnShareSuccess->Connect(
        [](const std::string&) { Toast::ShowScreenTipFlyTip(Say("Script/Share_Success")); });
    // Runs the test of every dot when asked, and gives the names of those that are on.
    DevTools::AddState("dots", [] { return Json(PipManager::AllOn()); });
}
