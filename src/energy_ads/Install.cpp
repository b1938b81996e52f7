/*
 * Registers the panels and systems of energy and films, and hooks up what happens around ads: seen
 * ones are counted for the metrics, and some homecomings start a full-screen ad.
 */
#include "energy_ads/Install.h"
#include "definitions/Remote.h"
#include "energy_ads/ADBottle.h"
#include "energy_ads/ADShopSystem.h"
#include "energy_ads/EnergyShop.h"
#include "energy_ads/FlyADSystem.h"
#include "energy_ads/LotteryManager.h"
#include "energy_ads/UIPanel_TopNoticeBar.h"
#include "engine/Moments.h"
#include "foundation/Game.h"
#include "purchases/InnerMetrics.h"
#include "purchases/UserDayAction.h"
#include "purchases/UserLayer.h"
#include "ui/AdManager.h"
#include "ui/UIManager.h"

namespace {
// Some players see an ad that gives nothing when they come home from elsewhere: those whom the server has chosen.
void BringHomeMenuDone() {
    static PerRun<bool> wasAway;
    constexpr int chosen = 11;
    // The exchange stores the new place and returns the old one, so the second test already sees
    // the new value. Only a change from away to home gets past: staying home fails the first test,
    // being away the second.
    if (!std::exchange(*wasAway, !Game::InHomeCampArea()) || *wasAway) return;
    if (UserLayer::GetUserLayer() == chosen && AdManager::EnableAllWatchAD() &&
        RemoteConfig::Int("enable_interstitial", 0, 0) == 1)
        AdManager::PlayFullAd(AdManager::ADTag::FinishLevel);
}
} // namespace

void InstallEnergyAds() {
    AdManager::OnSeen->Connect([](int rewardId) {
        InnerMetrics& metrics = InnerMetrics::Instance();
        // A reward id of 0 counts as an ad without a gift. Listeners are told last, when both
        // records are up to date.
        ++(rewardId != 0 ? metrics.NumAdsWatched : metrics.NumInterstitialWatched);
        UserDayAction::Instance().OnPlayAd(rewardId);
        InnerMetrics::OnCounted->Raise();
    });
    Moments::Enter("main screen", "flying ads", BringHomeMenuDone);
    UIPanel_TopNoticeBar::Install();
    LotteryManager::Install();
    UIManager::Add<UIPanel_EnergyShop>(UIPanel_EnergyShop::Now);
    UIManager::Add<UIPanel_ScratchCard>(UIPanel_ScratchCard::Now);
    ADShopSystem::Install();
    FlyADSystem::Install();
    ADBottle::Install();
}
