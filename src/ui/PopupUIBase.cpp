#include "ui/PopupUIBase.h"
#include "engine/Screen.h"
#include "engine/Sequence.h"
#include "engine/Time.h"
#include "ui/Parts.h"
#include "ui/UIManager.h"

namespace {
using Motion = Panel::Motion;

struct Pace {
    float show, hide;
    Motion from; // and back there
    Ease in, out;
};
// Slow ones come from below the screen.
const Pace Paces[] = {
    {0, 0, {.scale = 0.86f, .alpha = 0.2f}, OutBack, InBack},
    {0.45f, 0.4f, {.scale = 0.001f}, OutBack, InBack},
    {0.5f, 0.5f, {.shift = {0, -1080}}, OutBack, InBack},
    {0.2f, 0.15f, {.alpha = 0}, InQuad, OutQuad},
    {0.25f, 0.15f, {.alpha = 0}, InQuad, OutQuad},
};
// An immediate panel is there at once for everybody but the eye.
constexpr float PopTime = 0.22f;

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

// Where the player is in a panel: the pages that he has chosen, how far he has scrolled, what he is writing.
struct Whereabouts {
    std::vector<int> pages;
    std::vector<float> scrolled;
    std::vector<std::string> written;
};
struct Movables {
    std::vector<Ref<TabRow>> tabs;
    std::vector<Ref<ScrollView>> lists;
    std::vector<Ref<Field>> fields;
    explicit Movables(const Object& panel) {
        panel.AllInChildren(tabs, true);
        panel.AllInChildren(lists, true);
        panel.AllInChildren(fields, true);
    }
    Whereabouts Where() const {
        Whereabouts where;
        for (const auto& row : tabs) where.pages.push_back(row->Selected());
        for (const auto& list : lists) where.scrolled.push_back(list->Value());
        for (const auto& field : fields) where.written.push_back(field->Text());
        return where;
    }
    // What isn't there any more has no place to go back to.
    void Return(const Whereabouts& to) const {
        for (std::size_t i = 0; i < std::min(tabs.size(), to.pages.size()); ++i)
            if (to.pages[i] != tabs[i]->Selected() && to.pages[i] < int(tabs[i]->GetObject().Children().size()))
                tabs[i]->Select(to.pages[i]);
        for (std::size_t i = 0; i < std::min(lists.size(), to.scrolled.size()); ++i)
            if (to.scrolled[i] > 0) lists[i]->SetValue(to.scrolled[i]);
        for (std::size_t i = 0; i < std::min(fields.size(), to.written.size()); ++i)
            if (!to.written[i].empty()) fields[i]->SetText(to.written[i]);
    }
};
} // namespace

// Keeps touches from all that lies behind the panel, and darkens other panels there. A tap on it closes the panel, but
// not those of a hurried finger that has just opened it.
class PopupUIBase::Mask : public TouchArea {
public:
    float shade = 0;
    void OnEnable() override { opened = touched = Time::Instance().frame; }
    void Click() override {
        constexpr std::uint64_t hurry = 24, atMost = 60; // frames
        const std::uint64_t now = Time::Instance().frame, before = std::exchange(touched, now);
        if (now - before > hurry || now - opened > atMost) TouchArea::Click();
    }
    void Draw(const Brush& brush) override {
        if (shade > 0) brush.Fill(Area(), Skin::Veil.Faded(shade));
    }

private:
    std::uint64_t opened = 0, touched = 0;
};

void PopupUIBase::Awake() {
    size = {Screen::UIWidth(), Screen::UIHeight};
    // Wide enough for any window that the screen may become.
    Widget& behind = Add("BgMaskContainer", Area());
    mask = behind.Add<Mask>("BgMask", size * 3);
    mask->onClick = [this] {
        if (closedBeside) CloseBtnClickedEvent();
    };
    mask->onDrag = [](Vec2) {}; // whoever draws something along doesn't mean to close it
    container = Add<Panel>("Container", Area());
}
void PopupUIBase::BuildAgain() {
    const float shade = mask->shade;
    const Whereabouts where = Movables(GetObject()).Where();
    for (Object* part : GetObject().Children()) Scene::Instance().Destroy(*part);
    Awake();
    mask->shade = shade;
    Build();
    Refresh();
    Guarded(PrefabName() + ".Return", [&] { Movables(GetObject()).Return(where); });
}
void PopupUIBase::Refresh() {
    if (look) Guarded(PrefabName() + ".Data", look);
    Call("OnRefresh", &PopupUIBase::OnRefresh);
}
void PopupUIBase::Build() {
    if (look) Guarded(PrefabName() + ".Data", look);
    Call("InitPanel", &PopupUIBase::InitPanel);
    std::vector<Ref<TabRow>> tabs;
    GetObject().AllInChildren(tabs, true);
    for (const Ref<TabRow>& row : tabs) Guarded(PrefabName() + ".TabRow", [&] { row->Open(); });
}
void PopupUIBase::OnDestroy() {
    if (built) UIManager::Instance().Forget(*this);
}
void PopupUIBase::Call(const char* name, void (PopupUIBase::*hook)()) {
    Guarded(PrefabName() + "." + name, [&] { (this->*hook)(); });
}
void PopupUIBase::Shade(bool covers) {
    // Over the ordinary veil, this much of another one makes the deep one.
    constexpr float deeper = 1 - (1 - Skin::DeepVeil.a) / (1 - Skin::Veil.a);
    const float wanted = covers ? 1 : deepVeil ? deeper / Skin::Veil.a : 0;
    mask->shade += std::clamp(wanted - mask->shade, -0.1f, 0.1f);
}
void PopupUIBase::CloseBtnClickedEvent() {
    UIManager::CloseUIPanel(*this);
}

Routine PopupUIBase::ShowPopupTween() {
    container->motion = {};
    if (speed == UITweenSpeed::Custom || !request.isShowUseTween) co_return;
    const Pace& pace = Paces[std::size_t(speed)];
    Move(*container, speed == UITweenSpeed::Immediate ? PopTime : pace.show, pace.from, {}, pace.in);
    if (pace.show > 0) co_await RealSeconds{pace.show};
}
Routine PopupUIBase::HidePopupTween() {
    if (speed == UITweenSpeed::Custom || !request.isHideUseTween) co_return;
    const Pace& pace = Paces[std::size_t(speed)];
    if (pace.hide <= 0) co_return;
    constexpr float deeper = 1.8f; // than it came from
    Motion to = pace.from;
    to.shift.y *= deeper;
    Move(*container, pace.hide, {}, to, pace.out);
    co_await RealSeconds{pace.hide};
}

Rect PopupUIBase::AddWindow(Vec2 wanted, Look look, std::string title) {
    const Rect window(std::min(wanted.x * Skin::Widening(), size.x - 100), std::min(wanted.y, size.y - 120));
    return AddWindowAt(window.Moved(0, -20), look, std::move(title));
}
Rect PopupUIBase::AddWindowAt(const Rect& window, Look look, std::string title, bool hasCross) {
    Container().Add<Pane>("Window", window, Skin::Style(Look::Window));
    const float length = Canvas::TextWidth(title, Skin::Heading);
    const float width = std::clamp(length + 140, std::min(440.f, window.Width() - 240), window.Width() - 240);
    Container().Add<Ribbon>("label_Title", {{0, window.Top() - 4}, {width, Ribbon::Height}}, look, std::move(title));
    constexpr float side = CloseButton::Side;
    constexpr float counters = 96; // come over the panel while something flies to them
    const Vec2 corner{window.Right() - 20, std::min(window.Top() - 18, Screen::UIHeight / 2 - counters - side / 2)};
    if (hasCross) {
        constexpr float thumb = 150; // what lies in the window comes above it
        TouchArea& around = Container().Add<TouchArea>("aroundClose", {corner, {thumb, thumb}});
        CloseButton& cross = Container().Add<CloseButton>("btn_Close", {corner, {side, side}});
        cross.onClick = [this] { CloseBtnClickedEvent(); };
        around.onClick = [&cross] { cross.Click(); };
        around.wantsThought = true;
    }
    Rect room = window.Inside(Skin::Padding);
    room.CutTop(64); // below the ribbon
    room.CutBottom(Skin::Style(Look::Window).lipHeight);
    return room;
}
