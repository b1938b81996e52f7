#include "ui/UIPanel_Loading.h"
#include "engine/Screen.h"
#include "engine/Text.h"
#include "foundation/NumberText.h"
#include "ui/UIManager.h"

namespace {
const PerRun<Ref<UIPanel_Loading>> up;
} // namespace

void UIPanel_Loading::ShowLoadTransition(const std::string& text) {
    if (*up) return;
    const Rect all(Screen::UIWidth(), Screen::UIHeight);
    *up = Widget::Make<UIPanel_Loading>(UIManager::GetUIParent(UILayer::MostTop), "UIPanel_Loading", all,
                                        Text::Replace(text, "…", ""));
    (*up)->m_loadProgressBar->Show(false);
}
void UIPanel_Loading::SetScreenTransitionProgress(float share) {
    if (!*up) return;
    (*up)->m_loadProgressBar->Show(true);
    (*up)->SetProgress(share, NumberText::Percent(int(std::ceil(share * 100))));
}
void UIPanel_Loading::HideLoadTransition() {
    if (const Ref<UIPanel_Loading> panel = std::exchange(*up, nullptr)) panel->Leave();
}
