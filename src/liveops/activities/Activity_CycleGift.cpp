#include "liveops/activities/Activity_CycleGift.h"
#include "engine/Guard.h"
#include "foundation/TimerSystem.h"
#include "liveops/RemoteConfigSystem.h"

// None: it is switched off. Throws for a text that can't be read.
std::optional<Activity_CycleGift::Config> Activity_CycleGift::Read(const std::string& text) {
    if (text.empty()) return {};
    const Json document = ParseText(text);
    if (document.Find("duration") && ActivityText::Whole(document, "duration") < 1) return {};
    return Config{ActivityText::Whole(document, "duration"), document.GetString("title"),
                  CyclePacks::Read(document["packages"])};
}
bool Activity_CycleGift::CanRead(const std::string& text) {
    bool can = false;
    Guarded("Activity_CycleGift.CanRead", [&] { can = Read(text).has_value(); });
    return can;
}

// It goes by the text that it began with, or the newer one of the server.
bool Activity_CycleGift::ReadText(const std::string&) {
    std::string text = remoteConfigKey.empty() ? "" : RemoteConfigSystem::GetRemoteConfig_String(remoteConfigKey);
    if (text.empty()) text = remoteConfig;
    if (endDate <= TimerService::UtcNow() || text.empty()) {
        endDate = {};
        return true; // and waits for the next message
    }
    const std::optional<Config> read = Read(text);
    if (!read) return false;
    Use(*read);
    return true;
}
// The clock may have been wrong when it began: no more is left than it is meant to last.
void Activity_CycleGift::Use(const Config& config) {
    title = config.title;
    gifts.GiftPacks = config.packs;
    endDate = std::min(endDate, TimerService::UtcNow() + config.duration);
}
// Older forms named neither the key nor what it is called.
void Activity_CycleGift::Fields(SavedKeys& keys) {
    int version = keys.IsLoading() ? 0 : 4;
    if (keys.IsLoading()) {
        keys("IAMA_CycleGif_Version", version); // as older forms spelt it
        remoteConfig.clear();                   // else that of another one
        remoteConfigKey.clear();
    }
    keys("IAMA_CycleGift_Version", version);
    keys("IAMA_CycleGift_EndDate", endDate);
    keys("IAMA_CycleGift_Index", gifts.currentIndex);
    keys("IAMA_CycleGift_RemoteConfigKey", remoteConfigKey);
    keys("IAMA_CycleGift_RemoteConfig", remoteConfig);
    keys("IAMA_CycleGift_DisplayName", displayName);
    if (version == 1) remoteConfigKey = "activity_cycle_gift";
    if (version < 3) displayName = "cycle_gift";
}

bool Activity_CycleGift::SaveNewCycleGiftPack(const std::string& text, const std::string& configKey) {
    if (!IsOn() || configKey.empty() || !CanRead(text)) return false;
    gifts.currentIndex = 0;
    endDate = DateTime::FromTicks(DateTime::MaxTicks);
    Use(*Read(text));
    remoteConfig = text;
    remoteConfigKey = configKey;
    SaveToLocal();
    OnActivityStateChanged.Raise();
    return true;
}
bool Activity_CycleGift::HasCycleGift() const {
    return IsOn() && TimerService::UtcNow() < endDate;
}
bool Activity_CycleGift::ClaimReward(int index) {
    if (!CanBuy(index)) return false;
    ++gifts.currentIndex;
    SaveToLocal();
    return true;
}
