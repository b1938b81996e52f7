#include "ui/AdManager.h"
#include "bridge/QZAnalyticsHelper.h"
#include "bridge/TarvoSdkListener.h"
#include "engine/Sequence.h"
#include "foundation/EnumNames.h"
#include "foundation/Terms.h"
#include "ui/MusicManager.h"
#include "ui/Toast.h"

AdManager::AdManager() {
    using Event = TarvoSdk::AdEventType;
    TarvoSdkListener::OnAdEvent->Connect(*this, [this](Event event, int, const std::string& tag, int) {
        if (placement.empty() || tag != placement) return;
        if (event == Event::RewardAdShowFinished) {
            if (const auto call = std::exchange(seen, {})) call();
        } else if (event == Event::AdClosed)
            End();
    });
}
void AdManager::End() {
    placement.clear();
    seen = {};
    MusicManager::AudioPlayer().UnPause();
}

bool AdManager::CanShowAD_Normal() {
    TarvoSdk& sdk = TarvoSdk::Instance();
    return sdk.IsAdSystemAvailable() && sdk.HasRewardAd();
}
void AdManager::PlayAd(ADTag tag, std::function<void()> seen) {
    if (!CanShowAD_Normal()) {
        Toast::ShowScreenTipFlyTip(ScriptLocalization::Get("Script/RV_NoAd"), InfoTextColorID::Red);
        return;
    }
    AdManager& ads = Instance();
    ads.placement = EnumNames<ADTag>::Of(tag);
    ads.seen = std::move(seen);
    MusicManager::AudioPlayer().Pause();
    // No film takes longer. One that never tells that it is over leaves no silence behind.
    constexpr float longest = 180;
    Tweens::After(ads, longest, [&ads, film = ++ads.films] {
        if (film == ads.films && MusicManager::Is(MusicManager::AudioStateID::Paused))
            MusicManager::AudioPlayer().UnPause();
    }).Unscaled();
    TarvoSdk::Instance().ShowRewardAd(ads.placement, 1);
    QZAnalyticsHelper::TrackEvent_ADTag(ads.placement);
}
