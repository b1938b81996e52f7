/*
 * Offers a three-day pack straight from the served document, which is read anew on each call.
 * Limit decides whether there is one at all, and Deliver writes down what was bought.
 */
#include "purchases/offers/RemoteValue3DayPackData.h"
#include "definitions/ReadGoods.h"
#include "definitions/Remote.h"
#include "purchases/offers/NewPlayerGiftManager.h"
#include "purchases/offers/RemotePacks.h"

namespace {
const Json& Document() {
    return RemoteConfig::Document("Value3DayPack2");
}
} // namespace
int RemoteValue3DayPackData::Limit() const {
    // Only the first day's goods are required here; the other two days may be empty.
    return Document().GetInt("payID") > 0 && !OnOffer()[0].empty() && NewPlayerGiftManager::IsOver() ? 1 : 0;
}
TimeWindow RemoteValue3DayPackData::Window() const {
    return TimeWindow::Read(Document(), "startDate", "endDate");
}
RemoteValue3DayPackData::Goods RemoteValue3DayPackData::OnOffer() const {
    return {ReadGoods(Document()["items1"]), ReadGoods(Document()["items2"]), ReadGoods(Document()["items3"])};
}
OfferLook RemoteValue3DayPackData::Look() const {
    return {.title = Say("shop.product.evenings"),
            .text = Say("Obj/DuzarUdir/tips2"),
            .hero = row.picture,
            .scenery = row.scenery,
            .time = Time()};
}
PremiumCurrencyPackDefinition RemoteValue3DayPackData::Product() const {
    return RemotePacks::Read(row.pack, Document());
}
bool RemoteValue3DayPackData::Deliver(PaidPack& pack) {
    if (!DayGift::Deliver(pack)) return false;
    // Written only after the base class has delivered, so a failed delivery leaves the earlier
    // record as it was.
    start = Window().start;
    payID = pack.PayID();
    price = Text::Of(pack.Cost);
    return true;
}
