#include "hud/UIPanel_PellimarMainPanel.h"
#include "board/InputManager.h"
#include "board/MasterObjectMover.h"
#include "engine/ObjectTweens.h"
#include "engine/Screen.h"
#include "engine/Time.h"
#include "foundation/Game.h"
#include "foundation/Terms.h"
#include "motion/FlyTargets.h"
#include "ui/GuiManager.h"

namespace {
PerRun<Ref<UIPanel_PellimarMainPanel>> current;

constexpr float NarrowScale = 0.86f;
constexpr float Main = 132, Small = 112, Corner = 84; // round buttons: in the lower rows, above, beside the counters

// How what hangs in a place follows each other.
struct Line {
    float x, y; // the corner in which it begins: -1 left or below, 1 right or above
    bool isColumn;
    float gap;
    float from;      // the corner's distance from the edge, up or down
    float thickness; // of a row, or of one of several columns
};
constexpr Line lines[] = {
    {-1, 1, false, 20, 8, 102},    // UpperLeft
    {1, 1, false, 42, 16, 84},     // UpperRight
    {1, 1, true, 54, 146, Small},  // Right
    {1, -1, false, 22, 54, Main},  // LowerRight
    {-1, -1, false, 22, 54, Main}, // LowerLeft
    {-1, 1, true, 16, 140, 322},   // Left
};
static_assert(std::size(lines) == std::size_t(MainScreen::Place::Count));

constexpr int SoldMeanwhile = MainScreen::Sales / MainScreen::Events;
// 1: what is played for some days, 2: what is sold meanwhile, 3: what is there tomorrow too.
int KindOf(const MainScreen::Icon& icon) {
    return icon.rank / MainScreen::Events;
}
} // namespace

Ref<UIPanel_PellimarMainPanel> UIPanel_PellimarMainPanel::Current() {
    return *current;
}
void UIPanel_PellimarMainPanel::Awake() {
    *current = this;
    ScriptLocalization::OnLanguageChanged->Connect(*this, [this] { ShowMainPanel_ForLevelOrHome(); });
}

void UIPanel_PellimarMainPanel::SetGaussianBlur(bool use, float seconds) {
    constexpr float quickest = 0.35f;
    if (isWaitSetAlpha) return;
    ghost = use; // no finger finds what isn't seen
    ObjectTweens::Start(GetObject(), {.kind = NamedTween::Kind::FadeTo,
                                      .name = "main screen",
                                      .seconds = std::max(quickest, seconds),
                                      .amount = {use ? 0.f : 1.f, 0}});
}
void UIPanel_PellimarMainPanel::SetAlpha(bool visible) {
    isWaitSetAlpha = !visible;
    ghost = false;
    ObjectTweens::Stop(GetObject(), "main screen");
    GetObject().SetAlpha(visible ? 1 : 0);
}

// ---- What hangs there

void UIPanel_PellimarMainPanel::ShowMainPanel_ForLevelOrHome() {
    width = Screen::UIWidth();
    Put(Rect(width, Screen::UIHeight));
    for (std::size_t i = 0; i < places.size(); ++i) {
        for (const Hung& hung : places[i])
            if (hung.widget) Scene::Instance().DestroyNow(hung.widget->GetObject());
        places[i].clear();
        for (const MainScreen::Icon* icon : MainScreen::IconsOf(Place(i)))
            if (icon->area & MainScreen::CurrentArea()) places[i].push_back({.icon = icon});
    }
    if (shelf) Scene::Instance().DestroyNow(shelf->GetObject());
    shelf = Add<IconShelf>("more", IconShelf::Size);
    PageRefresh();
}
Ref<Widget> UIPanel_PellimarMainPanel::Make(const MainScreen::Icon& icon) {
    Ref<Widget> made;
    Guarded("The icon " + icon.name, [&] {
        if (icon.make) {
            made = icon.make(*this, icon.name);
            if (const Ref<TouchArea> touched = made.As<TouchArea>(); touched && !touched->onClick)
                touched->onClick = [tap = icon.tap] { tap(); };
            if (const auto button = made.As<RoundButton>())
                if (const std::string word = MainScreen::WordOf(icon); !word.empty()) button->caption.text = word;
            return;
        }
        float side = Main;
        if (icon.place == Place::UpperRight)
            side = Corner;
        else if (icon.place == Place::Right || icon.title.empty())
            side = Small;
        RoundButton& button = Add<RoundButton>(icon.name, {side, side}, icon.icon, MainScreen::NameOf(icon));
        button.onClick = [tap = icon.tap] { tap(); };
        made = button;
    });
    if (made) FlyTargets::Set(icon.name, *made);
    return made;
}

void UIPanel_PellimarMainPanel::PageRefresh() {
    bool changed = false;
    for (std::size_t i = 0; i < places.size(); ++i) {
        // The two lower rows share one line, and the left one gives way.
        changed = changed && Place(i) == Place::LowerLeft;
        for (Hung& hung : places[i]) changed = RefreshOne(hung) || changed;
        if (changed) Arrange(Place(i));
    }
    shelf->SetWaiting(int(std::ranges::count_if(places[std::size_t(Place::Right)], [](const Hung& hung) {
        return hung.isOpen && hung.isFolded && hung.isWaiting;
    })));
}
// Gives whether the others have to move: it came or went, or its turn to be in sight.
bool UIPanel_PellimarMainPanel::RefreshOne(Hung& hung) {
    const MainScreen::Icon& icon = *hung.icon;
    const bool was = hung.isOpen;
    hung.isOpen = MainScreen::IsOpen(icon);
    if (hung.isOpen && !hung.widget) hung.widget = Make(icon);
    hung.isOpen = hung.isOpen && hung.widget;
    if (hung.widget) hung.widget->Show(hung.isOpen);
    if (!hung.isOpen) return was;

    Widget& widget = *hung.widget;
    const std::string waiting = PipManager::Text(icon.name);
    if (!hung.dot && !waiting.empty()) {
        const float below = icon.place == Place::Right ? 16 : 4; // the time of the icon above it
        const Vec2 at = icon.make ? widget.size * 0.5f - Vec2{6, below} : widget.size * 0.37f;
        hung.dot = widget.Add<Dot>("dot", {at, {Dot::Side, Dot::Side}}, "");
    }
    if (hung.dot) hung.dot->Set(waiting);
    const bool isWaiting = !waiting.empty();
    const bool changed = std::exchange(hung.isWaiting, isWaiting) != isWaiting && icon.place == Place::Right;

    std::optional<DateTime> ends;
    if (icon.ends) Guarded("The icon " + icon.name, [&] { ends = icon.ends(); });
    // Where no time runs any more, what comes and goes may lie ready.
    const bool isReady = icon.place == Place::Right && icon.ends && !ends && isWaiting;
    const Ref<RoundButton> button = hung.widget.As<RoundButton>();
    if (button && icon.count) button->SetClock(icon.count());
    if (button && (ends != hung.ends || isReady != hung.isReady)) {
        hung.ends = ends;
        hung.isReady = isReady;
        Countdown::On(*button,
                      {.end = ends.value_or(DateTime()), .form = MainScreen::TimeLeft, .atEnd = MainScreen::Refresh},
                      &RoundButton::SetClock);
        if (isReady) button->SetClock(Say("UI/Btn/CanCollect"));
    }
    return !was || changed;
}

// What comes and goes has one column: the lowest ranks are in sight, the others lie on the shelf. What has something to
// take stands before its own kind, and before all of the next one.
void UIPanel_PellimarMainPanel::Fold(float length) {
    const float gap = lines[std::size_t(Place::Right)].gap;
    std::vector<Hung*> open;
    for (Hung& hung : places[std::size_t(Place::Right)])
        if (hung.isOpen) open.push_back(&hung);
    std::ranges::stable_sort(
        open, {}, [](const Hung* hung) { return std::pair(KindOf(*hung->icon) - hung->isWaiting, !hung->isWaiting); });
    float all = -gap;
    bool hasSale = false;
    for (Hung* hung : open) {
        hung->isFolded = KindOf(*hung->icon) == SoldMeanwhile && std::exchange(hasSale, true);
        if (!hung->isFolded) all += hung->widget->size.y + gap;
    }
    if (all > length || std::ranges::any_of(open, &Hung::isFolded)) length -= IconShelf::Size.y;
    float along = 0;
    for (Hung* hung : open) {
        if (hung->isFolded) continue;
        along += hung->widget->size.y;
        hung->isFolded = along > length;
        along += gap;
    }
}

// From the corner on. What finds no room begins the next row; what comes and goes lies on the shelf then.
void UIPanel_PellimarMainPanel::Arrange(Place place) {
    const Line& line = lines[std::size_t(place)];
    const bool isAbove = place == Place::UpperLeft || place == Place::UpperRight;
    const float scale = isAbove && width < MainScreen::NarrowScreen ? NarrowScale : 1;
    const Vec2 corner{line.x * (width / 2 - Skin::Edge), line.y * (Screen::UIHeight / 2 - line.from)};
    float length = line.isColumn ? Screen::UIHeight - line.from - 220 : width - 2 * Skin::Edge;
    if (place == Place::LowerLeft)
        for (const Hung& other : places[std::size_t(Place::LowerRight)])
            if (other.isOpen) length -= other.widget->size.x + line.gap;
    if (place == Place::Right) Fold(length);
    float along = 0, across = 0;
    for (const Hung& hung : places[std::size_t(place)]) {
        if (!hung.isOpen || hung.isFolded) continue;
        const Vec2 size = hung.widget->size * scale;
        const float extent = line.isColumn ? size.y : size.x;
        if (place == Place::Right)
            hung.widget->GetObject().SetParent(&GetObject());
        else if (along > 0 && along + extent > length) {
            across += line.thickness + line.gap;
            along = place == Place::LowerLeft ? lines[std::size_t(Place::Left)].thickness + line.gap : 0; // beside it
        }
        const Vec2 in = line.isColumn ? Vec2{across + size.x / 2, along + size.y / 2}
                                      : Vec2{along + size.x / 2, across + line.thickness / 2};
        Object& object = hung.widget->GetObject();
        object.SetPosition({corner.x - line.x * in.x, corner.y - line.y * in.y});
        object.SetScale(scale);
        along += extent + line.gap * scale;
    }
    if (place != Place::Right) return;
    shelf->GetObject().SetPosition({corner.x - IconShelf::Size.x / 2, corner.y - along - IconShelf::Size.y / 2});
    FillShelf();
}
void UIPanel_PellimarMainPanel::FillShelf() {
    std::vector<IconShelf::Kind> folded{
        {"screen.main.events", {}}, {"screen.main.offers", {}}, {"screen.main.always", {}}};
    for (const Hung& hung : places[std::size_t(Place::Right)])
        if (hung.isOpen) {
            // There its name stands below it.
            const std::string name = MainScreen::NameOf(*hung.icon);
            if (const auto button = hung.widget.As<RoundButton>())
                button->SetName(hung.isFolded ? "" : MainScreen::WordOf(*hung.icon));
            if (hung.isFolded)
                folded[std::size_t(std::clamp(KindOf(*hung.icon), 1, 3)) - 1].icons.push_back({hung.widget, name});
        }
    shelf->Set(folded);
}

// Whoever carries something past the buttons sees it, and the land below.
void UIPanel_PellimarMainPanel::LetHandThrough() {
    constexpr float clear = 0.25f, seconds = 0.15f, around = 60;
    const bool carries = MasterObjectMover::IsDraggingObject() && !MasterObjectMover::IsDraggingOverBasket();
    const Vec2 hand = Vec2(Screen::ToUI(InputManager::MouseFingerPosition())) * (Screen::UIHeight / 2);
    for (std::vector<Hung>& place : places)
        for (Hung& hung : place) {
            if (!hung.widget || hung.isFolded || (!carries && !hung.isClear)) continue;
            Object& object = hung.widget->GetObject();
            const Vec2 off = hand - object.Local().position.XY();
            const Vec2 reach = hung.widget->size * (object.Local().scale.x / 2) + Vec2{around, around};
            const bool isClear = carries && std::abs(off.x) < reach.x && std::abs(off.y) < reach.y;
            if (std::exchange(hung.isClear, isClear) == isClear) continue;
            ObjectTweens::Start(object, {.kind = NamedTween::Kind::FadeTo,
                                         .name = "hand",
                                         .seconds = seconds,
                                         .amount = {isClear ? clear : 1, 0}});
        }
}

// Prices and marks over the board don't mix with the buttons' names.
void UIPanel_PellimarMainPanel::KeepButtonsClear() const {
    constexpr float names = 0.8f; // and times reach over the edge; less than the whole is in nobody's way
    std::vector<Bounds>& buttons = *GuiManager::Buttons;
    buttons.clear();
    if (GetObject().Local().alpha < 1) return;
    const float unit = float(Screen::Instance().height) / Screen::UIHeight;
    for (const Place place : {Place::LowerLeft, Place::LowerRight})
        for (const Hung& hung : places[std::size_t(place)])
            if (hung.isOpen)
                buttons.push_back({Screen::ToPixels(UIPoint(hung.widget->GetObject().World().position.XY())),
                                   hung.widget->size * (unit / 2 * names)});
}

void UIPanel_PellimarMainPanel::Update() {
    if (Game::State() != GameStateID::InLevel) return;
    if (width != Screen::UIWidth()) return ShowMainPanel_ForLevelOrHome();
    LetHandThrough();
    KeepButtonsClear();
    sinceTick += Time::Step;
    if (!MainScreen::TakeDirty() && sinceTick < 1) return;
    sinceTick = 0;
    PageRefresh();
}
