#include "ui/UIPanel_Loading.h"
#include "engine/Screen.h"
#include "engine/Tween.h"
#include "ui/UIManager.h"

namespace {
constexpr float FadeTime = 0.35f;
PerRun<Ref<UIPanel_Loading>> up;
} // namespace

void UIPanel_Loading::ShowLoadTransition(std::string text) {
    if (*up) return;
    const Rect all(Screen::UIWidth(), Screen::UIHeight);
    *up = Widget::Make<UIPanel_Loading>(UIManager::GetUIParent(UILayer::MostTop), "UIPanel_Loading", all,
                                        std::move(text));
}
void UIPanel_Loading::SetProgress(float share, std::string text) {
    if (!*up) return;
    (*up)->LoadTransitionProgressBar->Show(true);
    (*up)->LoadTransitionProgressBar->Set(share, std::move(text));
}
void UIPanel_Loading::HideLoadTransition() {
    const Ref<UIPanel_Loading> panel = std::exchange(*up, nullptr);
    if (!panel) return;
    panel->GetObject().Find("mask")->Get<TouchArea>()->SetEnabled(false);
    Tweens::New(*panel)
        .Unscaled()
        .Append(*panel, FadeTime, [](UIPanel_Loading& p, float t) { p.motion.alpha = 1 - t; })
        .OnEnd([panel] { Scene::Instance().Destroy(panel->GetObject()); });
}

void UIPanel_Loading::Awake() {
    Add<TouchArea>("mask", size * 3);
    Add<Sprite>("picture", {{0, 110}, {360, 360}}, "Sea_Boat");
    Add<Label>("LoadTransitionLabel", {{0, -150}, {size.x - 200, 60}}, text, Skin::OverMap(Skin::Heading));
    LoadTransitionProgressBar = Add<ProgressBar>("LoadTransitionProgressBar", {{0, -250}, {700, 44}});
    LoadTransitionProgressBar->Show(false);
}
void UIPanel_Loading::Draw(const Brush& brush) {
    brush.Fill(size * 3, Rgb(0x35B4D6));
}
