#include "ui/NotEnough.h"
#include "definitions/Currencies.h"
#include "foundation/Terms.h"
#include "ui/Messages.h"

void NotEnough::Install() {
    Currencies::OnLack->Connect([](CurrencyID id, int, bool tip) {
        if (!tip || (id != CurrencyID::Emblems && id != CurrencyID::Premium)) return;
        const std::string icon = "<sprite name=" + std::string(UIHelper::GetPrefabNameByCurrencyID(id)) + ">";
        std::function<void()> shop = ShopOf(id);
        UIPanel_EasyPopup::Open({
            .title = ScriptLocalization::Get("window.notHave.title.crystals"),
            .content = ScriptLocalization::Get("window.notHave.message.crystals", icon),
            .funcAction = shop,
            .btnText = shop ? ScriptLocalization::Get("common.button.buyNow") : "",
        });
    });
}
