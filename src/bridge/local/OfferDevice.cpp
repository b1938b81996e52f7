/*
 * Answers for the device: facts such as version, country and remote values, controls such as
 * clipboard and waiting sign, and pages, which appear as dialogs. Most facts come from
 * ServiceSettings, so a setting can change them while the game runs. Links pass through ShowLink,
 * which decides whether they are shown, and then ShowPage, which decides whether they may also be
 * opened.
 */
#include "bridge/BuildSettings.h"
#include "bridge/GameUtil.h"
#include "bridge/local/LocalServices.h"
#include "bridge/local/Offers.h"
#include "bridge/local/ServiceMemory.h"
#include "bridge/local/ServiceSettings.h"
#include "bridge/TarvoSdkBase.h"
#include "engine/ContentFiles.h"
#include "engine/RunSettings.h"
#include "foundation/Guid.h"
#include "foundation/Terms.h"
#include <SDL2/SDL.h>

namespace {
// A name that this device keeps for ever.
std::string DeviceID() {
    // Made at the first request and kept; later requests find it in ServiceMemory.
    if (ServiceMemory::Get("id").IsNullOrEmpty()) ServiceMemory::Keep("id", NewGuid());
    return ServiceMemory::Get("id").ToText();
}
std::string GetConfig(int id) {
    switch (TarvoSdk::Config(id)) {
    case TarvoSdk::Config::Version:
        // A developer's run reports the debug version, whatever the setting says.
        return RunSettings::Instance().developer ? GameUtil::DebugVersion : ServiceSettings::Get("version");
    case TarvoSdk::Config::PackageID:
        return ServiceSettings::Get("package");
    case TarvoSdk::Config::UserID:
        return DeviceID();
    }
    // An id that the switch doesn't know gets an empty text, not an error.
    return "";
}

// The file is read once, at first use. Without it the values stay empty, and GetRemoteValue then
// has only the settings to go by.
struct ShippedValues : Singleton<ShippedValues> {
    Json all;
    ShippedValues() {
        const std::string file = "shop/remote.json";
        // With an error code exists() reports trouble as false and doesn't throw.
        std::error_code error;
        if (std::filesystem::exists(RunSettings::Instance().content / file, error))
            Guarded("remote values", [&] { all = ContentFiles::Read(file); });
    }
};

// Only secure addresses leave the game, and only when the settings allow it.
void ShowPage(LocalServices& services, const std::string& title, const std::string& text) {
    AddLine("device.log", "page " + text);
    // Both conditions must hold. Anything else, such as a letter or the name of a package, is
    // shown as text with just the OK button.
    const bool opens = ServiceSettings::Get("browser") == "true" && text.starts_with("https://");
    ServiceQuestion page{.title = title, .text = text, .choices = {Say("common.button.ok")}};
    // Opening goes to the front and becomes choice 0, which is otherwise OK. That is why the
    // answer has to ask for opens as well.
    if (opens) page.choices.insert(page.choices.begin(), Say("service.page.open"));
    // The answer can come long after this function has returned, so it holds copies.
    page.answer = [=](int choice) {
        if (opens && choice == 0) SDL_OpenURL(text.c_str());
    };
    services.Ask("", std::move(page));
}
void ShowLink(LocalServices& services, const std::string& title, const std::string& link) {
    const std::string address = BuildSettings::Get("feedback_address");
    // The question mark closes the address, so one that merely begins like ours does not match.
    // Without a configured address no letter passes.
    const bool isToUs = !address.empty() && link.starts_with("mailto:" + address + "?"); // a letter to nobody else
    if (isToUs || GameUtil::IsPageOrStore(link)) return ShowPage(services, title, link);
    // At most 40 characters go into the log, however long the link is.
    Log::Warning("Only pages and stores are opened, not " + link.substr(0, 40));
}

// ---- What it offers

void OfferFacts(LocalServices& services) {
    services.Offer("getConfig", GetConfig);
    services.Offer("getLocation", [] { return ServiceSettings::Get("country"); });
    services.Offer("getPlatform", [] { return "android"; });
    services.Offer("isCNProviderPlatform", [] { return ServiceSettings::Get("channel"); });
    services.Offer("getPushToken", [] { return ServiceSettings::Get("pushtoken"); });
    services.Offer("checkAppInstalled", [](const std::string& package) {
        const std::string installed = ServiceSettings::Get("installed");
        const auto all = Text::Split(installed, ',');
        // An empty name is refused first, as it would match an empty piece of the list.
        return !package.empty() && Contains(all, package);
    });
    // Both give the value as text, the one for whole numbers too.
    for (const char* operation : {"getRemoteConfigString", "getRemoteConfigInt"})
        services.Offer(operation, GetRemoteValue);
    services.Offer("getRemoteConfigBoolean", [](const std::string& key) { return Text::IsTrue(GetRemoteValue(key)); });
}
void OfferControls(LocalServices& services) {
    services.Offer("copyText", [](const std::string& text) {
        // SDL's clipboard belongs to its video part, which may not have been started.
        if (SDL_WasInit(SDL_INIT_VIDEO)) SDL_SetClipboardText(text.c_str());
    });
    services.Offer("vibrate", [](const std::string& cue) { AddLine("device.log", "vibrate " + cue); });
    services.Offer("showProgressBar", [] { ShowWaiting(true); });
    services.Offer("hideProgressBar", [] { ShowWaiting(false); });
    // These do nothing, but they have to be entered: Call throws for a name that it doesn't know.
    services.Offer("onStart", [] {});
    services.Offer("onStop", [] {});
    services.Offer("onDestroy", [] {});
    // Ends at once, while onQuit asks the player first.
    services.Offer("onKill", [] { TarvoSdk::OnEnd->Raise(); });
    services.Offer("onQuit", [&services] {
        services.Ask("", {.title = Say("Script/Android_BackExitConfirm_Header2"),
                          .text = Say("Script/Android_BackExitConfirm_Body2"),
                          .choices = {Say("Script/Button_Exit"), Say("Script/Button_Cancel")},
                          .answer = [](int choice) {
                              if (choice == 0) TarvoSdk::OnEnd->Raise();
                          }});
    });
}
void OfferPages(LocalServices& services) {
    services.Offer("displayUrl", [&services](const std::string& title, const std::string& address) {
        ShowLink(services, title, address);
    });
    services.Offer("openUrl", [&services](const std::string& address) {
        ShowLink(services, Say("common.message.message"), address);
    });
    services.Offer("openPromoteUrl", [&services](const std::string& package, const std::string& address) {
        ShowLink(services, package, address);
    });
    // The name of the package goes straight to ShowPage, past the check in ShowLink.
    services.Offer(
        "getApp", [&services](const std::string& package) { ShowPage(services, Say("service.store.title"), package); });
    for (const char* operation : {"rate", "inAppReview"})
        services.Offer(operation,
                       [&services] { ShowPage(services, Say("service.store.title"), Say("service.rate.text")); });
    services.Offer("showUserAgreementDialog",
                   [&services] { ShowPage(services, Say("service.agreement.title"), Say("service.agreement.text")); });
    services.Offer("showPrivacyDialog",
                   [&services] { ShowPage(services, Say("screen.settings.privacy"), Say("service.privacy.text")); });
    // Success is told to the game and a failure is shown to the player. Cancelling (choice 1)
    // leads to nothing, and the game gets no message about it.
    services.Offer("shareOnFacebook", [&services](const std::string& tag) {
        services.Ask("sharing", {.title = Say("window.button.fbshare"),
                                 .text = Say("service.share.text"),
                                 .choices = {Say("window.button.fbshare"), Say("common.button.cancel")},
                                 .answer = [&services, tag](int choice) {
                                     if (choice == 0) services.Say("onShareSuccess", tag);
                                     if (choice == LocalServices::Failed)
                                         ShowPage(services, Say("window.button.fbshare"),
                                                  Say("window.account.unboundfailed"));
                                 }});
    });
}
} // namespace

void OfferDevice(LocalServices& services) {
    OfferFacts(services);
    OfferControls(services);
    OfferPages(services);
}

std::string GetRemoteValue(const std::string& key) {
    // A setting named "remote." plus the key wins over the shipped value. An empty setting counts
    // as none, so it can't blank out a shipped value.
    const std::string set = ServiceSettings::Get("remote." + key);
    const Json& shipped = ShippedValues::Instance().all[key];
    // Text goes out as it is, because Write would put it in quotes. Other values are written as
    // JSON: the number 5 becomes "5", and a list keeps its brackets.
    return !set.empty() ? set : shipped.IsNull() ? "" : shipped.IsText() ? shipped.ToText() : shipped.Write();
}
