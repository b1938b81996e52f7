#include "hud/Install.h"
#include "definitions/Currencies.h"
#include "definitions/DiscoveryChain.h"
#include "engine/Moments.h"
#include "engine/Screen.h"
#include "foundation/DevTools.h"
#include "foundation/Game.h"
#include "hud/Component_CurrencyBar.h"
#include "hud/ExperienceBar.h"
#include "hud/UIPanel_PellimarMainPanel.h"
#include "ui/NotEnough.h"
#include "ui/UIManager.h"

namespace {
struct CounterRow {
    const char* name;
    CurrencyID currency;
    int rank, area;
    float width;
    const char* chain = nullptr; // comes when the player has found something of it
};
constexpr CounterRow counters[] = {
    {"btn_Diamond_Add", CurrencyID::Premium, 20, MainScreen::Everywhere, 186},
    {"btn_Coin_Add", CurrencyID::Emblems, 30, MainScreen::Everywhere, 222},
    {"btn_Power", CurrencyID::MagicWand, 40, MainScreen::Home, 170, "window.codex.branch.Mana"},
    {"btn_Energy_Add", CurrencyID::Energy, 50, MainScreen::Home, 240, "window.codex.branch.Soft"},
    {"btn_EventEnergy_Add", CurrencyID::EventEnergy, 50, MainScreen::Event, 240},
    {"btn_npcEvent_Add", CurrencyID::NpcEventEnergy, 50, MainScreen::Neighbours, 240},
};

void AddCounters() {
    for (const CounterRow& row : counters)
        MainScreen::AddIcon({
            .name = row.name,
            .place = MainScreen::Place::UpperRight,
            .rank = row.rank,
            .area = row.area,
            .open = [&row] { return !row.chain || DiscoveryChain::IsDiscoveredBreed(row.chain); },
            .make = [&row](Widget& parent, const std::string& name) -> Widget& {
                const bool isSold = bool(NotEnough::ShopOf(row.currency));
                auto& bar = parent.Add<Component_CurrencyBar>(name, {row.width, Counter::Height}, row.currency, isSold);
                bar.onClick = [&row] {
                    if (const auto open = NotEnough::ShopOf(row.currency)) open();
                };
                return bar;
            },
        });
}

void ShowMainScreen() {
    if (!UIPanel_PellimarMainPanel::Current())
        Templates::Make(UIPanel_PellimarMainPanel::Template, &UIManager::GetUIParent(UILayer::Background));
    UIPanel_PellimarMainPanel::Current()->ShowMainPanel_ForLevelOrHome();
}
} // namespace

void InstallHud() {
    Templates::Add(UIPanel_PellimarMainPanel::Template,
                   [](Object& object) { object.Add<UIPanel_PellimarMainPanel>(); });
    MainScreen::AddIcon({.name = "Bar_Level",
                         .place = MainScreen::Place::UpperLeft,
                         .area = MainScreen::Everywhere,
                         .make = [](Widget& parent, const std::string& name) -> Widget& {
                             const float width = Screen::UIWidth() < 1600 ? 220 : 340;
                             return parent.Add<ExperienceBar>(name, {width, ExperienceBar::Height});
                         }});
    AddCounters();
    Moments::Enter("level ready", "in-level handler", ShowMainScreen);
    Moments::Enter("level-up", "experience bar", ExperienceBar::CalculateExpIncreaseSpeedWhenLevelUp);
    DevTools::AddState("dots", [] { return Json(PipManager::AllOn()); });
}
