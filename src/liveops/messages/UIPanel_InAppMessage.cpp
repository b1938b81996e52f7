/*
 * Lays out the offer of one message with a single way to get it: a store price, a film, a price in
 * the game's currency, or a free button, tried in that order.
 */
#include "liveops/messages/UIPanel_InAppMessage.h"
#include "foundation/Terms.h"

void UIPanel_InAppMessage::InitPanel() {
    const Pack& pack = data.pack;
    AddItems(AddOffer(data.offer), pack.Items());
    if (pack.IsSold()) {
        ShowPrice(pack.product);
        return;
    }
    // The button's place is read at the tap, not when the panel is built.
    const auto take = [this](Widget& button) {
        return [this, &button] { data.pack.takeFrom(UIPoint(button.GetObject().World().position.XY())); };
    };
    if (data.isForFilm) {
        PushButton& film =
            AddButton<PushButton>("btn_WatchAD", Look::Sky, "<sprite name=icon_AD>" + Say("common.button.ad"));
        film.onClick = take(film);
    } else if (pack.price) {
        PriceButton& buy = AddButton<PriceButton>("btn_currency", pack.price);
        buy.onClick = take(buy);
    } else {
        PushButton& free = AddButton<PushButton>("btn_free", Look::Leaf, Say("common.button.free"));
        free.onClick = take(free);
    }
}
