#include "ui/UIPanel_Loading.h"
#include "engine/Screen.h"
#include "engine/Text.h"
#include "foundation/NumberText.h"
#include "ui/UIManager.h"

namespace {
const PerRun<Ref<UIPanel_Loading>> up;
} // namespace

void UIPanel_Loading::ShowScreenTransition(const std::string& text) {
    if (*up) return;
    const Rect all(Screen::UIWidth(), Screen::UIHeight);
    *up = Widget::Make<UIPanel_Loading>(UIManager::GetUIParent(UILayer::MostTop), "UIPanel_Loading", all,
                                        Text::Replace(text, "…", ""));
}
void UIPanel_Loading::SetScreenTransitionProgress(float share) {
    constexpr float whole = 0.001f; // 0.3 is a little more than that
    if (*up) (*up)->SetProgress(share, NumberText::Percent(int(std::ceil(share * 100 - whole))));
}
void UIPanel_Loading::HideScreenTransition() {
    if (const Ref<UIPanel_Loading> panel = std::exchange(*up, nullptr)) panel->Leave();
}
