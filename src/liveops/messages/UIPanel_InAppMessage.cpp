#include "liveops/messages/UIPanel_InAppMessage.h"
#include "foundation/Terms.h"

void UIPanel_InAppMessage::InitPanel() {
    const Pack& pack = data.pack;
    AddItems(AddOffer(data.offer), pack.Items());
    if (pack.IsSold())
        ShowPrice(pack.product);
    else if (data.isForFilm)
        AddButton<PushButton>("btn_WatchAD", Look::Sky, "<sprite name=icon_AD>" + Say("common.button.ad")).onClick =
            pack.take;
    else if (pack.price)
        AddButton<PriceButton>("btn_currency", pack.price).onClick = pack.take;
    else
        AddButton<PushButton>("btn_free", Look::Leaf, Say("common.button.free")).onClick = pack.take;
}
