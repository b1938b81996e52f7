/*
 * Gets prices from the store's SDK, remembers them by product and passes them on to the widgets
 * that show them. Find looks in what is known, then in what the SDK has at hand, and at last asks
 * it to answer later. That answer comes in through the listener of Install, goes through Take into
 * known, and is raised as OnMarketDisplayAction, where each Shown picks out its own product. Until
 * then the getters fall back on the pack's own data.
 */
#include "purchases/StorePrices.h"
#include "bridge/TarvoSdkListener.h"
#include "foundation/Terms.h"
#include "ui/Parts.h"

namespace {
using Pack = PremiumCurrencyPackDefinition;

// Stores put the game's name behind the product's: "Bowl of Gems (Hollowby)".
std::string WithoutBrackets(std::string title) {
    constexpr std::pair<std::string_view, std::string_view> pairs[] = {{"(", ")"}, {"（", "）"}};
    for (const auto& [opens, closes] : pairs) {
        const auto from = title.rfind(opens);
        // Only a last pair at the very end is cut. A title that starts with that bracket stays
        // whole, else nothing would be left of it.
        if (from != title.npos && from > 0 && title.ends_with(closes)) return title.substr(0, from);
    }
    return title;
}
} // namespace

void StorePrices::Install() {
    TarvoSdkListener::OnPaymentData->Connect([](const std::string& text) {
        // The text is the product's number, a bar and JSON, as in "12|{...}". Without a bar mark
        // is the length of the text, and the check below turns it away, as it does when nothing
        // follows the bar.
        const auto mark = std::min(text.find('|'), text.size());
        const auto payID = Text::ToWhole<int>(text.substr(0, mark));
        if (!payID || mark + 1 >= text.size()) return;
        if (const BillingPriceInfo* info = Take(*payID, text.substr(mark + 1))) OnMarketDisplayAction->Raise(*info);
    });
}

void StorePrices::Shown::Awake() {
    OnMarketDisplayAction->Connect(*this, [this](const BillingPriceInfo& info) {
        // Every Shown hears every price, so it has to compare. After Forget write is empty and
        // must not be called.
        if (info.PayId == payID && write) write(info.Price);
    });
}

Rewards::From StorePrices::PlaceOf(const Pack& pack) {
    Rewards::From place;
    for (const WidgetRoot::Seen& seen : WidgetRoot::AllSeen()) { // the front-most comes last
        const Object& widget = seen.widget->GetObject();
        const Ref<Shown> shown = widget.Get<Shown>();
        if (!shown || shown->payID != pack.PayID()) continue;
        const auto* button = dynamic_cast<const PushButton*>(seen.widget);
        const bool isLocked = button && button->ItsLook() == Look::Off; // its like, for later
        // No break here: a later match replaces the earlier one, so the front-most button wins.
        if (!isLocked) place = UIPoint(widget.World().position.XY());
    }
    return place;
}

// Turns the store's JSON into an entry of known. The pointer leads into the map, where it stays
// valid while others are added; a new answer for the same product changes what it points to.
const BillingPriceInfo* StorePrices::Take(int payID, const std::string& text) {
    Json product;
    if (!ConvertExtensions::TryDeserializeObject(text, product) || product.Members().empty()) return nullptr;
    BillingPriceInfo info{.PayId = payID,
                          .Title = WithoutBrackets(product.GetString("title")),
                          .Desc = product.GetString("descStr", "???"),
                          .Price = product.GetString("price"),
                          .UsdCost = ConvertExtensions::Float(product["usd"].ToText())};
    // Nothing is remembered in this case, so the next Find looks again.
    if (info.Price == "0" || info.Price == "$0" || info.Price == "???") return nullptr; // it has none yet
    if (info.Price.empty()) info.Price = product.Find("usd") ? "US$" + Text::Of(info.UsdCost) : "???";
    return &(Instance().known[payID] = std::move(info));
}

const BillingPriceInfo* StorePrices::Find(int payID) {
    StorePrices& self = Instance();
    const auto found = self.known.find(payID);
    if (found != self.known.end()) return &found->second;
    if (const BillingPriceInfo* info = Take(payID, TarvoSdk::Instance().GetPaymentData(payID))) return info;
    // asked is never emptied, so Find sends one request for each product, however often a label is
    // drawn.
    if (self.asked.insert(payID).second) TarvoSdk::Instance().GetPaymentDataAsyn(payID);
    return nullptr;
}
std::string StorePrices::GetBillingIdPrice(const Pack& pack) {
    const BillingPriceInfo* info = Find(pack.PayID());
    return info ? info->Price : pack.LocalizedCost();
}
std::string StorePrices::GetBillingIdGoogleTitle(const Pack& pack) {
    const BillingPriceInfo* info = Find(pack.PayID());
    if (info && !info->Title.empty()) return info->Title;
    const std::string tag = pack.Tags.empty() ? "" : pack.Tags.front();
    // The tag is compared letter by letter, so "exchage" has to stay as the packs write it. It
    // leads to "SceneUI/PremiumShop/DailyCardTitle".
    const char* card = tag == "exchage" ? "Daily" : tag == "monthcard" ? "Monthly" : "Pack";
    return Say("SceneUI/PremiumShop/" + std::string(card) + "CardTitle");
}
float StorePrices::GetBillingIdUSD(const Pack& pack) {
    const BillingPriceInfo* info = Find(pack.PayID());
    // 0 dollars means that the store didn't tell, and the catalogue's cost counts.
    return info && info->UsdCost > 0 ? info->UsdCost : pack.Cost;
}
void StorePrices::SearchMarketPaymentAsync(const std::vector<Pack>& packs) {
    std::string unknown;
    for (const Pack& pack : packs) {
        const auto known = Instance().known.find(pack.PayID());
        if (known != Instance().known.end())
            OnMarketDisplayAction->Raise(BillingPriceInfo(known->second));
        else if (pack.PayID() > 0)
            unknown += (unknown.empty() ? "" : ",") + Text::Of(pack.PayID());
    }
    if (!unknown.empty()) TarvoSdk::Instance().GetPaymentDatasAsyn(unknown);
}
