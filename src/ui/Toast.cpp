#include "ui/Toast.h"
#include "engine/Input.h"
#include "engine/Screen.h"
#include "engine/Tween.h"
#include "ui/Parts.h"

namespace {
constexpr float RiseTime = 1.25f, FadeTime = 0.55f, Rise = 100;
constexpr Colour Colours[] = {Rgb(0xABE7FF), Rgb(0x5EFF8C), Rgb(0xAB0008), Rgb(0xFFEB04)};

// Where a tip comes up. What a finger holds, and what is shown around it, stays free: that may be what the tip is
// about.
float Height() {
    const Input& input = Input::Instance();
    if (!input.mouseDown && input.touches.empty()) return -50;
    const PixelPoint finger = input.touches.empty() ? input.mouse : input.touches.front().position;
    return Screen::ToUI(finger).y > -0.2f ? -350 : 280;
}

class ScreenTip : public Label {
public:
    explicit ScreenTip(Colour colour) : colour(colour) {}
    void Draw(const Brush& brush) override {
        // Red is dark, the others are bright: each lies on what it can be read on.
        const Look plate = colour == Colours[std::size_t(InfoTextColorID::Red)] ? Look::Bubble : Look::Tip;
        const Vec2 words = Extent();
        brush.Box(Skin::Style(plate), Area().Middle(words.x + 80, words.y + 36));
        Label::Draw(brush);
    }

private:
    Colour colour;
};
} // namespace

void Toast::ShowScreenTipFlyTip(std::string text, InfoTextColorID colour, UILayer layer) {
    const Colour ink = Colours[std::min(std::size_t(colour), std::size(Colours) - 1)];
    const Rect place{{0, Height()}, {Screen::UIWidth() - 240, 0}};
    ScreenTip& tip = Widget::Make<ScreenTip>(UIManager::GetUIParent(layer), "ScreenTip", place, ink);
    tip.caption = {std::move(text), Skin::Dark(Skin::Value, TextStyle::Align::Centre, ink)};
    Object& object = tip.GetObject();
    Tweens::New(object)
        .Unscaled()
        .Append(object, RiseTime, MoveTo(object.Local().position + Vec3(0, Rise)))
        .Append(object, FadeTime, FadeTo(0))
        .OnEnd([&object] { Scene::Instance().Destroy(object); });
}
