/*
 * Builds the loading screen in steps: Awake lays out the line for developers, ShowName adds the
 * logo and the caption, and ShowPlayer adds the id, the version and what the region calls for.
 * TryShowDebugLoadText writes into the label that Awake made, so it has to come after it.
 */
#include "game/UIPanel_GameLoaderProgress.h"
#include "bridge/GameUtil.h"
#include "bridge/Region.h"
#include "foundation/Terms.h"
#include "game/StartUp.h"
#include "hud/UIPanel_Settings.h"
#include "persistence/Prefs.h"
#include "ui/LanguageObjects.h"

void UIPanel_GameLoaderProgress::Awake() {
    LoadingScreen::Awake();
    m_debugLoadText = Add<Label>("m_debugLoadText", {{0, -330}, {size.x - 200, 40}}, "", Skin::OverMap(Skin::Note));
}
void UIPanel_GameLoaderProgress::ShowName() {
    Add<GameLoadingIconLocalize>("logo", Rect(240, 240));
    SetText(Say("screen.loading"));
}
void UIPanel_GameLoaderProgress::ShowPlayer() {
    // The ids stand in for each other: "last_firebase_id" comes first, then "last_server_uid",
    // then "uid".
    const std::string known = SaveUtils::GetString("last_server_uid", PlayerDataPrefs::Instance().GetString("uid"));
    constexpr std::size_t enough = 8; // to tell the support; all of it stands in the settings
    Rect foot = Area().Inside(Skin::Edge, 14).AtBottom(34);
    const auto add = [&](const char* name, const std::string& words, TextStyle::Align align) {
        Add<Label>(name, foot, words, Skin::Dark(Skin::Tiny, align, Skin::Faint)); // on the clouds
    };
    add("userIdLabel", SaveUtils::GetString("last_firebase_id", known).substr(0, enough), TextStyle::Align::Left);
    add("appVersionLabel", GameUtil::GetAppVersionLabel(), TextStyle::Align::Right);
    if (ServerlessConnect::IsCN()) {
        constexpr float side = 132;
        UIPanel_AgeReminder::AddBadge(*this);
        const Rect corner = Area().Inside(Skin::Edge).AtTop(side).AtRight(side);
        // Moved left by its own width and a gap, which leaves the corner itself to the age badge.
        Add<Sprite>("tipsSprite", corner.Moved(-side - Skin::Tabs, 0), "icon_HealthTips");
        // The button to the support below is for the other regions.
        return;
    }
    Add<RoundButton>("m_customerService", Area().Inside(Skin::Edge).AtTop(104).AtRight(104), "icon_Mail").onClick =
        UIPanel_Settings::ContactUsAction;
}
void UIPanel_GameLoaderProgress::TryShowDebugLoadText(const std::string& step) {
    if (GameUtil::IsDebugVersion()) m_debugLoadText->caption.text = "Loading: " + step;
}
