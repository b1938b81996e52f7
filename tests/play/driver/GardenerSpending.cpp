#include "board/DrawnObject.h"
#include "definitions/Currencies.h"
#include "engine/Screen.h"
#include "engine/widgets/Touches.h"
#include "events/passes/BattlePassActivity.h"
#include "foundation/Game.h"
#include "hud/MainScreen.h"
#include "play/driver/Gardener.h"

namespace {
constexpr int MostFilms = 4;                                 // in a visit
constexpr int KeptGems = 40;                                 // for a day on which he needs some
constexpr double Day = 20 * 3600.;                           // until he looks at the same thing again, or buys it
constexpr double ShopRest = 240;                             // until he looks at the market for what he lacks
constexpr int MostOfOne = 3;                                 // that he buys there in one go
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
               (panel != "UIPanel_Market" || Wants(button.on, KeptCoins)) && // not before he has coins to spare
               button.gems + KeptGems <= Currencies::GetCurrencyAmount(CurrencyID::Premium);
    case Sight::Costs::Money:
        return buys == Buys::Everything || (buys == Buys::Basket && panel == "UIPanel_BuyMonthCard") ||
               (buys == Buys::Pass && panel == "UIPanel_BattlePass");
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
        if (button.costs == Sight::Costs::Film) {
            ++films;
            return "watched a film in " + panel;
        }
        return (button.costs == Sight::Costs::Gems ? "paid gems in " : "bought in ") + panel;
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
        triedAt[thing->Guid()] = Now() + Day; // what stays has something to sell
        const Act done = "caught " + thing->GetPrefabName();
        play.Drag({at});
        return done;
    }
    return {};
}

// Whoever wants its ticket goes there first, until he has it: there is always something else to do.
Gardener::Act Gardener::LookAtPass() {
    const std::string pass = "btn_BattlePass";
    if ((buys != Buys::Pass && buys != Buys::Everything) || BattlePassActivity::Instance().track.hasPass) return {};
    double& looked = boughtAt.try_emplace(pass, -Day).first->second;
    if (Now() < looked + ShopRest || !WidgetRoot::Find(pass)) return {};
    looked = Now();
    play.Tap(pass);
    return "looked at the garden pass";
}

// Once a day, at everything that hangs there for some time.
Gardener::Act Gardener::LookAtNews() {
    if (Game::InAnZooArea()) return {}; // all of it hangs at home too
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

// All stalls once a day, in each area; and those at home whenever an order lacks a crop.
Gardener::Act Gardener::GoShopping() {
    double& round = boughtAt.try_emplace("market of " + Game::CurrentLevelID(), -Day).first->second;
    const bool isInNeed = Game::InAHomeArea() && !lacking.empty() && Now() > lastShopping + ShopRest;
    const bool isRound = !isHasty && Now() > round + Day;
    if ((!isRound && !isInNeed) || !WidgetRoot::Find("btn_Market")) return {};
    lastShopping = round = Now();
    play.Tap("btn_Market");
    return "went shopping";
}
// On each stall the finest that he would like and can well afford, until there is none; then he looks further down.
Gardener::Act Gardener::UseMarket() {
    const auto cards = Buttons("UIPanel_Market");
    const int purse = Currencies::GetCurrencyAmount(CurrencyID::Emblems);
    const Sight* finest = nullptr;
    bool isNew = false;
    for (const Sight& card : cards) {
        if (card.coins > 0) isNew |= tapped.insert("saw " + card.on).second;
        if (card.coins <= purse && card.coins > (finest ? finest->coins : 0) && basket[card.on] < MostOfOne &&
            Wants(card.on, card.coins))
            finest = &card;
    }
    // Light is for land, as long as there is any.
    const int light = PriceOfLand() > 0 ? 0 : Currencies::GetCurrencyAmount(CurrencyID::MagicWand);
    for (const Sight& card : cards)
        if (card.light > 0 && card.light <= light) finest = &card;
    if (finest) {
        ++basket[finest->on];
        play.Drag({finest->at});
        return "bought " + finest->on;
    }
    if (const auto list = WidgetRoot::Find("UIPanel_Market/_ScrollView"); list && isNew) {
        play.Drag({list->centre, list->centre + Vec2{0, list->Area().extents.y}});
        return "looked along a stall";
    }
    for (const Sight& tab : cards)
        if (tab.name.starts_with("tab_") && tapped.insert(tab.name).second) {
            play.Drag({tab.at});
            return "looked at a stall";
        }
    return {};
}
