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
        std::string bottom_desc_key, bg, icon, banner;
        bool Is(std::string_view package) const { return !package.empty() && (android == package || ios == package); }
        std::string Name() const { return GetLocalizedText(nameKey); }
    };
    CrossPromotionSystem();
    static void Install();

    // This game is not among them.
    const std::vector<AppInfo>& Apps() const { return apps; }
    std::vector<AppInfo> GetShowResumePromotionAppInfo() const; // in another order each time
    std::vector<AppInfo> GetShowMoreGameAppInfo() const;        // those with all their pictures
    // The list's own words; a key that it doesn't have is a name already.
    static std::string GetLocalizedText(const std::string& langKey);
    // For RemoteTextureSystem.
    std::string Url(const std::string& picture) const { return picture.empty() ? "" : texture_url + "/" + picture; }
    static void OpenPromotionUrl(const AppInfo& app);
    // The same from a list of games. The label says where that hangs.
    static void GetMoreGameApp(const std::string& package, const std::string& trackLabel);

    // ---- Nothing uses these yet
    // The row of the game that runs.
    bool CanShowCurrentAppInfo() const { return !currentApp.nameKey.empty(); }
    bool TryGetCurrentAppInfo(AppInfo& appInfo) const {
        appInfo = CanShowCurrentAppInfo() ? currentApp : AppInfo();
        return CanShowCurrentAppInfo();
    }
    // For RemoteTextureSystem; empty for a game that has none.
    std::string GetCrossPromoteBgUrl(std::string_view package) const { return UrlOf(package, &AppInfo::bg); }
    std::string GetCrossPromoteIconUrl(std::string_view package) const { return UrlOf(package, &AppInfo::icon); }
    std::string GetCrossPromoteBannerUrl(std::string_view package) const { return UrlOf(package, &AppInfo::banner); }
    void OpenCrossPromoteUrl(std::string_view package) const;

    // By the device's time. The first one only remembers when that was.
    bool CanShowResumePromotion() const;

private:
    std::string UrlOf(std::string_view package, std::string AppInfo::* picture) const;
    struct Rule {
        bool show = false;
        int freshman_delay = 0, pause_delay = 0, interval = 0; // seconds
    } resume_promotion;
    std::vector<AppInfo> apps;
    AppInfo currentApp;
    std::string texture_url;
    Json localize;
};
