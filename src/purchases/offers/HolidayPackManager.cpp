/*
 * Offers a seasonal pack whose goods, dates, texts and limit come from one remote document. Each
 * method reads that document when it is called, so a changed document shows at the next call.
 * Limit decides whether there is an offer at all, and Now gathers what the panel shows.
 */
#include "purchases/offers/HolidayPackManager.h"
#include "definitions/Remote.h"
#include "foundation/Terms.h"
#include "persistence/Player.h"
#include "purchases/offers/RemotePacks.h"

namespace {
const Json& Document() {
    return RemoteConfig::Document("Holiday_Pack");
}
PremiumCurrencyPackDefinition Product() {
    return RemotePacks::Read(Document().GetString("Pack_id"), Document());
}
} // namespace
int HolidayPackManager::Limit() const {
    const auto pack = Product();
    // A pack without a product, with a foreign name or with no goods gives a limit of 0, whatever
    // the document says.
    const bool isServed = pack.PayID() > 0 && pack.SaveID.starts_with(row.pack) && !pack.BundleItems.empty();
    const bool isFarEnough = PlayerLevel() >= Document().GetInt("level");
    return isServed && isFarEnough ? Document().GetInt("limit") : 0;
}
TimeWindow HolidayPackManager::Window() const {
    return TimeWindow::Read(Document(), "startTime", "endTime");
}
std::string HolidayPackManager::Picture() const {
    // The row's own picture stands in where the document names none.
    return Document().GetString("show_icon", row.picture);
}
HolidayPackManager::Panel::Data HolidayPackManager::Now() const {
    return {.offer = {.title = Say(Document().GetString("title")),
                      .text = Say(Document().GetString("describe")),
                      .hero = Picture(),
                      .scenery = row.scenery,
                      .value = ValueStar::Times(Document().GetString("discount")),
                      .valueWords = ValueStar::Words(),
                      .time = Time()},
            .pack = Product(),
            .isLimited = Limit() == 1};
}
