#include "purchases/Billing.h"
#include "bridge/QZAnalyticsHelper.h"
#include "bridge/TarvoSdkListener.h"
#include "definitions/Currencies.h"
#include "definitions/Remote.h"
#include "definitions/Rewards.h"
#include "engine/Moments.h"
#include "engine/Sequence.h"
#include "engine/Time.h"
#include "engine/Web.h"
#include "foundation/Base64.h"
#include "foundation/Clock.h"
#include "foundation/Convert.h"
#include "foundation/Game.h"
#include "foundation/SceneAttachment.h"
#include "foundation/Terms.h"
#include "foundation/TimerSystem.h"
#include "persistence/Commit.h"
#include "persistence/Prefs.h"
#include "purchases/InnerMetrics.h"
#include "purchases/PackSeller.h"
#include "purchases/PayLoadData.h"
#include "purchases/ShopSaveManager.h"
#include "purchases/StorePrices.h"
#include "purchases/StoreVisits.h"
#include "purchases/UserDayAction.h"
#include "purchases/UserLayer.h"
#include "ui/AudioManager.h"
#include "ui/Toast.h"

using Pack = PremiumCurrencyPackDefinition;

namespace {
// What a log may tell of an order: its product. Tokens and payloads are worth money.
std::string Named(int payID) {
    return " payID:" + std::to_string(payID);
}

// Where earlier versions kept what was promised while everything counted double: {"12": seconds}.
bool WasPromised(int payID) {
    Json promised;
    return ConvertExtensions::TryDeserializeObject(SaveUtils::GetString("billings_promised"), promised) &&
           promised.GetLong(Text::Of(payID)) != 0;
}
void Tell(const char* term) {
    Toast::ShowScreenTipFlyTip(Say(term));
}
} // namespace

void Billing::Install() {
    Moments::Enter("load", "Billing", [] {
        Table<Pack>::LoadData();
        PackSeller::CheckProducts();
        OrderBook::Instance(); // read before anything is written to it
    });
    OrderBook::Install();
    StorePrices::Install();
    StorePrices::OnMarketDisplayAction->Connect(HearPrice);
    TarvoSdkListener::OnPaymentSuccessWithPurchase->Connect(TakeOrder);
    Moments::Enter("area entry", "area tasks", EnterArea);
    Moments::Enter("resume", "services", AskForOrders);
    TimerSystem::Instance().OnUpdatePerSecond.Connect([] { Instance().Watch(); });
}

// ---- To the store

void Billing::TryMakePurchase(const Pack& pack, std::string turn) {
    if (!Game::IsLoaded()) return;
    if (!Game::CanMakePurchase()) return Currencies::OnLocked->Raise();
    // Offers come from far away, too; nobody pays for what can't be given.
    for (const BundleItem& item : pack.BundleItems)
        if (!Rewards::IsKnown(item.PrefabName))
            return Log::Error(pack.SaveID + " can't be sold: nobody knows " + item.PrefabName);
    Billing& self = Instance();
    if (self.UpdateDouble()) return Tell("window.shop.changed");
    Pack sold = pack;
    sold.Cost = StorePrices::GetBillingIdUSD(pack);
    // The store's window needs a moment. Until it is there a second finger buys nothing more.
    constexpr double longest = 4;
    if (IsGiftJustTaken() || Time::UnscaledNow() < self.askedAt + longest) return;
    const std::string payload = PayLoadData::Write(sold);
    if (payload.empty()) return Log::Error("[GetPayLoadData] can't be sold: " + pack.SaveID);
    const PackSeller* seller = PackSeller::Of(sold);
    if (turn.empty() && seller && seller->turn) turn = seller->turn(sold);
    self.askedAt = Time::UnscaledNow();
    self.waited = 1;
    StoreVisits::Instance().Note(sold.PayID(), {.payload = payload,
                                                .time = TimerService::UtcNow(),
                                                .isDouble = IsDoubleNow(sold),
                                                .turn = std::move(turn),
                                                .account = OrderBook::Account()});
    Commit();
    TarvoSdk::Instance().PayWithPayload2(sold.PayID(), sold.SaveID, payload);
}
void Billing::GiftTaken() {
    constexpr double threeTaps = 2.7;
    Instance().sellsAgain = Time::UnscaledNow() + threeTaps;
}
bool Billing::IsGiftJustTaken() {
    return Time::UnscaledNow() < Instance().sellsAgain;
}

// Each second. While the store's window is open the game stands still; when it goes on without an answer, what was paid
// is on its way.
void Billing::Watch() {
    constexpr int patience = 6, minute = 60;
    UpdateDouble();
    if (Game::IsSimulationPausedWithoutUI()) return;
    if (waited > 0 && ++waited > patience) {
        waited = 0;
        Tell("window.shop.waits");
    }
    const bool isAnyOpen = StoreVisits::Instance().IsAnyAwaited() || OrderBook::Instance().IsAnyUnclosed();
    if (++unasked >= minute && isAnyOpen) AskForOrders();
}
void Billing::AskForOrders() {
    Instance().unasked = 0;
    if (!Instance().hasEntered) return;
    TarvoSdk::Instance().HasPaid(-1);
    // It says nothing when there are none. But when it names a price after that, it could be asked.
    Instance().inDoubt = StoreVisits::Instance().InDoubt();
    for (const int payID : Instance().inDoubt) TarvoSdk::Instance().GetPaymentDataAsyn(payID);
}
void Billing::HearPrice(const BillingPriceInfo& info) {
    if (std::erase(Instance().inDoubt, info.PayId) > 0 && StoreVisits::Instance().NoteNoOrder(info.PayId))
        UIManager::OnWorldChanged->Raise();
}
void Billing::Refused(bool byPlayer, int payID) {
    StoreVisits::Instance().Answered(payID);
    if (std::exchange(Instance().waited, 0) > 0 && !byPlayer) Tell("window.shop.fails");
}

// ---- And back

// The first time somebody is there who can be given something.
void Billing::EnterArea() {
    if (!std::exchange(Instance().hasEntered, true)) {
        using enum TarvoSdk::PaymentResult;
        TarvoSdkListener::OnPaymentEvent->Connect([](TarvoSdk::PaymentResult result, int payID) {
            Instance().askedAt = Never;
            if (result == Failed || result == Cancel || result == PaymentSystemError) Refused(result == Cancel, payID);
            if (result != Success) return;
            Instance().waited = 0;
            GiveBilling_Mail(payID);
        });
        TarvoSdkListener::OnPaymentWithPayloadEvent->Connect(
            [](TarvoSdk::PaymentResult result, int payID, const std::string& payload) {
                if (result == Success) GiveBillingWithPayload_Email(payID, payload);
            });
        TarvoSdkListener::CompletedLoadPayData();
    }
    if (Game::InAHomeArea()) GiveMissing();
    TarvoSdkListener::OnHandlePaymentPurchaseData();
    constexpr float firstSeconds = 1; // the services have better to do
    Tweens::After(SceneAttachment::Instance(), firstSeconds, AskForOrders);
}
// Goods are handed out where they can be seen and saved.
bool Billing::IsPurchaseSend() {
    const PlayerDataPrefs& prefs = PlayerDataPrefs::Instance();
    return Game::State() == GameStateID::InLevel && !prefs.SavingHeld() && !prefs.HaveErrorNotSave();
}
void Billing::TakeOrder(const std::string& text) {
    Instance().askedAt = Never;
    Instance().waited = 0;
    if (!IsPurchaseSend()) return TarvoSdkListener::AddPaymentPurchaseData(text);
    const auto fields = Text::Split(text, '|');
    if (fields.size() != 4)
        return Log::Error("[OnPaymentSuccessWithPurchase] length != 4, data:" + std::to_string(text.size()) + " bytes");
    const auto payID = Text::ToWhole<int>(fields[0]);
    if (!payID) return Log::Error("[OnPaymentSuccessWithPurchase] error payID");
    BillingInfo order;
    order.payID = *payID;
    order.orderID = fields[1];
    order.purchaseToken = fields[2];
    order.payload = fields[3];
    ConsumeOrder(std::move(order));
}

// Whenever the game ends in here, either nothing has happened yet, or all of it is saved: goods and booking together.
void Billing::ConsumeOrder(BillingInfo order) {
    const std::string token = order.purchaseToken;
    const OrderBook& book = OrderBook::Instance();
    const auto known = book.Orders().find(token);
    // What another account has received is closed, and what it still waits for stays open until that plays here again.
    // But nobody waits for ever: it may be gone.
    const bool isOthers = known != book.Orders().end() && !OrderBook::IsMine(known->second.account);
    if (!book.IsGiven(token) && !isOthers) {
        constexpr double longest = 7 * 86400;
        const StoreVisit* visit = StoreVisits::Instance().Find(order.payID, order.payload);
        if (visit && !OrderBook::IsMine(visit->account) && TimerService::UtcNow() < visit->time + longest) return;
        order.purchaseDate = TimerService::UtcNow();
        StoreVisits::Instance().Answered(order.payID);
        if (!HandOut(std::move(order))) return;
    }
    if (Commit() && !token.empty()) TarvoSdk::Instance().ConsumePurchase(token);
}
namespace {
// With its goods as they were paid. An order that has lost them brings the gems of its product.
std::optional<Pack> Unpack(const BillingInfo& order) {
    if (auto pack = PayLoadData::Read(order.payID, order.payload)) return pack;
    Log::Error("[ConsumeOrder] ParsePayLoadData error!" + Named(order.payID));
    const Pack* product = Pack::GetPackByPayID(order.payID);
    return product ? std::optional(*product) : std::nullopt;
}
} // namespace
bool Billing::HandOut(BillingInfo order) {
    const auto together = PlayerDataPrefs::Instance().HoldSaving();
    const auto& book = OrderBook::Instance().Orders();
    const auto known = book.find(order.purchaseToken); // to another progress it was given before
    const bool isNew = known == book.end() || known->second.payID == 0;
    StoreVisits& visits = StoreVisits::Instance();
    const std::string payload = order.payload;
    if (!isNew)
        order = known->second;
    else if (const StoreVisit* visit = visits.Find(order.payID, payload)) {
        order.payload = visit->payload;
        order.isDouble = visit->isDouble;
        order.turn = visit->turn;
    } else
        order.isDouble = WasPromised(order.payID);
    if (isNew) order.account = OrderBook::Account();
    order.isDouble = order.isDouble || blackFridayDouble(isNew ? TimerService::UtcNow() : order.purchaseDate);
    const auto pack = Unpack(order);
    if (!pack) return false;
    // The server may have given the pack another product meanwhile; somebody may also have changed the order.
    const Pack* sold = Pack::GetPackBySaveID(pack->SaveID);
    const PackSeller* seller = PackSeller::Of(*pack);
    if (sold && sold->PayID() != order.payID && !(seller && seller->hasSizes))
        Log::Warning("[ConsumeOrder] " + sold->SaveID + " is sold as" + Named(sold->PayID()) + ", paid as" +
                     Named(order.payID));
    PaidPack paid{*pack};
    paid.turn = order.turn;
    if (!Give(std::move(paid), order.isDouble, isNew)) {
        Log::Warning("[ConsumeOrder] can't be handed out yet:" + Named(order.payID));
        return false;
    }
    if (isNew) visits.Forget(order.payID, payload);
    if (!order.purchaseToken.empty()) OrderBook::Instance().Give(std::move(order));
    return true;
}
// What the player has paid for is his, whichever progress he goes on with.
void Billing::GiveMissing() {
    if (!IsPurchaseSend()) return;
    bool any = false;
    for (const BillingInfo& order : OrderBook::Instance().Missing()) any |= HandOut(order);
    if (any) Commit();
}

void Billing::GiveBilling_Mail(int payID) {
    if (const Pack* pack = Pack::GetPackByPayID(payID)) return GiveWithoutOrder(*pack);
    Log::Error("[OnPaymentEventSuccess] nobody sells" + Named(payID));
}
void Billing::GiveBillingWithPayload_Email(int payID, const std::string& payload) {
    if (const auto pack = PayLoadData::Read(payID, payload)) return GiveWithoutOrder(*pack);
    GiveBilling_Mail(payID);
}
void Billing::GiveWithoutOrder(const Pack& pack) {
    if (Give({pack}, blackFridayDouble(TimerService::UtcNow()))) Commit();
}

// Whoever can help hears of it, if the server names an address for that: once a second at most, and no word of what was
// paid.
void Billing::SentryLog(const std::string& message) {
    constexpr double pause = 1;
    const std::string address = RemoteConfig::TextOr("pay_error_url", "");
    const double now = Clock::Elapsed();
    if ((!address.starts_with("https://") && !address.starts_with("local:")) || now < Instance().reportedAt + pause)
        return;
    Instance().reportedAt = now;
    const Json report = Json::Object{{"uid", QZAnalyticsHelper::GetUserId()}, {"message", message}};
    Web::Send({.url = address,
               .method = WebRequest::Method::Post,
               .headers = {{"Content-Type", "application/json"}},
               .body = Web::Escape(Base64::Encode(report.Write()))});
}

// False: the player got nothing of it.
bool Billing::Give(PaidPack pack, bool isDouble, bool isNew) {
    const PackSeller* seller = PackSeller::Of(pack);
    if (isDouble && (!seller || seller->doubles)) pack.Double();
    if (seller) {
        pack.isLaidDown = seller->isLaidDown;
        pack.earned = seller->earned;
    }
    try {
        // What a subscription lists comes each day, and only its seller knows how.
        if (seller ? seller->paid(pack) : pack.SubscriptionDays == 0 && pack.GiveAndThank()) pack.isHandedOut = true;
        if (!pack.isHandedOut) return false;
        const float price = StorePrices::GetBillingIdUSD(pack);
        ShopSaveManager::Instance().PurchaseNow(pack);
        if (!pack.SaveID.starts_with("premium_land")) ShopSaveManager::Instance().HardCoinPurchaseMade(pack);
        InnerMetrics::Instance().OnPurchase(price);
        if (!isNew) return true; // it was reported then
        UserDayAction::Instance().OnPurchaseSuccess(pack, price);
        UserLayer::OnPaySuccess(pack);
        AdjustEvents::OnPurchase();
        AudioManager::Play(AudioPlayID::PremiumPurchased);
        return true;
    } catch (const std::exception& error) {
        ReportError("[ConsumeOrder] give rewards error!" + Named(pack.PayID()));
        QZAnalyticsHelper::ExceptionEventTrack("pay_exception", error, "11111111");
        SentryLog("[OnPaymentSuccess] Error!" + Named(pack.PayID()) + " " + error.what());
        return pack.isHandedOut;
    }
}

// ---- Double days

std::optional<DateTime> Billing::DoubleUntil(DateTime day) {
    const Json& period = RemoteConfig::Document("black_friday_time");
    const auto start = DateTime::Parse(period.GetString("black_friday_start_time"));
    const auto end = DateTime::Parse(period.GetString("black_friday_end_time"));
    return start && end && *start <= day && day < *end ? end : std::nullopt;
}
bool Billing::IsDoubleNow(const Pack& pack) {
    const PackSeller* seller = PackSeller::Of(pack);
    return blackFridayDouble(TimerService::UtcNow()) && (!seller || seller->doubles);
}
std::vector<RewardItem> Billing::GoodsNow(const Pack& pack) {
    PaidPack sold{pack};
    if (IsDoubleNow(pack)) sold.Double();
    return sold.GoodsToGive();
}
// Whether everything counts double now. True: until then the buttons have shown another number of goods.
bool Billing::UpdateDouble() {
    return isDouble.Changes(blackFridayDouble(TimerService::UtcNow()));
}
