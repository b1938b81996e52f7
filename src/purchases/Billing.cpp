#include "purchases/Billing.h"
#include "bridge/DeviceKeys.h"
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
#include "foundation/TimerSystem.h"
#include "persistence/Commit.h"
#include "persistence/Prefs.h"
#include "purchases/InnerMetrics.h"
#include "purchases/PackSeller.h"
#include "purchases/PayLoadData.h"
#include "purchases/ShopSaveManager.h"
#include "purchases/StorePrices.h"
#include "purchases/UserDayAction.h"
#include "purchases/UserLayer.h"
#include "ui/AudioManager.h"

using Pack = PremiumCurrencyPackDefinition;

// What a log may tell of an order: its product. Tokens and payloads are worth money.
static std::string Named(int payID) {
    return " payID:" + std::to_string(payID);
}

// Products that the player went to buy while they counted double, and when that was: a slow store takes nothing away.
static constexpr const char* PromisedKey = "billings_promised";
static Json Promised() {
    Json promised = Json::Object();
    ConvertExtensions::TryDeserializeObject(SaveUtils::GetString(PromisedKey), promised);
    return promised;
}
static void Remember(int payID, std::int64_t seconds) {
    Json promised = Promised();
    const std::string id = std::to_string(payID);
    if (promised.GetLong(id) == seconds) return;
    promised.Set(id, std::to_string(seconds));
    SaveUtils::SetString(PromisedKey, promised.Write());
}

void Billing::Install() {
    DeviceKeys::Add(PromisedKey);
    Moments::Enter("load", "Billing", [] {
        Table<Pack>::LoadData();
        OrderBook::Instance(); // read before anything is written to it
    });
    OrderBook::Install();
    StorePrices::Install();
    TarvoSdkListener::OnPaymentSuccessWithPurchase->Connect(TakeOrder);
    Moments::Enter("area entry", "area tasks", EnterArea);
}

// ---- To the store

void Billing::TryMakePurchase(const Pack& pack) {
    if (!Game::IsLoaded()) return;
    if (!Game::CanMakePurchase()) return Currencies::OnLocked->Raise();
    // Offers come from far away, too; nobody pays for what can't be given.
    for (const BundleItem& item : pack.BundleItems)
        if (!Rewards::IsKnown(item.PrefabName))
            return Log::Error(pack.SaveID + " can't be sold: nobody knows " + item.PrefabName);
    Pack sold = pack;
    sold.Cost = StorePrices::GetBillingIdUSD(pack);
    // The store's window needs a moment. Until it is there a second finger buys nothing more.
    constexpr double longest = 4;
    double& asked = Instance().askedAt;
    if (Time::UnscaledNow() < asked + longest) return;
    const std::string payload = PayLoadData::Write(sold);
    if (payload.empty()) return Log::Error("[GetPayLoadData] can't be sold: " + pack.SaveID);
    if (const PackSeller* seller = PackSeller::Of(sold); seller && seller->asked) seller->asked();
    asked = Time::UnscaledNow();
    const bool isDouble = IsDouble(sold, {});
    Remember(sold.PayID(), isDouble ? TimerSystem::ServerUtcNow().UnixSeconds() : 0);
    if (isDouble) Commit();
    TarvoSdk::Instance().PayWithPayload2(sold.PayID(), sold.SaveID, payload);
}

// ---- And back

// The first time somebody is there who can be given something.
void Billing::EnterArea() {
    if (!std::exchange(Instance().hasEntered, true)) {
        using enum TarvoSdk::PaymentResult;
        TarvoSdkListener::OnPaymentEvent->Connect([](TarvoSdk::PaymentResult result, int payID) {
            Instance().askedAt = Never;
            if (result == Success) GiveBilling_Mail(payID);
        });
        TarvoSdkListener::OnPaymentWithPayloadEvent->Connect(
            [](TarvoSdk::PaymentResult result, int payID, const std::string& payload) {
                if (result == Success) GiveBillingWithPayload_Email(payID, payload);
            });
        TarvoSdkListener::CompletedLoadPayData();
    }
    if (!Game::InAHomeArea()) return;
    GiveMissing();
    TarvoSdkListener::OnHandlePaymentPurchaseData();
    // The store tells again of every order that it has not closed.
    constexpr float firstSeconds = 1; // the services have better to do
    Tweens::After(SceneAttachment::Instance(), firstSeconds, [] { TarvoSdk::Instance().HasPaid(-1); });
}
// Goods are handed out where they can be seen and saved.
bool Billing::IsPurchaseSend() {
    const PlayerDataPrefs& prefs = PlayerDataPrefs::Instance();
    return Game::State() == GameStateID::InLevel && !prefs.SavingHeld() && !prefs.HaveErrorNotSave();
}
void Billing::TakeOrder(const std::string& text) {
    Instance().askedAt = Never;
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
    if (!OrderBook::Instance().IsGiven(token)) {
        order.purchaseDate = QZDate::UtcNow();
        if (!HandOut(std::move(order))) return;
    }
    if (Commit() && !token.empty()) TarvoSdk::Instance().ConsumePurchase(token);
}
bool Billing::HandOut(BillingInfo order) {
    const auto together = PlayerDataPrefs::Instance().HoldSaving();
    const auto& book = OrderBook::Instance().Orders();
    const auto known = book.find(order.purchaseToken); // to another progress it was given before
    const bool isNew = known == book.end();
    const std::int64_t promised = isNew ? Promised().GetLong(std::to_string(order.payID)) : 0;
    if (!isNew) order = known->second;
    if (promised != 0) order.purchaseDate = DateTime::FromUnixSeconds(promised);
    const auto pack = PayLoadData::Read(order.payID, order.payload);
    if (!pack) {
        Log::Error("[ConsumeOrder] ParsePayLoadData error!" + Named(order.payID));
        return false;
    }
    // The server may have given the pack another product meanwhile; somebody may also have changed the order.
    const Pack* sold = Pack::GetPackBySaveID(pack->SaveID);
    const PackSeller* seller = PackSeller::Of(*pack);
    if (sold && sold->PayID() != order.payID && !(seller && seller->hasSizes))
        Log::Warning("[ConsumeOrder] " + sold->SaveID + " is sold as" + Named(sold->PayID()) + ", paid as" +
                     Named(order.payID));
    if (!Give(*pack, isNew && promised == 0 ? std::optional<DateTime>() : order.purchaseDate, isNew)) {
        Log::Warning("[ConsumeOrder] can't be handed out yet:" + Named(order.payID));
        return false;
    }
    if (promised != 0) Remember(order.payID, 0);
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
    if (Give(pack)) Commit();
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
bool Billing::Give(Pack sold, std::optional<DateTime> bought, bool isNew) {
    PaidPack pack{std::move(sold)};
    const PackSeller* seller = PackSeller::Of(pack);
    if (IsDouble(pack, bought)) pack.Double();
    try {
        // What a subscription lists comes each day, and only its seller knows how.
        if (seller ? seller->paid(pack) : pack.SubscriptionDays == 0 && pack.GiveAndThank()) pack.isHandedOut = true;
        if (!pack.isHandedOut) return false;
        const float price = StorePrices::GetBillingIdUSD(pack);
        ShopSaveManager::Instance().PurchaseNow(pack);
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
bool Billing::IsDouble(const Pack& pack, std::optional<DateTime> day) {
    if (!blackFridayDouble(day.value_or(TimerSystem::ServerUtcNow()))) return false;
    const PackSeller* seller = PackSeller::Of(pack);
    return !seller || seller->doubles;
}
std::vector<RewardItem> Billing::GoodsNow(const Pack& pack) {
    PaidPack sold{pack};
    if (IsDouble(pack, {})) sold.Double();
    return sold.GoodsToGive();
}
