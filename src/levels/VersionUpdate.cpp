/*
 * Compares dotted version numbers and leads the player to the store when there is a newer game.
 * CheckNewVersion takes the server's latest version and queues a notice, whose button ends in
 * OpenStore. ForceUpdateVersion goes by the stricter reading of CompareLargeLocalVersion and also
 * stops saving.
 */
#include "levels/VersionUpdate.h"
#include "bridge/GameUtil.h"
#include "definitions/Remote.h"
#include "foundation/Terms.h"
#include "persistence/Prefs.h"
#include "ui/Messages.h"
#include "ui/Popups.h"
#include "ui/UIManager.h"

// The first pair of parts that differs decides, from left to right: for 2.0.9 against 2.1.0 that
// is 0 against 1, so the 9 no longer matters. A pair in which either part is no whole number is
// passed over, and equal versions give false.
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
    if (IsNewer(RemoteConfig::GetText("latest_version"), GameUtil::GetVersion()))
        Popups::Ask("notices", [] { return UIManager::OpenUIPanel<UIPanel_VersionUpdate>({}, UILayer::PopupNear); });
}

void VersionUpdate::OpenStore() {
    TarvoSdk& sdk = TarvoSdk::Instance();
    sdk.GetApp(sdk.GetConfig(TarvoSdk::Config::PackageID));
}

bool VersionUpdate::CompareLargeLocalVersion(std::string_view version, bool equal) {
    const auto parts = [](std::string_view text) {
        std::vector<int> numbers;
        // An empty text stays an empty list, which below never counts as newer or equal. A part
        // that is no number becomes 0.
        if (!text.empty())
            for (const auto part : Text::Split(text, '.')) numbers.push_back(Text::ToWhole<int>(part).value_or(0));
        return numbers;
    };
    const std::vector<int> theirs = parts(version), ours = parts(GameUtil::GetVersion());
    return !theirs.empty() && !ours.empty() && (theirs > ours || (equal && theirs == ours));
}
bool VersionUpdate::ForceUpdateVersion(std::string_view version) {
    if (!CompareLargeLocalVersion(version)) return false;
    UIPanel_EasyPopup::OpenForceUpdateVersion(
        Say("Script/Dialog_Update_NewVersion_Title"),
        Say("Script/Dialog_Update_NewVersion_Text", Say("Script/Dialog_Update_NewVersion_GoogleStore")),
        Say("Script/Dialog_Update_NewVersion_Button"), OpenStore);
    // From here on the session's progress isn't kept.
    PlayerDataPrefs::Instance().MakeErrorNoToSave();
    return true;
}

void UIPanel_VersionUpdate::InitPanel() {
    AddMessage({.title = Say("window.forced.update.force.title"),
                .text = Say("window.forced.update.force.message"),
                .look = Look::Sky,
                .picture = "icon_Paint"});
    AddAnswer("btn", Look::Leaf, Say("window.forced.update.btn.update"), VersionUpdate::OpenStore);
}
