#pragma once
#include "engine/Run.h"
#include "liveops/activities/ActivityBase.h"

// Another game of the same makers: a message begins it, for some days, and who installs that game gets a present, once.
// The message's panel, the icon and the list of all games show it.
class Activity_CrossPromotion : public ActivityBase, public Singleton<Activity_CrossPromotion> {
public:
    struct CrossPromotionInfo {
        std::string Android_ID, IOS_ID, name, promotion_url, bg, icon, banner;
    };
    struct Config {
        int Duration = 0; // seconds
        std::vector<RewardItem> InstalledRewards;
        std::string Texture_url;
        std::vector<CrossPromotionInfo> CrossPromotionInfos;
    };
    // What the server tells; nothing unless it is on.
    const Config& ActivityConfig() const;

    // The game that was promoted last.
    const std::string& PackageID() const { return packageID; }
    DateTime EndDate() const { return endDate; }
    bool Claimed() const { return claimed; }
    std::string GetPackageName() const;

    // One goes on, and its present waits.
    bool HasPromotion() const;
    bool IsPromotionAppID(const std::string& package) const { return Find(package) != nullptr; }
    // One that goes on ends with it: ask HasPromotion() before.
    void SaveNewPromotion(const std::string& package);
    bool CheckInstalled() const;
    // True once: now InstalledRewards are his.
    bool TryClaimRewards();

    // For RemoteTextureSystem; empty for games that the server doesn't name.
    std::string GetCrossPromoteBgUrl(const std::string& package) const { return Url(package, &CrossPromotionInfo::bg); }
    std::string GetCrossPromoteIconUrl(const std::string& package) const {
        return Url(package, &CrossPromotionInfo::icon);
    }
    std::string GetCrossPromoteBannerUrl(const std::string& package) const {
        return Url(package, &CrossPromotionInfo::banner);
    }

    // Its page in the store.
    void OpenCrossPromoteUrl() const;

private:
    bool ReadConfig(const Json& document) override;
    bool Begin(DateTime now) override;
    void Fields(SavedKeys& keys) override;
    const CrossPromotionInfo* Find(const std::string& package) const;
    std::string Url(const std::string& package, std::string CrossPromotionInfo::* picture) const;
    Config config;
    DateTime endDate;
    std::string packageID;
    bool claimed = false;
};
