/*
 * Offers the gifts in a row that Activity_CycleGift holds, one after another. Panel, icon and
 * purchases keep no state of their own: they read the activity's current index, and taking a gift
 * claims the reward at that index. After each step Refresh brings the main screen and the panel up
 * to date.
 */
#include "liveops/messages/UIPanel_GiftsInARow.h"
#include "foundation/Game.h"
#include "foundation/Terms.h"
#include "hud/MainScreen.h"
#include "liveops/activities/Activity_CycleGift.h"
#include "purchases/LiveIcon.h"
#include "purchases/PackSeller.h"
#include "ui/UIManager.h"

namespace {
constexpr const char *Picture = "Offer_Gifts", *Prefix = "GiftInARow_";

Activity_CycleGift& Gifts() {
    return Activity_CycleGift::Instance();
}
// Serves both as the next gift and as the number taken: at 2, gifts 0 and 1 are gone and gift 2 is
// next.
int Next() {
    return Gifts().Gifts().currentIndex;
}
// Where purchases aren't possible, the row closes only while a "pay" gift is next; others can
// still be taken. CanBuy comes first, so the list is read only for a gift that it accepts.
bool IsOpen() {
    return Gifts().CanBuy(Next()) &&
           (Game::CanMakePurchase() || Gifts().Gifts().GiftPacks[std::size_t(Next())].type != "pay");
}
void Refresh() {
    MainScreen::Refresh();
    OfferPanel::ShowWhatIsLeft<UIPanel_GiftsInARow>(IsOpen());
}
// Made anew for each use, so that taken is the index of that moment.
Garland All() {
    return {.gifts = Gifts().Gifts().GiftPacks,
            .taken = Next(),
            .saveID = Prefix,
            .end = Gifts().EndDate(),
            .canTake = [](int gift) { return Gifts().CanBuy(gift); },
            .goOn = [] { Gifts().ClaimReward(Next()); },
            .refresh = Refresh};
}
UIPanel_GiftsInARow::Data Now() {
    return {.offer = {.title = Say(Gifts().Title()),
                      .text = Say("Obj/Name/Cyclegift/Tips"),
                      .hero = Picture,
                      .scenery = Scenery::Blossom,
                      .time = {.end = Gifts().EndDate()}},
            .packs = All().NextPacks(),
            .taken = Next()};
}
bool Paid(PaidPack& pack) {
    // When giving fails, the row doesn't go on.
    if (!pack.Give()) return false;
    All().Paid(pack);
    Refresh();
    return true;
}
} // namespace

void UIPanel_GiftsInARow::Install() {
    UIManager::Add<UIPanel_GiftsInARow>(Now);
    PackSeller::Add("gifts in a row", {.owns = PackSeller::Begins(Prefix), .paid = Paid, .isLaidDown = true});
    MainScreen::AddIcon({.name = "GiftsInARow",
                         .called = [] { return Say(Gifts().Title()); },
                         .rank = MainScreen::Sales + 65,
                         .open = IsOpen,
                         .ends = [] { return std::optional(Gifts().EndDate()); },
                         .dot = [] { return IsOpen() && Gifts().Gifts().GiftPacks[std::size_t(Next())].IsFree(); },
                         .tap = "UIPanel_GiftsInARow",
                         .make = LiveIcon::Maker(Picture, Scenery::Blossom)});
}
