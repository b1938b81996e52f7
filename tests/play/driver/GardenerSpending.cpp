#include "board/DrawnObject.h"
#include "definitions/Currencies.h"
#include "engine/Screen.h"
#include "engine/widgets/Controls.h"
#include "engine/widgets/Touches.h"
#include "hud/MainScreen.h"
#include "persistence/Player.h"
#include "play/driver/Gardener.h"

namespace {
constexpr int MostFilms = 4;                                 // in a visit
constexpr int KeptGems = 40;                                 // for a day on which he needs some
constexpr double Day = 20 * 3600.;                           // until he looks at the same thing again, or buys it
constexpr const char* Waiting[] = {"UIPanel_JumpTimePopup"}; // he has other things to do
} // namespace

bool Gardener::IsWorthIt(const Sight& button, const std::string& panel) const {
    const auto bought = boughtAt.find(panel + button.on + button.name);
    if (bought != boughtAt.end() && Now() < bought->second + Day) return false;
    switch (button.costs) {
    case Sight::Costs::Film:
        return films < MostFilms;
    case Sight::Costs::Gems:
        return std::ranges::find(Waiting, panel) == std::end(Waiting) &&
               (panel != "UIPanel_Market" || Wants(button.on)) &&
               button.gems + KeptGems <= Currencies::GetCurrencyAmount(CurrencyID::Premium);
    case Sight::Costs::Money:
        return buys == Buys::Everything || (buys == Buys::Basket && panel == "UIPanel_BuyMonthCard");
    case Sight::Costs::Nothing:
        return false;
    }
    return false;
}
// What a panel sells, each thing once a day.
Gardener::Act Gardener::Spend(const std::string& panel) {
    for (const Sight& button : Buttons(panel, true)) {
        if (!IsWorthIt(button, panel)) continue;
        boughtAt[panel + button.on + button.name] = Now();
        play.Drag({button.at});
        const bool isFilm = button.costs == Sight::Costs::Film;
        films += isFilm;
        return (isFilm                               ? "watched a film in "
                : button.costs == Sight::Costs::Gems ? "paid gems in "
                                                     : "bought in ") +
               panel;
    }
    return {};
}

// By the wind, by balloon or on the sea.
Gardener::Act Gardener::CatchWhatDrifts() {
    const Vec2 screen{float(Screen::Instance().width), float(Screen::Instance().height)};
    for (const Ref<DrawnObject>& thing : DrawnObject::GetAllDrawnObjects()) {
        if (!thing || thing->RequiresCellPlacement() || !thing->InTappableState() || WasTried(*thing)) continue;
        const PixelPoint at = View::ToPixels(thing->Position2D());
        if (!Bounds{screen * 0.5f, screen * 0.45f}.Contains(at) || Touches::Covers(at)) continue;
        triedAt[thing->Guid()] = Now();
        const Act done = "caught " + thing->GetPrefabName();
        play.Drag({at});
        return done;
    }
    return {};
}

// Once a day, at everything that hangs there for some time.
Gardener::Act Gardener::LookAtNews() {
    for (const MainScreen::Icon* icon : MainScreen::IconsOf(MainScreen::Place::Right)) {
        const auto looked = boughtAt.find(icon->name);
        if ((looked != boughtAt.end() && Now() < looked->second + Day) || !MainScreen::IsOpen(*icon) ||
            !WidgetRoot::Find(icon->name))
            continue;
        boughtAt[icon->name] = Now();
        play.Tap(icon->name);
        return "looked at " + icon->name;
    }
    return {};
}
