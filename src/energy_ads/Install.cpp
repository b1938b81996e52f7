#include "energy_ads/Install.h"
#include "energy_ads/ADShopSystem.h"
#include "energy_ads/EnergyShop.h"
#include "energy_ads/FlyADSystem.h"
#include "energy_ads/LotteryManager.h"
#include "energy_ads/UIPanel_TopNoticeBar.h"
#include "purchases/InnerMetrics.h"
#include "purchases/UserDayAction.h"
#include "ui/AdManager.h"
#include "ui/UIManager.h"

void InstallEnergyAds() {
    AdManager::OnSeen->Connect([](int rewardId) {
        ++InnerMetrics::Instance().NumAdsWatched;
        UserDayAction::Instance().OnPlayAd(rewardId);
    });
    UIPanel_TopNoticeBar::Install();
    LotteryManager::Install();
    UIManager::Add<UIPanel_EnergyShop>(UIPanel_EnergyShop::Now);
    UIManager::Add<UIPanel_ScratchCard>(UIPanel_ScratchCard::Now);
    ADShopSystem::Install();
    FlyADSystem::Install();
}
