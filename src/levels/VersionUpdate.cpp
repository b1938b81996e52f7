#include "levels/VersionUpdate.h"
#include "bridge/GameUtil.h"
#include "definitions/Remote.h"
#include "foundation/Terms.h"
#include "ui/Messages.h"
#include "ui/Popups.h"

bool VersionUpdate::IsNewer(std::string_view there, std::string_view here) {
    const auto theirs = Text::Split(there, '.'), ours = Text::Split(here, '.');
    if (theirs.size() != ours.size()) return false;
    for (std::size_t i = 0; i < ours.size(); ++i) {
        const auto their = Text::ToWhole<int>(theirs[i]), our = Text::ToWhole<int>(ours[i]);
        if (their && our && *their != *our) return *their > *our;
    }
    return false;
}

void VersionUpdate::CheckNewVersion() {
    if (!IsNewer(RemoteConfig::GetText("latest_version"), GameUtil::GetVersion())) return;
    Popups::Ask("notices", [] {
        const auto say = [](const char* what) {
            return ScriptLocalization::Get(std::string("window.forced.update.") + what);
        };
        UIPanel_EasyPopup::Open({.title = say("force.title"),
                                 .content = say("force.message"),
                                 .funcAction =
                                     [] {
                                         TarvoSdk& sdk = TarvoSdk::Instance();
                                         sdk.GetApp(sdk.GetConfig(TarvoSdk::Config::PackageID));
                                     },
                                 .btnText = say("btn.update")});
    });
}
