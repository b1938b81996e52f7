#pragma once
#include "engine/Json.h"
#include "engine/Run.h"
#include <functional>

// The other games of the house, as this one knows them by itself: "Config/cross_promotion". A player who comes back
// after a while may be shown them, now and then.
class CrossPromotionSystem : public Singleton<CrossPromotionSystem> {
public:
    struct AppInfo {
        std::string android, ios, nameKey, promotion_url;
        bool isInResume = false; // shown to who comes back
        std::string bottom_desc_key, bg, banner;
        std::string Name() const { return GetLocalizedText(nameKey); }
    };
    CrossPromotionSystem();
    static void Install();

    // This game is not among them.
    const std::vector<AppInfo>& Apps() const { return apps; }
    std::vector<AppInfo> GetShowResumePromotionAppInfo() const; // in another order each time
    // The list's own words; a key that it doesn't have is a name already.
    static std::string GetLocalizedText(const std::string& langKey);
    // For RemoteTextureSystem.
    std::string Url(const std::string& picture) const { return picture.empty() ? "" : texture_url + "/" + picture; }
    static void OpenPromotionUrl(const AppInfo& app);
    // The same from a list of games. The label says where that hangs.
    static void GetMoreGameApp(const std::string& package, const std::string& trackLabel);

    // By the device's time. The first one only remembers when that was.
    bool CanShowResumePromotion() const;

private:
    struct Rule {
        bool show = false;
        int freshman_delay = 0, pause_delay = 0, interval = 0; // seconds
    } resume_promotion;
    std::vector<AppInfo> apps;
    std::string texture_url;
    Json localize;
};
