#include "ui/Toast.h"
#include "definitions/DialogDefinition.h"
#include "engine/Input.h"
#include "engine/Screen.h"
#include "engine/Sequence.h"
#include "foundation/Game.h"
#include "foundation/Terms.h"
#include "foundation/TimeStamp.h"
#include "ui/Parts.h"

namespace {
constexpr const char* NoRoom = "message.error.freeSpace";
constexpr Colour Colours[] = {Rgb(0xABE7FF), Rgb(0x5EFF8C), Rgb(0xAB0008), Rgb(0xFFEB04)};

// Where a tip comes up over the board. What it is about stays free: the middle, where the view goes to show something,
// what a finger holds, and what is shown around that.
float Height() {
    const Input& input = Input::Instance();
    if (!input.IsTouched()) return -240;
    const PixelPoint finger = input.touches.empty() ? input.mouse : input.touches.front().position;
    return Screen::ToUI(finger).y > -0.2f ? -350 : 280;
}

class ScreenTip : public Label {
public:
    ScreenTip(std::string text, InfoTextColorID colour) {
        const Colour ink = colour == InfoTextColorID::Red ? Toast::ColourOf(colour) : Skin::Ink;
        caption = {std::move(text), Skin::Dark(Skin::Value, TextStyle::Align::Centre, ink)};
        caption.pictureSize = 2; // things are known by their looks alone
    }
    float from = 0; // where it began to rise
    Vec2 Plate() const { return Extent() + Vec2{80, 36}; }
    void Draw(const Brush& brush) override {
        brush.Box(Skin::Style(Look::Bubble), Area().Middle(Plate().x, Plate().y));
        Label::Draw(brush);
    }
};
Rect Line(float y) {
    return {{0, y}, {Screen::UIWidth() - 240, 0}};
}
} // namespace

Colour Toast::ColourOf(InfoTextColorID colour) {
    return Colours[std::min(std::size_t(colour), std::size(Colours) - 1)];
}

Object& Toast::ShowScreenFlyTip2(std::string text, Object& parent, InfoTextColorID colour) {
    constexpr float comeTime = 0.12f, riseTime = 1.25f, fadeTime = 0.55f, rise = 100, perLetter = 0.05f;
    constexpr std::size_t readWhileRising = 14;
    // A panel keeps its words: below its window there is room for one tip.
    const bool atFoot = UIManager::HasUI();
    // The same words again are the same tip.
    std::vector<Ref<ScreenTip>> others;
    for (Object* other : parent.Children())
        if (const Ref<ScreenTip> before = other->Get<ScreenTip>(); before && !before->Destroyed()) {
            if (atFoot || before->Text() == text)
                Scene::Instance().Destroy(*other);
            else
                others.push_back(before);
        }
    ScreenTip& tip = Widget::Make<ScreenTip>(parent, "ScreenTip", Line(Height()), std::move(text), colour);
    // Those that came a moment ago still stand in the way.
    const auto free = [&](float way) {
        float y = Height();
        for (const Ref<ScreenTip>& before : others) {
            const float apart = (before->Plate().y + tip.Plate().y) / 2 + Skin::Pair;
            const float now = before->GetObject().Local().position.y;
            const float low = std::min(now, before->from), high = std::max(now, before->from);
            if (y > low - apart && y < high + apart) y = (way < 0 ? low : high) + way * apart;
        }
        return y;
    };
    const float foot = (tip.Plate().y - Screen::UIHeight) / 2 + Skin::Pair, below = free(-1);
    tip.from = atFoot ? foot : below > foot ? below : free(1);
    tip.Put(Line(tip.from));

    Object& object = tip.GetObject();
    // What a panel is about to say needs no tip.
    UIManager::OnOpening->Connect(tip, [&object] { Scene::Instance().Destroy(object); });
    const std::size_t letters = tip.caption.Layout({tip.size.x, 0}).CountLetters();
    object.SetAlpha(0);
    Tweens::New(object)
        .Unscaled()
        .Append(object, riseTime, MoveTo(object.Local().position + Vec3(0, atFoot ? 0 : rise)))
        .Insert(0, object, comeTime, FadeTo(1))
        .Wait(perLetter * float(letters - std::min(letters, readWhileRising)))
        .Append(object, fadeTime, FadeTo(0))
        .OnEnd([&object] { Scene::Instance().Destroy(object); });
    return object;
}

void Toast::TellNoRoom() {
    ShowScreenFlyTip(Say(NoRoom));
}
void Toast::ShowScreenFlyTip(const std::string& text, InfoTextColorID colour) {
    ShowScreenTipFlyTip(text, colour);
    const char* area = Game::InAHomeArea() ? "Home" : Game::InAnZooArea() ? "Event" : nullptr;
    const DialogDefinition* story = DialogDefinition::GetDefinition("noplot_1");
    if (!area || !story || text != Say(NoRoom) || !HasLandToBuy()) return;
    if (DateTimeExtensions::IsToday(story->GetLastPopupDialogTime(area).value_or(DateTime()))) return;
    DialogDefinition told = *story;
    told.OverrideHideTime = 0.1f;
    TellStory(told);
    story->SetLastPopupDialogTime(TimerService::UtcNow(), area);
}

namespace {
PerRun<Ref<Object>> lastTip;
PerRun<int> floating; // shown or waiting
} // namespace

void Toast::ShowTip(std::string text, InfoTextColorID colour) {
    if (*lastTip) Scene::Instance().Destroy(**lastTip);
    *lastTip = ShowScreenTipFlyTip(std::move(text), colour);
}

void Toast::ShowUIFloatingText(std::string text, UILayer layer) {
    // Each has made room when the next one comes.
    constexpr float life = 1.5f, growTime = 0.5f, shrinkTime = 0.15f, apart = 0.5f, rise = 90 * life / apart;
    const float wait = float((*floating)++) * apart;
    // Grows out of nothing, rises, and shrinks away; all of it is one picture.
    const auto show = [=] {
        Panel& panel = Widget::Make<Panel>(UIManager::GetUIParent(layer), "UI_FloatingText", Line(0));
        panel.Add<ScreenTip>("contentTxt", Line(0), text, InfoTextColorID::White);
        panel.motion.scale = 0;
        Tweens::New(panel)
            .Unscaled()
            .Append(
                panel, life, [](Panel& p, float t) { p.motion.shift.y = rise * t; }, Linear)
            .Insert(
                0, panel, growTime, [](Panel& p, float t) { p.motion.scale = t; }, OutBack)
            .Insert(life - shrinkTime, panel, shrinkTime, [](Panel& p, float t) { p.motion.scale = 1 - t; })
            .OnEnd([&panel] { Scene::Instance().Destroy(panel.GetObject()); });
    };
    Tweens::New().Unscaled().Wait(wait).Call(show).Wait(life).Call([] { --*floating; });
}

// ---- Over the board

namespace {
constexpr int TipsLayer = 5; // before all other widgets that stand in the world
PerRun<Ref<Object>> worldTips;
} // namespace

Object& Toast::WorldTips() {
    if (*worldTips) return **worldTips;
    Object& root = Scene::Instance().Create("GUI_TipsRoot");
    root.SetScale(1 / WorldUnit);
    root.Add<WidgetRoot>(WidgetRoot::Space::World, TipsLayer);
    *worldTips = root;
    return root;
}

namespace {
// What was gained at a place rises from there, and makes room for what comes after it.
class GainTip : public Label {
public:
    WorldPoint from;
    float risen = 0, room = 0, wanted = 0;
    void Update() override {
        room += (wanted - room) * 0.2f;
        GetObject().SetWorldPosition(Vec3(from + Vec2{0, risen + room}));
    }
};
PerRun<std::vector<Ref<GainTip>>> gains; // that are read now
void MakeRoomFor(GainTip& tip) {
    constexpr float line = 0.6f, near = 1;
    std::erase_if(*gains, [](const Ref<GainTip>& one) { return !one; });
    for (const Ref<GainTip>& one : *gains)
        if ((one->from - tip.from).Length() < near) one->wanted += line;
    gains->push_back(tip);
}
} // namespace

void Toast::ShowFlyIconTip(WorldPoint from, int amount, const std::string& icon, float delay, float scale) {
    constexpr float riseTime = 0.5f, rise = 1.2f, stay = 1.5f, fadeTime = 25 / 60.f, further = 0.5f;
    GainTip& tip = Widget::Make<GainTip>(WorldTips(), "WorldUI_IconTip", {900, 240});
    tip.caption = {(amount > 0 ? "+" : "") + std::to_string(amount) + "<sprite name=" + icon + ">",
                   Skin::OverMap(150 * scale)};
    tip.from = from;
    Object& object = tip.GetObject();
    object.SetAlpha(0);
    Tweens::New(tip)
        .Wait(delay)
        .Call([&tip] { MakeRoomFor(tip); })
        .Append(tip, riseTime, [](GainTip& t, float share) { t.risen = rise * share; })
        .Join(object, riseTime / 2, FadeTo(1))
        .Wait(stay)
        .Append(tip, fadeTime, [](GainTip& t, float share) { t.risen = rise + further * share; })
        .Join(object, fadeTime, FadeTo(0))
        .OnEnd([&object] { Scene::Instance().Destroy(object); });
}
