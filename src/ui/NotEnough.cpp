/*
 * Answers the two currency signals: a locked purchase gets a red tip, and a lack opens a shop or a
 * message. Shops are looked up by currency when the lack occurs, so they may be entered after
 * Install.
 */
#include "ui/NotEnough.h"
#include "definitions/Currencies.h"
#include "foundation/Terms.h"
#include "ui/Messages.h"
#include "ui/Toast.h"

void NotEnough::AddShop(CurrencyID id, std::function<void()> open) {
    // emplace keeps the first shop and reports false for a second one.
    if (!shops->emplace(id, std::move(open)).second) throw std::logic_error("two shops sell the same currency");
}
std::function<void()> NotEnough::ShopOf(CurrencyID id) {
    return HasShop(id) ? shops->at(id) : std::function<void()>();
}
bool NotEnough::HasShop(CurrencyID id) {
    return shops->contains(id);
}

void NotEnough::Install() {
    Currencies::OnLocked->Connect(
        [] { Toast::ShowScreenTipFlyTip(Say("Script/Dialog_EnableNoPurchaseMode_Body"), InfoTextColorID::Red); });
    Currencies::OnLack->Connect([](CurrencyID id) {
        const std::string icon = "<sprite name=" + std::string(UIHelper::GetPrefabNameByCurrencyID(id)) + ">";
        std::function<void()> shop = ShopOf(id);
        // Energy comes back by itself: no question, the shop is there if there is one.
        if (id == CurrencyID::Energy || id == CurrencyID::EventEnergy || id == CurrencyID::NpcEventEnergy)
            return shop ? shop() : Toast::ShowScreenFlyTip(Say("screen.energy.lack", icon));
        if (id != CurrencyID::Emblems && id != CurrencyID::Premium && id != CurrencyID::MagicWand) return;
        // Without a shop the action and the button's text stay empty, which leaves a plain message
        // with the default button.
        UIPanel_EasyPopup::Open({
            .title = Say("window.notHave.title.crystals"),
            .content = Say(shop ? "window.notHave.message.crystals" : "window.notHave.message.alone", icon),
            .funcAction = shop,
            .btnText = shop ? Say("common.button.buyNow") : "",
        });
    });
}
