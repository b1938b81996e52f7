/*
 * Leads the player through a list of steps: rings and a veil point out the targets, a bubble
 * beside them speaks, a hand shows the gesture. Update drives it: once the current step is
 * complete, SwitchState moves currIndex on and rebuilds the contents from the new step, and going
 * past the last one closes the panel. Rings look their target up whenever they are drawn and so
 * follow it, while the bubble stays where it was put when the step began.
 */
#include "tutorial/UIPanel_Guide.h"
#include "board/Board.h"
#include "board/DrawnObject.h"
#include "engine/drawing/Raster.h"
#include "engine/Screen.h"
#include "engine/Time.h"
#include "engine/widgets/Brush.h"
#include "engine/widgets/Veil.h"
#include "foundation/Terms.h"
#include "tutorial/GuideViews.h"
#include "ui/Parts.h"
#include "ui/UIManager.h"

// A widget name takes precedence, even when no such widget is found; then the thing, then the
// cell. The extents are half sizes, so a target on the board is as large as one tile.
std::optional<Bounds> GuideTarget::Place() const {
    if (!widget.empty()) {
        const auto seen = WidgetRoot::Find(widget);
        return seen ? std::optional(seen->Area()) : std::nullopt;
    }
    if (!thing && !cell) return {};
    const float unit = View::PixelsPerUnit();
    return Bounds{View::ToPixels(thing ? thing->Position2D() : cell->Center()),
                  Vec2{Board::TileW, Board::TileH} * (unit * 0.5f)};
}

namespace {
// A ring around a target, which comes and goes.
class UI_Guide_HighlightItem : public Widget {
public:
    explicit UI_Guide_HighlightItem(GuideTarget target) : target(std::move(target)) {}
    // Alpha swings between 0.5 and 1. Unscaled time keeps it going when the game's time is slowed
    // or stopped.
    void Update() override { GetObject().SetAlpha(0.75f + 0.25f * float(std::sin(Time::UnscaledNow() * 4))); }
    void Draw(const Brush& brush) override {
        const auto place = target.Place();
        if (!place) return;
        constexpr float beside = 14, line = 8, around = 1.12f; // an ellipse cuts corners
        const float unit = float(Screen::Instance().height) / Screen::UIHeight;
        // The panel may be drawn smaller, on a screen that has become narrower.
        const float scale = GetObject().GetInParents<UIPanel_Guide>()->GetObject().Local().scale.x;
        // Dividing by the panel's scale cancels it, so that the ring fits the target on the
        // screen. With 2 pixels to a UI unit and a half width of 50 pixels, the width is 50 * 2 /
        // 2 * 1.12 + 28 = 84 units before that division.
        const Rect area(Screen::ToUI(PixelPoint(place->centre)) * (Screen::UIHeight / 2 / scale),
                        (place->extents * (2 / unit * around) + Vec2{2 * beside, 2 * beside}) * (1 / scale));
        brush.Baked("guide ring", area, [width = line * unit](Raster& raster) {
            const Vec2 size{float(raster.Width()), float(raster.Height())};
            raster.Draw(Figure::Ring(size * 0.5f, size - Vec2{2, 2}, width), Rgb(0xFFD24A));
        });
    }

private:
    const GuideTarget target;
};

// The dark around the widgets that the tour speaks of. Fingers don't feel it: what lies in front of it does.
class TourVeil : public Veil {
public:
    explicit TourVeil(const std::vector<GuideTarget>& lit) : lit(lit) { colour = Skin::Veil; }
    bool Feels(PixelPoint) const override { return false; }
    void Update() override {
        // Built anew each time, since widgets can come and go during a step.
        spared.clear();
        for (const GuideTarget& target : lit)
            if (const auto seen = WidgetRoot::Find(target.widget)) spared.emplace_back(seen->widget);
    }

private:
    const std::vector<GuideTarget> lit;
};

// Two targets or more give a slide between the cells of the first two. A single one is followed,
// by its thing if it has one, otherwise by its widget name.
void ShowHand(const std::vector<GuideTarget>& gesture) {
    if (gesture.size() > 1)
        UI_HandControl::Slide(gesture[0].cell, gesture[1].cell);
    else if (!gesture.empty() && gesture[0].thing)
        UI_HandControl::Follow(gesture[0].thing);
    else if (!gesture.empty())
        UI_HandControl::Follow(gesture[0].widget);
}
} // namespace

Ref<UIPanel_Guide> UIPanel_Guide::ReallyOpen(std::vector<GuideFlow> flows) {
    if (flows.empty()) return {};
    return UIManager::OpenUIPanel<UIPanel_Guide>({std::move(flows)}, UILayer::PopupNear, ShowUIType::AddFirst, false);
}
// Null at -1, before the first step, and after the last, which SwitchState takes as the sign to
// close.
const GuideFlow* UIPanel_Guide::Current() const {
    return currIndex >= 0 && currIndex < int(data.flows.size()) ? &data.flows[std::size_t(currIndex)] : nullptr;
}

void UIPanel_Guide::InitPanel() {
    SetUseBlur(false);
    SetClosedBeside(data.flows.size() == 1); // else he would miss the rest
    ShowState();
}
void UIPanel_Guide::ShowState() {
    for (Object* child : Container().GetObject().Children()) Scene::Instance().Destroy(*child);
    // AddLights is an argument and so runs first: veil and rings are added before the bubble,
    // which is placed beside the area they return.
    if (const GuideFlow* flow = Current()) AddSpeech(*flow, AddLights(*flow));
}
std::optional<Rect> UIPanel_Guide::AddLights(const GuideFlow& flow) {
    // The veil can spare widgets alone, so a single target on the board is enough to leave it out.
    if (!flow.highLights.empty() && std::ranges::none_of(flow.highLights, &std::string::empty, &GuideTarget::widget)) {
        const Rect all(size * 3);
        Container().Add<TourVeil>("veil", all, flow.highLights);
        Container().Add<TouchArea>("lit", all).onClick = [this] {
            if (data.flows.size() == 1) CloseBtnClickedEvent();
        };
    }
    std::optional<Rect> about;
    for (const GuideTarget& target : flow.highLights) {
        // The ring is added even for a target without a place and shows up once there is one. Such
        // a target doesn't count for the bubble.
        Container().Add<UI_Guide_HighlightItem>("UI_Guide_HighlightItem", Area(), target);
        const auto place = target.Place();
        if (!place) continue;
        const Rect one = GuideSpeech::WithHand(*place);
        about = about ? GuideSpeech::Around(*about, one) : one;
    }
    return about;
}
// The title, the words, and what can be done, one below the other.
void UIPanel_Guide::AddSpeech(const GuideFlow& flow, const std::optional<Rect>& about) {
    constexpr float edge = GuideSpeech::Edge, title = 56, button = 84;
    constexpr float width = GuideSpeech::Widest, words = width - 2 * edge;
    const bool hasButton = !flow.CompleteJudge || flow.ResetAction;
    // Measured at the width that is left inside the edges, so that the wrapped words fit. Text 100
    // high with a title and a button makes a bubble of 2 * edge + 100 + 56 + 84 + edge / 2.
    const float text =
        flow.RightTip.empty() ? 0 : Caption(flow.RightTip, Skin::Dark(Skin::Speech)).Layout({words, 0}).Extent().y;
    const float height = 2 * edge + text + (flow.TitleTip.empty() ? 0 : title) + (hasButton ? button + edge / 2 : 0);
    const Vec2 bubble{width, height};
    const Vec2 middle = about ? GuideSpeech().Beside(*about, GuideSpeech::SizeOf(bubble)) : Vec2();
    Rect room = GuideSpeech::Add(Container(), middle, bubble).Inside(edge);
    // The room shrinks with each cut: buttons from the bottom, title from the top, and the words
    // get the rest.
    if (hasButton) {
        Rect foot = room.CutBottom(button, edge / 2);
        if (flow.ResetAction)
            Container().Add<RoundButton>("bnt_Reset", foot.CutLeft(button), "icon_Again").onClick =
                [reset = flow.ResetAction] { reset(); };
        // The click just sets a flag. Update moves on later, so the button isn't destroyed inside
        // its own click.
        if (!flow.CompleteJudge)
            Container()
                .Add<PushButton>("bnt_Next", foot.Middle(260, button), Look::Leaf, Say("common.button.ok"))
                .onClick = [this] { canNext = true; };
    }
    if (!flow.TitleTip.empty())
        Container().Add<Label>("label_TitleTip", room.CutTop(title), flow.TitleTip, Skin::Dark(Skin::Heading));
    if (text > 0) Container().Add<Label>("label_RightTip", room, flow.RightTip, Skin::Dark(Skin::Speech));
}

void UIPanel_Guide::SwitchState(int index) {
    currIndex = index;
    canNext = false;
    UI_HandControl::Close();
    const GuideFlow* flow = Current();
    if (!flow) return UIManager::CloseUIPanel(*this);
    // Comes before the hand and the contents, so that what it brings up can already be found and
    // pointed at.
    if (const auto ready = flow->ReadyAction) ready();
    ShowHand(flow->gesture);
    ShowState();
}
void UIPanel_Guide::Update() {
    if (currIndex < 0) return SwitchState(0);
    const GuideFlow* flow = Current();
    if (!flow || !(flow->CompleteJudge ? flow->CompleteJudge() : canNext)) return;
    // Runs while currIndex still names the step that is complete.
    if (const auto final = flow->FinalAction) final();
    SwitchState(currIndex + 1);
}
void UIPanel_Guide::OnRemove() {
    // The hand isn't among the panel's contents, so it is closed separately when the player leaves
    // midway.
    UI_HandControl::Close();
}

bool UIPanel_Guide::InGuide() {
    return bool(UIManager::TryGetUI<UIPanel_Guide>());
}
// The pointer leads into the panel's own data, so don't keep it beyond the tour. An empty list,
// unlike null, means that the current step names nothing.
const std::vector<Ref<DrawnObject>>* UIPanel_Guide::CanSelects() {
    const Ref<UIPanel_Guide> tour = UIManager::TryGetUI<UIPanel_Guide>();
    return tour && tour->Current() ? &tour->Current()->canSelects : nullptr;
}
const std::vector<MetaCell>* UIPanel_Guide::EndMetaCells() {
    const Ref<UIPanel_Guide> tour = UIManager::TryGetUI<UIPanel_Guide>();
    return tour && tour->Current() ? &tour->Current()->endMetaCells : nullptr;
}
