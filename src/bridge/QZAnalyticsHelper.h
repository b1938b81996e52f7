#pragma once
#include "bridge/AnalyticsUtils.h"
#include "engine/Hook.h"
#include "engine/Text.h"
#include "foundation/TimeStamp.h"

// How the player stands, told by those who keep the figures.
struct PlayerFigures {
    std::string id;
    int level = 1, experience = 0, energy = 0, gems = 0, coins = 0;
};
struct PaymentFigures {
    int purchases = 0, gemsSpent = 0, gemsBought = 0, adsWatched = 0;
    float paid = 0;
    TimeStamp lastSpent = TimeStamp::TimeZero(), firstSession;
    AnalyticsUtils::Pairs history; // "history_pay_days" and its kin
};

// What the game reports about playing. Each event also tells who plays and how he stands.
class QZAnalyticsHelper {
public:
    using Pairs = AnalyticsUtils::Pairs;

    // None: there is no player yet.
    inline static const Hook<std::optional<PlayerFigures>()> Player{
        []() -> std::optional<PlayerFigures> { return {}; }};
    inline static const Hook<PaymentFigures()> Payments{[] { return PaymentFigures(); }};

    static void AdjustEventTrack(const std::string& event, Pairs pairs = {});
    // Tells only who plays.
    static void AdjustTrack(const std::string& event);
    static void ExceptionEventTrack(const std::string& event, const std::exception& error, const std::string& source) {
        AdjustEventTrack(event, {{"exception", error.what()}, {"source", source}});
    }
    static std::string GetUserId();
    static void AddBaseInfo(Pairs& pairs);

    // ---- Things done again and again are counted here and reported together: "match", "build", "buildcollect",
    // "cut", "order", "warehourse".
    static void recordCoreAction(const std::string& label, int count = 1);
    static void commitCoreAction(); // on the way out, and between areas

    // ---- The events of the game
    static void Track_Event_FirstOpenPanel(const std::string& event) { AdjustEventTrack(event); }
    static void TrackEvent_UserInfo();
    static void login_completed();
    static void save_user_attribute(const std::string& language);
    static void TrackEvent_ADTag(const std::string& placement) { Label("event_adtag", placement); }
    static void TrackEvent_CastleCollect(const std::string& castle) { Label("event_castle_collect", castle); }
    static void TrackEvent_MineCollect(const std::string& mine) { Label("event_mine_collect", mine); }
    static void TrackEvent_MakeOrder(const std::string& product, int gemsPaid);
    static void TrackEvent_PayEnergy(int coins) { Label("event_payenergy", Text::Of(coins)); }
    static void TrackEvent_QZEventOldReward(const std::string& eventId, const Json& rewards);
    static void OnLevelUp(int level);
    static void TrackMarket_Refresh() { AdjustEventTrack("market_refresh"); }
    static void TrackMarket_BugCoins(int price) { Label("market_buy_coins", Text::Of(price)); }
    static void TrackMarket_BugGems(int price) { Label("market_buy_gems", Text::Of(price)); }
    static void OfferPack_Pay(const std::string& offer, Pairs pack = {}); // "saveId", "payId", "price"
    static void OfferPack_Expire(const std::string& offer, const TimeStamp& end);
    static void Track_Event_CycleGift(int cardIndex);
    // New neighbours and castles, with their place among their kind.
    static void OnHomeNPCJustBorn(const std::string& name, int sort) { Unlocked("npc_unlock", name, sort); }
    static void OnHomeCastleJustBorn(const std::string& name, int sort) { Unlocked("castle_unlock", name, sort); }
    // How much land is free: areas are "home", "event" and "zoo"; a neighbour's island is none of them.
    static void OnUnFogCountUpdate(const std::string& area, int fogs) {
        if (area == "home" || area == "zoo") AnalyticsUtils::TrackMainLine(area + "_fog", fogs);
    }
    static void OnLandCellCountUpdate(const std::string& area, int unlocked, int shown);
    static void OnEnterCampSetUserPropertys(int unlockedCells, int shownCells);

    // ---- Nothing uses these yet
    static void addInnerPay(Pairs& pairs); // what he has spent
    static void TrackEvent_PayPerEnergy(int coins) { Label("event_payperenergy", Text::Of(coins)); }
    static void Earn_Virtual_Currency(int value, const std::string& currency, const std::string& source, int current) {
        AnalyticsUtils::EarnVirtualCurrency(currency, "earn_" + source, value, current);
    }

private:
    static void Label(const std::string& event, const std::string& label);
    static void Unlocked(const std::string& event, const std::string& name, int sort);
};

// Milestones, each reported once in a player's life.
class AdjustEvents {
public:
    // Remembers a milestone with the player's figures; true the first time.
    inline static const Hook<bool(const std::string& event)> NoteFirst{[](const std::string&) { return false; }};
    static void OnLaunch();
    static void OnPurchase();

    // ---- Nothing uses these yet
    // One more chest; gives how many that were.
    inline static const Hook<int()> NoteChest{[] { return 0; }};
    static void OnChestOpenedWithGem();
    static void OnHomeUnlock() { NoteFirst("home_unlock"); } // nobody is told

private:
    static void Once(const std::string& event);
    static double Days(); // since the first session
};
