#include "ui/PopupUIBase.h"
#include "engine/Screen.h"
#include "engine/Tween.h"
#include "ui/Parts.h"
#include "ui/UIManager.h"

namespace {
using Motion = Panel::Motion;

struct Pace {
    float show, hide;
    Motion from; // and back there
    Ease in, out;
};
// Slow ones come from below the screen and go deeper.
const Pace Paces[] = {
    {0, 0, {.scale = 0.86f, .alpha = 0.2f}, OutBack, InBack},
    {0.45f, 0.4f, {.scale = 0.001f}, OutBack, InBack},
    {0.5f, 0.5f, {.shift = {0, -1080}}, OutBack, InBack},
    {0.2f, 0.15f, {.alpha = 0}, InQuad, OutQuad},
    {0.25f, 0.15f, {.alpha = 0}, InQuad, OutQuad},
};
// An immediate panel is there at once for everybody but the eye.
constexpr float PopTime = 0.22f;
constexpr float DimTime = 0.18f;

void Move(Panel& panel, float seconds, Motion from, Motion to, Ease ease) {
    Tweens::Instance().KillOf(panel);
    panel.motion = from;
    Tweens::New(panel).Unscaled().Append(
        panel, seconds,
        [=](Panel& p, float t) {
            const auto between = [t](float a, float b) { return a + (b - a) * t; };
            p.motion = {between(from.scale, to.scale),
                        std::clamp(between(from.alpha, to.alpha), 0.f, 1.f),
                        {between(from.shift.x, to.shift.x), between(from.shift.y, to.shift.y)}};
        },
        ease);
}
} // namespace

void PopupUIBase::Awake() {
    size = {Screen::UIWidth(), Screen::UIHeight};
    // Wide enough for any window that the screen may become.
    const Rect all(size * 3);
    Widget& mask = Add("BgMaskContainer", Area());
    backdrop = mask.Add<Backdrop>("Backdrop", all, Skin::Veil);
    mask.Add<TouchArea>("BgMask", all).onClick = [this] {
        if (closedBeside) CloseBtnClickedEvent();
    };
    container = Add<Panel>("Container", Area());
}
void PopupUIBase::BuildAgain() {
    for (Object* part : GetObject().Children()) Scene::Instance().Destroy(*part);
    Awake();
    Call("InitPanel", &PopupUIBase::InitPanel);
    Call("OnRefresh", &PopupUIBase::OnRefresh);
}
void PopupUIBase::OnDestroy() {
    if (data) UIManager::Forget(*this);
}
void PopupUIBase::Call(const char* name, void (PopupUIBase::*hook)()) {
    Guarded(PrefabName() + "." + name, [&] { (this->*hook)(); });
}
void PopupUIBase::CloseBtnClickedEvent() {
    UIManager::Close(*this);
}
void PopupUIBase::SetTweenTime(UITweenSpeed to) {
    speed = to;
    if (to == UITweenSpeed::Custom) return;
    showTweenTime = Paces[std::size_t(to)].show;
    hideTweenTime = Paces[std::size_t(to)].hide;
}

void PopupUIBase::Dim() {
    Object& object = backdrop->GetObject();
    object.SetAlpha(0);
    Tweens::New(object).Unscaled().Append(object, DimTime, FadeTo(1));
}
Routine PopupUIBase::MoveIn() {
    container->motion = {};
    if (speed != UITweenSpeed::Custom && data->isShowUseTween) {
        const Pace& pace = Paces[std::size_t(speed)];
        Move(*container, speed == UITweenSpeed::Immediate ? PopTime : pace.show, pace.from, {}, pace.in);
    }
    if (data->isShowUseTween && showTweenTime > 0) co_await RealSeconds{showTweenTime};
}
Routine PopupUIBase::MoveOut() {
    if (data->isHideUseTween && hideTweenTime > 0) {
        if (speed != UITweenSpeed::Custom) {
            const Pace& pace = Paces[std::size_t(speed)];
            Move(*container, pace.hide, {}, pace.from, pace.out);
        }
        co_await RealSeconds{hideTweenTime};
    }
    co_await NextFrame{};
}

Rect PopupUIBase::AddWindow(Vec2 wanted, Look look, std::string title) {
    Rect window(std::min(wanted.x, size.x - 100), std::min(wanted.y, size.y - 120));
    window = window.Moved(0, -20);
    Container().Add<Pane>("Window", window, Skin::Style(Look::Window));
    const float length = Canvas::TextWidth(title, Skin::Heading);
    const float width = std::clamp(length + 140, std::min(440.f, window.Width() - 240), window.Width() - 240);
    Container().Add<Ribbon>("label_Title", {{0, window.Top() - 4}, {width, Ribbon::Height}}, look, std::move(title));
    constexpr float side = CloseButton::Side;
    const Vec2 corner{window.Right() - 20, window.Top() - 18};
    Container().Add<CloseButton>("btn_Close", {corner, {side, side}}).onClick = [this] { CloseBtnClickedEvent(); };
    Rect room = window.Inside(Skin::Padding);
    room.CutTop(64); // below the ribbon
    room.CutBottom(Skin::Style(Look::Window).lipHeight);
    return room;
}
