/*
 * Offers gems for a film through an icon on the main screen. The server's document sets the gift,
 * the daily limit and the pause, and the singleton holds today's count and the time of the last
 * film. The icon and the tap ask the same question, which first lets LotteryManager begin a new
 * day.
 */
#include "energy_ads/GemFilm.h"
#include "definitions/EconTypes.h"
#include "definitions/Remote.h"
#include "definitions/Rewards.h"
#include "energy_ads/LotteryManager.h"
#include "hud/MainScreen.h"
#include "persistence/Player.h"
#include "purchases/LiveIcon.h"
#include "ui/AdManager.h"

namespace {
int Limit() {
    return RemoteConfig::Member("ad_gems_limit", "limit", 0);
}
// None, if nobody can read how many.
RewardItem Reward() {
    const std::string text = RemoteConfig::Document("ad_gems_limit").GetString("reward");
    const RewardItem gift(text);
    // Only a gift with no positive number is logged; no gift at all passes quietly.
    if (!gift || gift.Num > 0) return gift;
    Log::Error("Deserialize_AD_Premium error! " + text);
    return {};
}
} // namespace

bool GemFilm::CanWatchAD_Premium() {
    // This comes before the count is read, or yesterday's films would still use up today's limit.
    LotteryManager::TryRefresh();
    const GemFilm& my = Instance();
    return Reward() && my.today < Limit() &&
           TimerService::PassedSince(my.last) >= RemoteConfig::Member("ad_gems_limit", "timespan", 0);
}
void GemFilm::WatchPremium() {
    if (!CanWatchAD_Premium()) return;
    AdManager::PlayAd(AdManager::ADTag::Premium, [] {
        // Count and time change only in the film's callback, together with the gems.
        ++Instance().today;
        Instance().last = TimerService::UtcNow();
        Rewards::Send({Reward()}, EnumEconEarnType::AD);
        MainScreen::Refresh();
    });
}

void GemFilm::Install() {
    MainScreen::AddIcon({.name = "btn_ADPremium",
                         .title = "window.shop.energy.item4",
                         .word = "SceneUI/PremiumShop/PackCardTitle",
                         .rank = MainScreen::Always + 50,
                         .area = MainScreen::Everywhere,
                         .open =
                             [] {
                                 // Level and a ready film are checked just here; WatchPremium
                                 // repeats only the limits.
                                 return PlayerLevel() >= AdManager::FromLevel && CanWatchAD_Premium() &&
                                        AdManager::CanShowAD_Normal();
                             },
                         .tap = WatchPremium,
                         .make = LiveIcon::Maker("icon_ADGems", Scenery::Dusk)});
}
