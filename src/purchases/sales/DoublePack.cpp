/*
 * Announces the time of doubled purchases and counts down to its end. Install asks for the panel
 * on entering the main screen; InitPanel lays out the words and three number cards, and Update
 * refreshes those about once a second. Showing it stores the time, which IsToBeTold reads to hold
 * the panel back for the rest of that day. When the double time ends, the open panel closes
 * itself.
 */
#include "purchases/sales/DoublePack.h"
#include "engine/Moments.h"
#include "engine/Time.h"
#include "foundation/Game.h"
#include "foundation/Terms.h"
#include "foundation/TimerSystem.h"
#include "persistence/Player.h"
#include "persistence/Prefs.h"
#include "purchases/Billing.h"
#include "ui/Popups.h"
#include "ui/UIManager.h"

namespace {
constexpr const char* ShownAt = "DoublePackUIShowTime";
constexpr int KnowsTheShop = 5; // the player's level

bool IsToBeTold() {
    const DateTime now = TimerService::UtcNow();
    if (!Game::InAHomeArea() || !Game::CanMakePurchase() || PlayerLevel() < KnowsTheShop) return false;
    // A missing or unreadable time counts as not shown yet. Dates are compared, not hours: shown
    // at 23:50, it may come again at 00:10.
    const auto last = DateTime::Parse(SaveUtils::GetString(ShownAt));
    return Billing::blackFridayDouble(now) && (!last || last->Date() != now.Date());
}
std::string TwoDigits(std::int64_t number) {
    return (number < 10 ? "0" : "") + std::to_string(number);
}
} // namespace

void UIPanel_DoublePackTip::Install() {
    Templates::Add<UIPanel_DoublePackTip>();
    // The condition is tested twice, because the popup may have to wait for its turn and the
    // answer can change meanwhile.
    Moments::Enter("main screen", "double pack", [] {
        if (IsToBeTold())
            Popups::Ask("sales", [] { return IsToBeTold() && UIManager::OpenUIPanel<UIPanel_DoublePackTip>(); });
    });
}

void UIPanel_DoublePackTip::InitPanel() {
    Rect room = AddOffer({.title = Say("UI/BlackFriday/CircularPack_4"),
                          .hero = "PremiumPack_VeryLarge",
                          .scenery = Scenery::Dusk,
                          .look = Look::Grape,
                          .value = "x2"});
    room = LeaveFoot(room);
    // The news, as large as it is; below it a clock that everybody can read.
    Rect clock = room.CutBottom(230, Skin::Cards);
    const std::vector<Rect> words = room.Rows(2);
    Container().Add<Label>("BLACK_Label", words[0], Say("UI/BlackFriday/CircularPack_5"),
                           Skin::Light(104, Look::Grape));
    Container().Add<Label>("FRIDAY_Label", words[1], Say("UI/BlackFriday/CircularPack_6"), Skin::Light(104, Look::Sky));
    Container().Add<Label>("countdown_Label", clock.CutTop(50, Skin::Pair), Say("UI/BlackFriday/CircularPack_8"),
                           Skin::Dark(Skin::Value, TextStyle::Align::Centre, Skin::Quiet));
    const std::vector<Rect> places = clock.Middle(std::min(clock.Width(), 620.f), clock.Height()).Columns(3, 24);
    // Builds one card with its unit in the bottom strip and an empty number above it. The number's
    // label is returned, so that the clock can write into it later.
    const auto add = [&](std::size_t place, const char* name, const char* unitName, const char* unit) {
        Box& card = Container().Add<Box>("card", places[place], Skin::Style(Look::Card));
        Rect inside = card.Area().Moved(0, 3).Inside(12);
        card.Add<Label>(unitName, inside.CutBottom(44), Say(unit),
                        Skin::Dark(Skin::Body, TextStyle::Align::Centre, Skin::Quiet));
        return Ref(card.Add<Label>(name, inside, "", Skin::Dark(76)));
    };
    countDown_Hour = add(0, "countDown_Hour", "label_Hour", "common.abbreviation.hour");
    countDown_Minute = add(1, "countDown_Minute", "label_Minute", "common.abbreviation.minute");
    countDown_Second = add(2, "countDown_Second", "label_Second", "common.abbreviation.second");
    AddButton<PushButton>("btn_Shop", Look::Leaf, Say("screen.shop.title")).onClick = [this] {
        CloseBtnClickedEvent();
        UIManager::OpenUIPanel("UIPanel_NewShop");
    };
    // Fills the numbers at once; the three labels have to exist by now.
    OnUpdatePer1s();
}
// Stamped when it shows and not when it is asked for, so a popup that didn't come doesn't use up
// the day.
void UIPanel_DoublePackTip::OnShowBegin() {
    SaveUtils::SetString(ShownAt, TimerService::UtcNow().ToString());
}
void UIPanel_DoublePackTip::Update() {
    OfferPanel::Update();
    time += Time::UnscaledDelta();
    if (time <= 1) return;
    time = 0;
    OnUpdatePer1s();
}
void UIPanel_DoublePackTip::OnUpdatePer1s() {
    const DateTime now = TimerService::UtcNow();
    const auto end = Billing::DoubleUntil(now);
    // While InitPanel runs the panel may not be shown yet; then it isn't closed, and a missing end
    // gives zeros.
    if (!end && IsShow()) return CloseBtnClickedEvent();
    const auto left = std::int64_t(end ? std::max(0., *end - now) : 0);
    // Hours aren't cut at a day: 90061 seconds give 25, 01 and 01.
    countDown_Hour->SetText(TwoDigits(left / 3600));
    countDown_Minute->SetText(TwoDigits(left / 60 % 60));
    countDown_Second->SetText(TwoDigits(left % 60));
}
