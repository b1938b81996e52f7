#include "ui/NotEnough.h"
#include "definitions/Currencies.h"
#include "foundation/Terms.h"
#include "ui/Messages.h"
#include "ui/Toast.h"

void NotEnough::Install() {
    Currencies::OnLack->Connect([](CurrencyID id, int, bool tip) {
        if (!tip) return;
        const std::string icon = "<sprite name=" + std::string(UIHelper::GetPrefabNameByCurrencyID(id)) + ">";
        std::function<void()> shop = ShopOf(id);
        // Energy comes back by itself: no question, the shop is there if there is one.
        if (id == CurrencyID::Energy || id == CurrencyID::EventEnergy || id == CurrencyID::NpcEventEnergy)
            return shop ? shop() : Toast::ShowScreenFlyTip(ScriptLocalization::Get("screen.energy.lack", icon));
        if (id != CurrencyID::Emblems && id != CurrencyID::Premium) return;
        UIPanel_EasyPopup::Open({
            .title = ScriptLocalization::Get("window.notHave.title.crystals"),
            .content = ScriptLocalization::Get("window.notHave.message.crystals", icon),
            .funcAction = shop,
            .btnText = shop ? ScriptLocalization::Get("common.button.buyNow") : "",
        });
    });
}
