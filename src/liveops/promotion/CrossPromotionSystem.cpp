/*
 * Reads the list of other games from the cross_promotion sheet once, in the constructor, and
 * answers from that copy which games may be shown, in which words and under which address. The row
 * of the running game is kept apart from the rest. Install ties this to the app's life: a pause
 * leaves a time in the saved settings, and a resume compares the saved times with the delays of
 * the sheet before it asks for the panel.
 */
#include "liveops/promotion/CrossPromotionSystem.h"
#include "bridge/AnalyticsUtils.h"
#include "bridge/TarvoSdkBase.h"
#include "definitions/Sheet.h"
#include "engine/Moments.h"
#include "engine/Random.h"
#include "foundation/Clock.h"
#include "foundation/Game.h"
#include "foundation/Terms.h"
#include "liveops/promotion/VeskarUI_ResumePromotion.h"
#include "persistence/Prefs.h"
#include "ui/Popups.h"
#include "ui/Templates.h"
#include "ui/UIManager.h"

namespace {
constexpr const char *FirstEnter = "ResumePromotion_FirstEnter", *LastPause = "ResumePromotion_LastPause",
                     *LastShow = "ResumePromotion_LastShow";

void Mark(const char* key) {
    SaveUtils::SetLong(key, QZDate::UtcNow().UnixMilliseconds());
}
// The end itself counts as past: with a mark at 10:00:00 and 3600 seconds it is true from 11:00:00
// on.
bool IsPast(const char* key, int seconds) {
    return DateTime::FromUnixMilliseconds(SaveUtils::GetLong(key)) + seconds <= QZDate::UtcNow();
}
} // namespace

CrossPromotionSystem::CrossPromotionSystem() {
    const std::string self = TarvoSdk::Instance().GetConfig(TarvoSdk::Config::PackageID);
    Guarded("CrossPromotionSystem", [&] {
        const Json all = Json::Parse(Sheets::Config("cross_promotion"));
        for (const Json& app : all["app_info"].Items()) {
            const Json &resume = app["resume_promotion"], &pictures = app["more_game"];
            AppInfo info{.android = app.GetString("android"),
                         .ios = app.GetString("ios"),
                         .nameKey = app.GetString("name"),
                         .promotion_url = app.GetString("promotion_url"),
                         .isInResume = resume.Find("bottom") != nullptr,
                         .bottom_desc_key = resume.GetString("bottom_desc"),
                         .bg = pictures.GetString("bg"),
                         .icon = pictures.GetString("icon"),
                         .banner = pictures.GetString("banner")};
            // An empty package id matches no row, so then all rows land in apps. Of several rows
            // for the running game the first with a name key stays, and later ones are dropped.
            if (!info.Is(self))
                apps.push_back(std::move(info));
            else if (!CanShowCurrentAppInfo())
                currentApp = std::move(info);
        }
        const Json& rule = all["resume_promotion"];
        resume_promotion = {.show = rule.GetBool("show"),
                            .freshman_delay = rule.GetInt("freshman_delay"),
                            .pause_delay = rule.GetInt("pause_delay"),
                            .interval = rule.GetInt("interval")};
        texture_url = all.GetString("texture_url");
        localize = all["localize"];
    });
}

std::vector<CrossPromotionSystem::AppInfo> CrossPromotionSystem::GetShowResumePromotionAppInfo() const {
    std::vector<AppInfo> shown;
    std::ranges::copy_if(apps, std::back_inserter(shown), &AppInfo::isInResume);
    // Only the copy is shuffled; apps keeps the sheet's order, which GetShowMoreGameAppInfo passes
    // on.
    Random::Looks().Shuffle(shown);
    return shown;
}
std::vector<CrossPromotionSystem::AppInfo> CrossPromotionSystem::GetShowMoreGameAppInfo() const {
    std::vector<AppInfo> shown;
    std::ranges::copy_if(apps, std::back_inserter(shown), [](const AppInfo& app) {
        return !app.bg.empty() && !app.icon.empty() && !app.banner.empty();
    });
    return shown;
}
std::string CrossPromotionSystem::UrlOf(std::string_view package, std::string AppInfo::* picture) const {
    // The picture is part of the search, so a row that lacks it is passed over for a later row of
    // the same package.
    const auto found =
        std::ranges::find_if(apps, [&](const AppInfo& app) { return app.Is(package) && !(app.*picture).empty(); });
    return found == apps.end() ? "" : Url(*found.*picture);
}
void CrossPromotionSystem::OpenCrossPromoteUrl(std::string_view package) const {
    const auto app = std::ranges::find_if(apps, [&](const AppInfo& one) { return one.Is(package); });
    if (app == apps.end()) return;
    // The event names the Android id even when the caller gave the iOS one.
    AnalyticsUtils::TrackEvent("click_promote_link", {{"label", "crosspromotion"}, {"promoteapp", app->android}});
    OpenPromotionUrl(*app);
}
std::string CrossPromotionSystem::GetLocalizedText(const std::string& langKey) {
    const Json& words = Instance().localize[langKey];
    const std::string& language = ScriptLocalization::Language();
    // From the exact language to the broad one: "pt-BR" tries "pt-BR", then "pt", then "en".
    for (const std::string& code : {language, language.substr(0, 2), std::string("en")})
        if (const Json* text = words.Find(code)) return text->ToText();
    return langKey;
}
void CrossPromotionSystem::OpenPromotionUrl(const AppInfo& app) {
    TarvoSdk::Instance().OpenPromoteUrl(app.android, app.promotion_url);
}
void CrossPromotionSystem::GetMoreGameApp(const std::string& package, const std::string& trackLabel) {
    AnalyticsUtils::TrackEvent("click_promote_link", {{"label", trackLabel}, {"promoteapp", package}});
    TarvoSdk::Instance().GetApp(package);
}

bool CrossPromotionSystem::CanShowResumePromotion() const {
    if (!resume_promotion.show) return false;
    // Though const, this writes: the first call with the promotion switched on sets FirstEnter and
    // says no, so freshman_delay runs from there. While show is false nothing is marked.
    if (!SaveUtils::HasKey(FirstEnter)) {
        Mark(FirstEnter);
        return false;
    }
    return IsPast(FirstEnter, resume_promotion.freshman_delay) && IsPast(LastPause, resume_promotion.pause_delay) &&
           IsPast(LastShow, resume_promotion.interval) && std::ranges::any_of(apps, &AppInfo::isInResume);
}

void CrossPromotionSystem::Install() {
    Templates::Add<VeskarUI_ResumePromotion>();
    Moments::Enter("pause", "other games", [] { Mark(LastPause); });
    Moments::Enter("resume", "other games", [] {
        // CanShowResumePromotion goes first, so that FirstEnter is set even while a request is
        // already waiting. The second check keeps a further resume from asking twice.
        if (!Instance().CanShowResumePromotion() || Popups::Waits("other games")) return;
        Popups::Ask("other games", [] {
            if (!Game::InAHomeArea()) return false; // islands have their own news
            const auto panel = UIManager::OpenUIPanel<VeskarUI_ResumePromotion>();
            // LastShow moves on only when the panel did open; otherwise the interval would be
            // spent on a promotion nobody saw.
            if (panel) Mark(LastShow);
            return bool(panel);
        });
    });
}
