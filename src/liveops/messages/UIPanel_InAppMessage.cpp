#include "liveops/messages/UIPanel_InAppMessage.h"
#include "foundation/Terms.h"

void UIPanel_InAppMessage::InitPanel() {
    const Pack& pack = data.pack;
    AddItems(AddOffer(data.offer), pack.Items());
    if (pack.IsSold()) return void(ShowPrice(pack.product));
    PushButton& button =
        data.isForFilm ? AddButton<PushButton>("btn_WatchAD", Look::Sky,
                                               "<sprite name=icon_AD>" + ScriptLocalization::Get("common.button.ad"))
        : pack.price   ? AddButton<PriceButton>("btn_currency", pack.price)
                       : AddButton<PushButton>("btn_free", Look::Leaf, ScriptLocalization::Get("common.button.free"));
    button.onClick = pack.take;
}
