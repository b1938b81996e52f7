/*
 * Keeps one promotion of another game: which package, until when, and whether its present was
 * taken. The server's text gives the list of games, the goods and the duration; SaveNewPromotion()
 * picks a package and starts the time, and TryClaimRewards() ends it once that package is found
 * installed. Lookups go through Find(), which sees no games while the activity is off, so names
 * and pictures are then empty and no page opens.
 */
#include "liveops/activities/Activity_CrossPromotion.h"
#include "bridge/AnalyticsUtils.h"
#include "foundation/TimerSystem.h"

bool Activity_CrossPromotion::ReadConfig(const Json& document) {
    // Read into a copy first: a text that throws halfway leaves the old config whole.
    Config read{.Duration = ActivityText::Whole(document, "duration"),
                .InstalledRewards = {},
                .Texture_url = document.GetString("texture_url"),
                .CrossPromotionInfos = {}};
    for (const Json& reward : document["rewards"].Items())
        for (RewardItem& item : ActivityText::Rewards(reward)) read.InstalledRewards.push_back(std::move(item));
    for (const Json& app : document["app_info"].Items())
        if (app.IsObject())
            read.CrossPromotionInfos.push_back({app.GetString("android"), app.GetString("ios"), app.GetString("name"),
                                                app.GetString("promotion_url"), app.GetString("bg"),
                                                app.GetString("icon"), app.GetString("banner")});
    config = std::move(read);
    // Without a single game it counts as switched off.
    return !config.CrossPromotionInfos.empty();
}
// The clock may have been wrong when it began: no more is left than it is meant to last.
bool Activity_CrossPromotion::Begin(DateTime now) {
    // With a duration of 259200, three days, a saved end ten days ahead is brought to three days
    // from now; an earlier end stays.
    endDate = packageID.empty() || claimed ? DateTime() : std::min(endDate, now + config.Duration);
    return true;
}
void Activity_CrossPromotion::Fields(SavedKeys& keys) {
    int version = 1;
    keys("IAMA_CrossPromotion_Version", version);
    keys("IAMA_CrossPromotion_EndDate", endDate);
    keys("IAMA_CrossPromotion_PackageID", packageID);
    keys("IAMA_CrossPromotion_Claimed", claimed);
}

const Activity_CrossPromotion::Config& Activity_CrossPromotion::ActivityConfig() const {
    // A reference is given back, so the empty one must outlive the call.
    static const Config none;
    return IsOn() ? config : none;
}
// The pointer leads into config and holds until the next text is read. An empty package is turned
// away first, or it would match a game with an empty id.
const Activity_CrossPromotion::CrossPromotionInfo* Activity_CrossPromotion::Find(const std::string& package) const {
    if (!package.empty())
        for (const CrossPromotionInfo& app : ActivityConfig().CrossPromotionInfos)
            if (package == app.Android_ID || package == app.IOS_ID) return &app;
    return nullptr;
}
std::string Activity_CrossPromotion::GetPackageName() const {
    const CrossPromotionInfo* app = Find(packageID);
    return app ? app->name : "";
}
std::string Activity_CrossPromotion::Url(const std::string& package, std::string CrossPromotionInfo::* picture) const {
    const CrossPromotionInfo* app = Find(package);
    // The config may be used directly here: a game was found, so the activity is on.
    return app && !config.Texture_url.empty() ? config.Texture_url + "/" + app->*picture : "";
}

bool Activity_CrossPromotion::HasPromotion() const {
    return IsOn() && !claimed && TimerService::UtcNow() < endDate;
}
void Activity_CrossPromotion::SaveNewPromotion(const std::string& package) {
    if (!IsOn()) return;
    packageID = package;
    endDate = TimerService::UtcNow() + config.Duration;
    claimed = false;
    SaveToLocal();
    OnActivityStateChanged.Raise();
}
bool Activity_CrossPromotion::CheckInstalled() const {
    return Find(packageID) && TarvoSdk::Instance().CheckAppInstalled(packageID);
}
bool Activity_CrossPromotion::TryClaimRewards() {
    if (claimed || TimerService::UtcNow() > endDate || !CheckInstalled()) return false;
    // Marked and saved before the caller grants InstalledRewards, so a second call gives false.
    claimed = true;
    SaveToLocal();
    return true;
}

void Activity_CrossPromotion::OpenCrossPromoteUrl() const {
    const CrossPromotionInfo* app = Find(packageID);
    if (!app) return;
    AnalyticsUtils::TrackEvent("click_promote_link", {{"label", "crosspromotion"}, {"promoteapp", app->Android_ID}});
    TarvoSdk::Instance().OpenPromoteUrl(app->Android_ID, app->promotion_url);
}
