/*
 * Sells a handful of packs for real money, each of them once a day. The list comes from the
 * server's document or else from the sheet in the game, and Packs() builds it anew for each
 * question, so icon, popup and panel judge by the same goods. Install() ties the parts together:
 * Now() fills the panel, IsOpen() governs the icon, and a paid pack is noted in ShopSaveManager,
 * where IsBought() finds it. Days counts the openings, so that the panel comes by itself only on a
 * day when it hasn't been seen.
 */
#include "purchases/sales/RemoteDailyPack.h"
#include "definitions/Conditions.h"
#include "definitions/Remote.h"
#include "definitions/Sheet.h"
#include "engine/Moments.h"
#include "foundation/Game.h"
#include "foundation/PartOf.h"
#include "foundation/Terms.h"
#include "hud/MainScreen.h"
#include "persistence/DayCounter.h"
#include "purchases/LiveIcon.h"
#include "purchases/offers/RemotePacks.h"
#include "purchases/PackSeller.h"
#include "purchases/ShopSaveManager.h"
#include "ui/Popups.h"
#include "ui/TimePill.h"
#include "ui/UIManager.h"

namespace {
constexpr std::size_t Shown = 5; // at most
const DayCounter Days{"daily_pack_shown"};

// Where the server names none, those that ship with the game are sold.
const Json& Served() {
    static const PerRun<Json> shipped;
    const Json& sent = RemoteConfig::Document("daily_pack");
    if (!sent.Members().empty()) return sent;
    if (shipped->IsNull()) *shipped = Json::Parse(Sheets::Config("daily_pack"));
    return *shipped;
}
std::vector<PremiumCurrencyPackDefinition> Packs() {
    std::vector<PremiumCurrencyPackDefinition> packs;
    // The cut to five comes before the check of what can be sold. If there are six and the second
    // can't be sold, four remain, and the sixth doesn't move up.
    for (const auto& [name, pack] : Served().Members())
        if (packs.size() < Shown) packs.push_back(RemotePacks::Read(name, PartOf(Served(), name)));
    std::erase_if(packs, [](auto& pack) { return !RemotePacks::CanBeSold(pack); });
    return packs;
}
bool IsBought(const PremiumCurrencyPackDefinition& pack) {
    return ShopSaveManager::Instance().IsBuyToday(pack.SaveID);
}
Ref<PopupUIBase> Open() {
    // A tap on the icon counts too, so whoever has looked by himself isn't asked again that day.
    Days.Once();
    return UIManager::OpenUIPanel("UIPanel_ThreePack", UILayer::Popup);
}
} // namespace

void UIPanel_ThreePack::OnRefresh() {
    PacksPanel::OnRefresh();
    if (const Ref<Object> clock = Container().GetObject().Find("label_Time"))
        clock->Get<TimePill>()->SetTime(data.offer.time);
}

void RemoteDailyPack::Install() {
    UIManager::Add<UIPanel_ThreePack>(Now);
    MainScreen::AddIcon({.name = "dailyPackIcon",
                         .title = "shop.product.day",
                         .rank = MainScreen::Sales + 40,
                         .area = MainScreen::Home | MainScreen::Zoo,
                         .open = IsOpen,
                         .ends = [] { return std::optional(TimerService::Tomorrow()); },
                         .tap = [] { Open(); },
                         .make = LiveIcon::Maker("icon_DailyPack", Scenery::Harvest)});
    PackSeller::Add("daily pack", {.owns = HaveSaveID, .paid = [](PaidPack& pack) {
                                       // Goods come first: if they can't be given, nothing is
                                       // noted as bought, and icon and panel stay as they were.
                                       if (!pack.GiveAndThank()) return false;
                                       ShopSaveManager::Instance().PurchaseNow(pack);
                                       MainScreen::Refresh();
                                       OfferPanel::ShowWhatIsTrue<UIPanel_ThreePack>();
                                       return true;
                                   }});
    Moments::Enter("main screen", "daily pack", ShowItself);
}
bool RemoteDailyPack::HaveSaveID(const PremiumCurrencyPackDefinition& pack) {
    // Looks through the whole document, not just the five on show, so that a paid pack still finds
    // its seller when it isn't among them.
    return Served().Find(pack.SaveID) != nullptr;
}
bool RemoteDailyPack::IsOpen() {
    const Json& rules = RemoteConfig::Document("more_purchase");
    return rules.GetInt("open_daily_pack") > 0 && Game::CanMakePurchase() &&
           Conditions::Hold({{"Level", rules.GetString("limitlv_daily_pack")}}) &&
           !std::ranges::all_of(Packs(), IsBought);
}
void RemoteDailyPack::ShowItself() {
    if (!Game::InAHomeArea() || !IsOpen() || Days.Count() > 0) return;
    // All is asked again inside, since the popup's turn may come later, when the packs are bought
    // or the panel has been opened by a tap.
    Popups::Ask("offers", [] { return IsOpen() && Days.Count() == 0 && Open(); });
}

PacksPanel::Data RemoteDailyPack::Now() {
    PacksPanel::Data data{
        .offer = {.title = Say("shop.product.day"),
                  .hero = "icon_DailyPack",
                  .scenery = Scenery::Harvest,
                  .time = {.end = TimerService::Tomorrow(), .atEnd = OfferPanel::ShowWhatIsTrue<UIPanel_ThreePack>}}};
    for (const PremiumCurrencyPackDefinition& pack : Packs()) {
        // The name comes from the game's own catalogue by the pay ID; a pack that isn't in there
        // is shown without one.
        const auto* product = PremiumCurrencyPackDefinition::GetPackByPayID(pack.PayID());
        const float value = PartOf(Served(), pack.SaveID).GetFloat("value");
        data.packs.push_back({.name = product ? Say(product->Name) : "",
                              .state = IsBought(pack) ? Pack::State::Taken : Pack::State::Plain,
                              .taken = Say("window.settings.bought.today"),
                              .worth = ValueStar::Times(value),
                              .product = pack});
    }
    return data;
}
