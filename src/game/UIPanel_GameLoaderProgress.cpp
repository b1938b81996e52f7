#include "game/UIPanel_GameLoaderProgress.h"
#include "bridge/GameUtil.h"
#include "bridge/Region.h"
#include "foundation/Terms.h"
#include "game/StartUp.h"
#include "persistence/Prefs.h"
#include "ui/LanguageObjects.h"

void UIPanel_GameLoaderProgress::Awake() {
    LoadingScreen::Awake();
    m_debugLoadText = Add<Label>("m_debugLoadText", {{0, -330}, {size.x - 200, 40}}, "", Skin::OverMap(Skin::Note));
}
void UIPanel_GameLoaderProgress::ShowName() {
    Add<GameLoadingIconLocalize>("logo", Rect(240, 240));
    SetText(ScriptLocalization::Get("screen.loading"));
}
void UIPanel_GameLoaderProgress::ShowPlayer() {
    const std::string known = SaveUtils::GetString("last_server_uid", PlayerDataPrefs::Instance().GetString("uid"));
    Rect foot = Area().Inside(Skin::Edge).AtBottom(40);
    Add<Label>("userIdLabel", foot.CutLeft(foot.Width() / 2), SaveUtils::GetString("last_firebase_id", known),
               Skin::OverMap(Skin::Note, TextStyle::Align::Left));
    Add<Label>("appVersionLabel", foot, GameUtil::GetVersion(), Skin::OverMap(Skin::Note, TextStyle::Align::Right));
    if (ServerlessConnect::IsCN()) return UIPanel_AgeReminder::AddBadge(*this);
    Add<RoundButton>("m_customerService", Area().Inside(Skin::Edge).AtTop(104).AtRight(104), "icon_Mail").onClick = [] {
        TarvoSdk::Instance().AppFeedback();
    };
}
void UIPanel_GameLoaderProgress::TryShowDebugLoadText(const std::string& step) {
    if (GameUtil::IsDebugVersion()) m_debugLoadText->caption.text = "Loading: " + step;
}
