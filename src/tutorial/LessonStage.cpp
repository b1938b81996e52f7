/*
 * Holds what a lesson lights and what it lets the player do, and lays the dark over the rest. The
 * veil and its touch layers read the one stage from UI_TutorManager::Stage() whenever they are
 * asked, so a change to it needs no message to them. Awake makes the layers; each Update moves the
 * dark, gathers what is spared from it and last lets the lesson take its step. An open stage
 * suspends the limits: the layers let fingers go and the dark fades out.
 */
#include "tutorial/LessonStage.h"
#include "board/Board.h"
#include "board/DrawnObject.h"
#include "board/InputManager.h"
#include "board/MasterObjectMover.h"
#include "bubbles/Component_Progress.h"
#include "bubbles/Component_WorldPopup.h"
#include "engine/Drawable.h"
#include "engine/drawing/Raster.h"
#include "engine/Screen.h"
#include "engine/Time.h"
#include "engine/widgets/Brush.h"
#include "fog/balloons/AirBalloon.h"
#include "tutorial/UI_TutorManager.h"
#include "ui/LoadingScreen.h"
#include "ui/UIManager.h"

namespace {
constexpr Colour Lawn = Rgb(0xA9DE62), LawnRim = Rgb(0xE6FFB8);

// The land below what is lit, and the things on it, in front of the dark. Fingers go through it to the board, past all
// other widgets.
class LitThings : public TouchArea {
public:
    LitThings() { sharesFinger = true; }
    bool Feels(PixelPoint at) const override {
        const LessonStage& stage = UI_TutorManager::Stage();
        if (stage.isOpen) return false;
        // What is held hangs on the finger everywhere.
        if (MasterObjectMover::Instance().ActiveObject()) return true;
        // This has to come after the question about the held thing, which may have been taken up
        // while the stage was bright.
        if (stage.IsBright()) return false;
        if (!stage.MayReachBoard()) return false;
        // Two ways to find a thing, by the cell under the finger and by the point itself. Either
        // is enough, so a first find that may not be selected doesn't rule out the second.
        const Ref<DrawnObject> below = InputManager::GetTutorTouchObjectUnderCell(at);
        if (below && stage.MaySelect(*below)) return true;
        const Ref<DrawnObject> thing = InputManager::GetObjectUnderScreenPoint(at);
        return thing && stage.MaySelect(*thing);
    }
    void Draw(const Brush& brush) override {
        if (UIManager::HasUIInStack()) return; // a panel covers them
        const LessonStage& stage = UI_TutorManager::Stage();
        for (const Ref<Cell>& cell : stage.highLightCell)
            if (cell) DrawLawn(brush.canvas, cell->Center());
        std::vector<Ref<Object>> things;
        const auto add = [&](const Ref<DrawnObject>& thing) {
            if (thing) things.emplace_back(thing->GetObject());
        };
        std::ranges::for_each(stage.highLightObject, add);
        // An occupant that is lit itself is in the list already and would be entered twice.
        for (const Ref<Cell>& cell : stage.highLightCell)
            if (cell && !(cell->Occupant() && stage.IsLit(*cell->Occupant()))) add(cell->Occupant());
        // Those that the player is to look at have a light around their feet that comes and goes.
        const float glow = 0.5f + 0.5f * float(std::sin(Time::Now() * 5));
        for (const Ref<DrawnObject>& thing : stage.highLightPiece)
            if (thing) DrawGlow(brush.canvas, thing->Position2D(), glow);
        // What hangs on the finger tells what will come of it.
        if (const Ref<DrawnObject> held = MasterObjectMover::Instance().ActiveObject())
            if (const Ref<Object> marks = held->Root().Find("Highlight")) things.push_back(marks);
        Drawable::DrawOnly(brush.canvas, things);
    }

private:
    static void DrawGlow(Canvas& canvas, WorldPoint at, float alpha) {
        const Vec2 size = Vec2{Board::TileW, Board::TileH} * View::PixelsPerUnit() * 0.92f;
        canvas.DrawBaked(
            "lit thing", {View::ToPixels(at), size * 0.5f},
            [size](Raster& raster) {
                const Vec2 middle{float(raster.Width()) / 2, float(raster.Height()) / 2};
                raster.Draw(Figure::Ellipse(middle, size * 0.68f), Rgb(0xFFF3A0));
                raster.Blur(size.y * 0.08f);
            },
            alpha);
    }
    static void DrawLawn(Canvas& canvas, WorldPoint at) {
        const Vec2 cell = Vec2{Board::TileW, Board::TileH} * View::PixelsPerUnit();
        canvas.DrawBaked("lit cell", {View::ToPixels(at), cell * 0.5f}, [cell](Raster& raster) {
            const Vec2 middle{float(raster.Width()) / 2, float(raster.Height()) / 2};
            // The share scales the diamond about its middle: for a cell of 100 by 50, 1 reaches 50
            // and 25 from the middle, 0.93 only 46.5 and 23.25. What lies between the two is the
            // rim, so the larger one must be drawn first.
            const auto diamond = [&](float share) {
                const Vec2 half = cell * (0.5f * share);
                return Figure::Polygon({middle + Vec2{half.x, 0}, middle + Vec2{0, half.y}, middle + Vec2{-half.x, 0},
                                        middle + Vec2{0, -half.y}});
            };
            raster.Draw(diamond(1), LawnRim);
            raster.Draw(diamond(0.93f), Lawn);
        });
    }
};

// Over the world only, behind all that there is on the screen.
class Evening : public Widget {
public:
    Colour colour{0, 0, 0, 0};
    void Draw(const Brush& brush) override {
        if (colour.a > 0) brush.Fill(Area(), colour);
    }
};

// A button, or whatever else on the screen would feel a finger there; but nothing that hangs over the board.
bool IsOnScreenWidget(PixelPoint at) {
    return std::ranges::any_of(WidgetRoot::AllSeen(), [&](const WidgetRoot::Seen& seen) {
        const auto* area = dynamic_cast<const TouchArea*>(seen.widget);
        if (!area || seen.ghost || !seen.clip.Contains(at)) return false;
        const Object& object = area->GetObject();
        // Only widgets of the common root count. What belongs to the veil is left out, since its
        // layers answer for the lesson and not for a button.
        if (!(object.GetInParents<WidgetRoot>() == &UIManager::CommonUIRoot()) || object.GetInParents<LessonVeil>())
            return false;
        // A small button is also felt a little outside its area, within half the smallest reach,
        // which is scaled to the widget's size on the screen.
        const bool isNear = (at - seen.centre).Length() <= Touches::SmallestReach / 2 * std::abs(seen.unit.y);
        return (isNear || seen.Area().Contains(at)) && area->Feels(at);
    });
}

// Keeps fingers from what is lit, but to be looked at only.
class ClosedWidgets : public TouchArea {
public:
    bool Feels(PixelPoint at) const override {
        const LessonStage& stage = UI_TutorManager::Stage();
        if (stage.isOpen || (stage.sceneUI && stage.commonUI && stage.shownUI.empty())) return false;
        bool isShown = std::ranges::any_of(stage.shownUI, [&](const std::string& name) {
            const auto shown = WidgetRoot::Find(name);
            return shown && shown->Area().Contains(at);
        });
        // A lit widget overrules the shown one it lies in: if it may be touched, the finger gets
        // through there. Where lit widgets overlap, the last in the list decides.
        for (const WidgetRoot::Seen& lit : stage.LitWidgets())
            if (lit.Area().Contains(at)) isShown = !stage.MayTouch(*lit.widget);
        return isShown;
    }
};
} // namespace

// ---- What is lit

bool LessonStage::IsLit(const Cell& cell) const {
    return std::ranges::any_of(highLightCell, [&](const Ref<Cell>& lit) { return lit == &cell; });
}
bool LessonStage::IsLit(const DrawnObject& thing) const {
    return std::ranges::any_of(highLightObject, [&](const Ref<DrawnObject>& lit) { return lit == &thing; });
}
// The first rule that applies decides. A list in CanSelectObject replaces the lighting altogether:
// if it is set but empty, nothing can be selected, however much is lit. Without it, a thing may be
// selected if it or its anchor cell is lit.
bool LessonStage::MaySelect(const DrawnObject& thing) const {
    const auto holds = [&](const Ref<DrawnObject>& one) { return one == &thing; };
    if (isOpen) return true;
    if (IsBright()) return !thing.Part<AirBalloon>(); // what it brings would lie where the lesson is about to begin
    if (CanSelectObject) return std::ranges::any_of(*CanSelectObject, holds);
    const Ref<Cell> cell = thing.GetMetaCell().Anchor();
    return IsLit(thing) || (cell && IsLit(*cell));
}
// Bright means that the stage has asked for nothing yet. An optional list that is set counts as a
// demand even when it is empty.
bool LessonStage::IsBright() const {
    return !isDark && !CanSelectObject && !CanEndPos && highLightCell.empty() && highLightObject.empty() &&
           highLightUI.empty() && shownUI.empty() && panel.empty();
}
bool LessonStage::MayReachBoard() const {
    return isOpen || (CanToucheSense && !UIManager::HasUIInStack());
}
// Without a list every cell will do; with an empty one none does.
bool LessonStage::MayDrop(const Cell& cell) const {
    return !CanEndPos || std::ranges::any_of(*CanEndPos, [&](const Ref<Cell>& one) { return one == &cell; });
}
// Tells whether there is anything left that the player could act on. It follows the order of
// MaySelect, so lit things don't count once CanSelectObject is set. Entries whose thing is gone
// are passed over, and a lit cell counts only while something stands on it.
bool LessonStage::HasTarget() const {
    const auto stands = [](const auto& one) { return bool(one); };
    const auto isFull = [](const Ref<Cell>& cell) { return cell && cell->Occupied(); };
    if (isOpen) return true;
    if (std::ranges::any_of(LitWidgets(), [this](const WidgetRoot::Seen& lit) { return MayTouch(*lit.widget); }))
        return true;
    if (!MayReachBoard()) return false;
    if (CanSelectObject) return std::ranges::any_of(*CanSelectObject, stands);
    return std::ranges::any_of(highLightObject, stands) || std::ranges::any_of(highLightCell, isFull);
}

// The root decides which switch applies: commonUI for widgets on the screen's common root, sceneUI
// for those elsewhere.
bool LessonStage::MayTouch(const Widget& lit) const {
    return lit.GetObject().GetInParents<WidgetRoot>() == &UIManager::CommonUIRoot() ? commonUI : sceneUI;
}
// Looked up by name at each call, so a widget that isn't there now is simply missing from the
// result. The panel stands in only if no single widget is named, even when none of the named ones
// is found.
std::vector<WidgetRoot::Seen> LessonStage::LitWidgets() const {
    std::vector<WidgetRoot::Seen> lit;
    const auto add = [&](const std::string& name) {
        if (const auto found = WidgetRoot::Find(name)) lit.push_back(*found);
    };
    std::ranges::for_each(highLightUI, add);
    if (highLightUI.empty() && !panel.empty()) add(panel);
    return lit;
}

// Lights the occupant of this moment along with the cell. One that comes later isn't entered, but
// is still drawn and selectable through its cell.
void LessonStage::Light(const Ref<Cell>& cell) {
    if (!cell) return;
    AddOnce(highLightCell, cell);
    Light(cell->Occupant());
}
// The thing may be empty, as for a cell without an occupant, so whoever reads the list has to pass
// over such entries.
void LessonStage::Light(const Ref<DrawnObject>& thing) {
    AddOnce(highLightObject, thing);
}
// Only the picture is switched off; the thing stays on the board. It is remembered so that
// ShowHidden can find it, and a thing without a picture is not.
void LessonStage::Hide(const Ref<DrawnObject>& thing) {
    if (!thing || !thing->GetPicture()) return;
    thing->GetPicture()->SetEnabled(false);
    AddOnce(hideObject, thing);
}
void LessonStage::ShowHidden() {
    // The list is emptied before the first thing is refreshed, so a second call finds nothing to
    // do.
    for (const Ref<DrawnObject>& thing : std::exchange(hideObject, {}))
        if (thing) thing->RefreshLook();
}
// Takes back the lit cells and things and both lists of permissions. Named widgets, the dark and
// hidden things stay as they are; the hidden ones need ShowHidden.
void LessonStage::Close() {
    highLightCell.clear();
    highLightObject.clear();
    CanSelectObject.reset();
    CanEndPos.reset();
}

// ---- The dark

LessonVeil& LessonVeil::Open() {
    const Rect all(Screen::UIWidth() * 3, Screen::UIHeight * 3);
    return Widget::Make<LessonVeil>(UIManager::GetUIParent(UILayer::UITutor), "Lesson", all);
}
namespace {
// A lesson that goes on after a start begins behind the picture of the loading screen, and lies in front of it.
void HideWhileLoading(Object& lessons) {
    lessons.SetAlpha(UIManager::GetUIParent(UILayer::MostTop).GetInChildren<LoadingScreen>() ? 0 : 1);
}
} // namespace
void LessonVeil::Awake() {
    // The whole layer is made transparent and not just the veil, so a LessonPicture, which hangs
    // on the same parent, goes with it.
    HideWhileLoading(*GetObject().Parent());
    const Rect all(Screen::UIWidth() * 3, Screen::UIHeight * 3);
    Add<ClosedWidgets>("ClosedWidgets", all);
    Add<LitThings>("LitThings", all);
    // It hangs on the background layer and not on the veil, so OnDestroy has to remove it
    // separately.
    evening = Widget::Make<Evening>(UIManager::GetUIParent(UILayer::Background), "Evening", all);
    evening->GetObject().SetOrder(0);
}
// While the stage is bright, only places where a screen widget would feel the finger are held
// back, and the board stays within reach. Otherwise the veil takes every touch that comes to it.
bool LessonVeil::Feels(PixelPoint at) const {
    const LessonStage& stage = UI_TutorManager::Stage();
    return !stage.isOpen && (!stage.IsBright() || IsOnScreenWidget(at));
}
namespace {
// What he took up while it was bright goes back to where it was.
void TakeFromHand() {
    const Ref<DrawnObject> held = MasterObjectMover::Instance().ActiveObject();
    if (!held) return;
    // A thing with a place on the board is sent back there before the hand lets go of it. One
    // without a place is only let go.
    if (held->GetMetaCell()) {
        held->ClearMatchPartners();
        held->SetTargetMetaCell(held->GetMetaCell());
        held->TrySwitchToSwooping();
    }
    MasterObjectMover::Instance().DeselectActiveObject();
}
} // namespace
void LessonVeil::Fade(MaskType mask, float seconds, float alpha, std::optional<float> from) {
    const auto which = std::size_t(mask);
    if (which >= dark.size()) return;
    // Only the step from bright to dark empties the hand and removes the question; a further fade
    // finds isDark set already. Fading to 0 doesn't clear isDark.
    if (alpha > 0 && !std::exchange(UI_TutorManager::Stage().isDark, true)) {
        TakeFromHand();
        Component_WorldPopup::RemovePopWorldUI(); // it was asked about something else
    }
    // Without a given start it goes on from the present value, so a fade that breaks into another
    // doesn't jump.
    const float now = from.value_or(dark[which].now);
    dark[which] = {now, now, alpha, seconds, 0};
}
void LessonVeil::OnDestroy() {
    Veil::OnDestroy();
    if (evening) Scene::Instance().Destroy(evening->GetObject());
    // The layer may still be transparent from loading, and without the veil's Update nothing here
    // would bring it back.
    if (Object* lessons = GetObject().Parent()) lessons->SetAlpha(1);
}
// What a tap on a thing has opened lies in front of the dark, and so does a helper's bar in the lesson about him.
void LessonVeil::SpareBubbles() {
    if (!Board::Current()) return;
    for (const Ref<Component_WorldPopup>& question : WorldBubble::All<Component_WorldPopup>(Board::InWorldNearUI()))
        if (question->Thing()) spared.emplace_back(question);
    if (!UI_TutorManager::IsRunning("Worker")) return;
    for (const Ref<Component_Progress>& bar : WorldBubble::All<Component_Progress>(Board::InWorldUIRoot()))
        spared.emplace_back(bar);
}
void LessonVeil::Update() {
    HideWhileLoading(*GetObject().Parent());
    for (Dark& one : dark) {
        one.passed += Time::Delta();
        // A fade from 0 to 1 over 2 seconds stands at 0.25 after half a second. With no duration
        // the goal is reached at once, which also avoids dividing by zero.
        const float share = one.seconds > 0 ? std::min(1.f, one.passed / one.seconds) : 1;
        one.now = one.from + (one.to - one.from) * share;
    }
    const LessonStage& stage = UI_TutorManager::Stage();
    // An open stage lifts the dark within a fifth of a second, and closing it brings it back as
    // fast. The fades themselves run on untouched below this.
    shown = std::clamp(shown + Time::Delta() * (stage.isOpen ? -5 : 5), 0.f, 1.f);
    constexpr float deepest = 0.76f; // the garden stays in sight: it is no night
    const auto shade = [this](float now) { return Skin::DeepVeil.Faded(now * deepest * shown / Skin::DeepVeil.a); };
    const auto [world, all] = std::pair(dark[0].now, dark[1].now);
    colour = shade(all);
    // The world lies under both layers, so the evening adds only what the veil lacks: with 0.8 for
    // the world and 0.5 for all, it gets 0.3. If the veil is the darker one, it gets nothing.
    if (evening) evening.As<Evening>()->colour = shade(std::max(0.f, world - all));
    // Gathered anew in each frame, since widgets and bubbles come and go during a step.
    spared.clear();
    for (const WidgetRoot::Seen& lit : stage.LitWidgets()) spared.emplace_back(lit.widget);
    for (const std::string& name : stage.shownUI)
        if (const auto shown = WidgetRoot::Find(name)) spared.emplace_back(shown->widget);
    SpareBubbles();
    // The step comes last, so what it changes on the stage shows in the dark and the spared
    // widgets from the next Update on.
    UI_TutorManager::Instance().Step();
}
