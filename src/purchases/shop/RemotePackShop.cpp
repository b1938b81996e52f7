/*
 * Turns the server's "pack_shop" document into packs for one shelf of the shop. Install enters Now
 * as the shelf's source, and Now reads the document from the start at every call, so it keeps
 * nothing in between. An entry becomes a product first, must then pass the checks on sale, time
 * and level, and only then becomes a Pack.
 */
#include "purchases/shop/RemotePackShop.h"
#include "definitions/Conditions.h"
#include "definitions/Currencies.h"
#include "definitions/Remote.h"
#include "engine/Studio.h"
#include "engine/Text.h"
#include "foundation/Convert.h"
#include "foundation/PartOf.h"
#include "foundation/Terms.h"
#include "foundation/TimeWindow.h"
#include "purchases/offers/RemotePacks.h"
#include "purchases/shop/UIPanel_NewShop.h"

namespace {
// "icon_Energy3,energy,500" or "SK2_PR,object,5": the first is what it looks like, and which thing it is.
std::vector<BundleItem> ReadItems(const Json& items, std::map<std::string, std::string>& pictures) {
    std::vector<BundleItem> goods;
    for (const Json& item : items.Items()) {
        const std::string text = item.ToText();
        const auto parts = Text::Split(text, ',');
        if (parts.size() != 3) continue;
        // The middle part decides: with "icon_Energy3,energy,500" it names a currency, so the
        // goods are 500 of energy; with "SK2_PR,object,5" it names none, so they are 5 of SK2_PR.
        const bool isMoney = UIHelper::GetCurrencyIDByString(std::string(parts[1])) != CurrencyID::NONE;
        const int count = ConvertExtensions::Int(parts[2]);
        if (count < 1) continue;
        goods.emplace_back(std::string(parts[isMoney ? 1 : 0]), count);
        // Only a picture that the studio finds is noted, and the first one stays if a currency is
        // listed twice.
        if (isMoney && Studio::Current()->Pictures().Find(std::string(parts[0]))) pictures.emplace(parts[1], parts[0]);
    }
    return goods;
}
std::vector<Pack> Now() {
    std::vector<Pack> packs;
    const DateTime now = TimerService::UtcNow();
    const Json& document = RemoteConfig::Document("pack_shop");
    for (const auto& [id, written] : document.Members()) {
        const Json entry = PartOf(document, id);
        const std::string payID = entry.GetString("payID");
        std::map<std::string, std::string> pictures;
        PremiumCurrencyPackDefinition product{.SaveID = "remoteconfig_packshop_" + payID,
                                              .OrvelID = payID,
                                              .Cost = entry.GetFloat("price"),
                                              .BundleItems = ReadItems(PartOf(entry, "items"), pictures)};
        // This comes before the look at the time, so a faulty entry is logged even on days when it
        // wouldn't be shown.
        if (!RemotePacks::CanBeSold(product)) {
            Log::Error("Deserialize_PackShop_Config error! " + id);
            continue;
        }
        const auto turn = TimeWindow::Read(entry).At(now);
        if (!turn || !Conditions::Hold({{"Level", entry.GetString("openlevel")}})) continue;
        Pack& pack = packs.emplace_back();
        pack = {.name = Say(entry.GetString("name")), .pictures = std::move(pictures), .product = std::move(product)};
        // In seconds: 8,640,000. A turn that ends later than that is shown without a countdown.
        constexpr double soon = 100 * 86400.;
        if (turn->end - now < soon)
            pack.time = {.end = turn->end, .atEnd = OfferPanel::ShowWhatIsTrue<UIPanel_NewShop>};
    }
    return packs;
}
} // namespace

void RemotePackShop::Install() {
    UIPanel_NewShop::AddShelf("packs of the server", {.rank = 40, .packs = Now});
}
