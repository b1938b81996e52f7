/*
 * Draws what guides the player through a lesson: speech bubbles at fixed places or beside what is
 * lit, and a hand that taps or drags. The static calls of UI_GuideTextControl and UI_HandControl
 * make the widgets and keep them in per-run slots; after that the widgets place themselves anew in
 * each frame. A bubble at Top reads the current LessonStage and the hand's way to learn what it
 * has to keep clear of, and GuideSpeech works out the side. Layout is in units with the middle of
 * the screen as origin, while things on the board and widgets are first found in pixels and then
 * converted.
 */
#include "tutorial/GuideViews.h"
#include "board/Board.h"
#include "board/CameraManager.h"
#include "board/DrawnObject.h"
#include "board/MasterObjectMover.h"
#include "engine/Ease.h"
#include "engine/Input.h"
#include "engine/Quiet.h"
#include "engine/Screen.h"
#include "engine/Time.h"
#include "engine/widgets/Brush.h"
#include "foundation/Game.h"
#include "foundation/Terms.h"
#include "objects/LootBundle.h"
#include "objects/NPCObject.h"
#include "tutorial/UI_TutorManager.h"
#include "ui/Parts.h"
#include "ui/UIManager.h"
#include <numbers>

namespace {
using PosType = UI_GuideTextControl::PosType;
// The number of a PosType is its index in bubbles. Execute, Close and OnButton compare it with
// this before they use a slot.
constexpr int Places = 6;

// The hand, where below its place the screen ends.
bool IsFromAbove(float y) {
    // Pixels count from the lower edge. On a screen 1000 pixels high, whatever lies below 160 gets
    // the hand from above.
    return y < float(Screen::Instance().height) * 0.16f;
}

// ---- The speaking guide

class GuideBubble : public Panel {
public:
    // Execute sets these before the first Fit, because place, words and picture all decide the
    // size.
    PosType place = PosType::Top;
    std::string term;
    UI_GuideTextControl::SpriteType picture = UI_GuideTextControl::SpriteType::Guide0;
    std::function<void()> onButton;

    bool HasButton() const { return place == PosType::MiddleWithPicBtn || place == PosType::RightDownBtn; }
    void Awake() override {
        ScriptLocalization::OnLanguageChanged->Connect(*this, [this] { Fit(); });
    }
    // Narrow, where it has no room beside what it speaks of.
    void Fit() {
        // From wide to narrow, stopping at the first width that leaves free what is lit. Covers is
        // set by Beside, which runs inside Middle, so the position has to be worked out before it
        // is asked. If even 440 covers something, that width stays.
        for (const float widest : {GuideSpeech::Widest, 560.f, 440.f}) {
            Build(widest);
            GetObject().SetPosition(Vec3(Middle()));
            if (!speech.Covers()) return;
        }
    }
    void Build(float widest) {
        // The list is copied because destroying children may change the one that is being walked.
        // Starting from nothing lets Fit call this several times, and again after a change of
        // language.
        for (Object* child : std::vector(GetObject().Children())) Scene::Instance().Destroy(*child);
        constexpr float edge = GuideSpeech::Edge, button = 84;
        const float picturesHeight = place == PosType::MiddleWithPicBtn ? 180 : 0;
        // With pictures the given width doesn't count, so each try of Fit gives the same bubble.
        if (picturesHeight > 0) widest = 900;
        Label& text = Add<Label>("label", {widest - 2 * edge, 400}, Say(term),
                                 Skin::Dark(Skin::Speech, TextStyle::Align::Centre));
        // The label is made first, in a provisional size, only to measure the words; the bubble is
        // sized from that, and the label gets its real room at the end.
        const Vec2 extent = text.Extent();
        const float width = std::clamp(extent.x + 2 * edge + 10, picturesHeight > 0 ? 880.f : 400.f, widest);
        // Short words with pictures and a button give 118 + 180 + 100 = 398.
        const float height = std::max(118.f, extent.y + 2 * edge) + picturesHeight + (HasButton() ? button + 16 : 0);
        size = GuideSpeech::SizeOf({width, height});
        // The button takes its strip from below and the pictures theirs from above; the words get
        // what is left, so they must be put last.
        Rect room = GuideSpeech::Add(*this, {}, {width, height}).Inside(edge, 16);
        if (HasButton())
            Add<PushButton>("button", room.CutBottom(button, 10).Middle(260, button), Look::Leaf,
                            Say("common.button.ok"))
                .onClick = [this] {
                // A copy is called, so the function outlives this bubble if it closes it. It is
                // read at the click, so OnButton may set it after the button was built.
                if (const auto call = onButton) call();
            };
        if (picturesHeight > 0) AddPictures(room.CutTop(picturesHeight));
        text.Put(room);
        // The label was added before the bubble's box and would otherwise lie beneath it.
        text.GetObject().SetOrder(GetObject().Children().size() - 1);
    }
    // It goes with what it speaks of, which the step lights only after these words.
    void Update() override {
        if (!Board::Current()) return; // the area is being left
        constexpr float jump = 100, slower = 0.8f;
        // Execute has fitted the bubble before the step lit anything, so the width is chosen once
        // more in the first frame. Later frames only move it.
        if (!last) Fit();
        // After a jump of more than 100 units the old distance goes into off, so the bubble is
        // still where it was, and a fifth of the way is taken off in each frame: 200 units become
        // 160, then 128. Smaller moves are followed at once.
        const Vec2 wished = Middle();
        // To another side it glides.
        if (last && (*last - wished).Length() > jump) off = off + *last - wished;
        last = wished;
        off = off * slower;
        GetObject().SetPosition(Vec3(wished + off));
    }

private:
    Vec2 Middle() {
        // The middle of a bubble that touches the right margin and the upper edge; the places
        // below are counted from these two.
        const float x = Screen::UIWidth() / 2 - Skin::Edge - size.x / 2, y = Screen::UIHeight / 2 - size.y / 2;
        switch (place) {
        case PosType::Top:
            if (const auto about = Lit()) return speech.Beside(*about, size);
            // Nothing is lit: it hangs at least 120 below the upper edge, and lower if a taller
            // bubble speaks at MostTop.
            return {0, y - std::max(120.f, HeightOf(PosType::MostTop))};
        case PosType::MostTop:
            return {0, y};
        case PosType::Down:
            return {0, -y + 60};
        case PosType::RightDown:
            return {x, -y + 60 + HeightOf(PosType::Down)};
        case PosType::RightDownBtn:
            // The lower places are stacked: each is lifted by the heights of those under it, so
            // none covers another.
            return {x, -y + 60 + HeightOf(PosType::Down) + HeightOf(PosType::RightDown)};
        case PosType::MiddleWithPicBtn:
            break;
        }
        return {};
    }
    // Defined only after bubbles, which it reads.
    static float HeightOf(PosType place); // with a gap; nothing while nobody speaks there
    // All that the player is to look at, in units.
    static std::optional<Rect> Lit() {
        constexpr Vec2 bubble{0.65f, 0.65f}; // the hand may point at one over a neighbour
        const LessonStage& stage = UI_TutorManager::Stage();
        const float cell = View::PixelsPerUnit();
        std::optional<Rect> all;
        const auto add = [&](const Bounds& pixels) {
            const Rect one = GuideSpeech::WithHand(pixels);
            all = all ? GuideSpeech::Around(*all, one) : one;
        };
        // Over what is carried stands what will come of it.
        const Vec2 above{0, stage.CanEndPos ? cell : 0};
        // Where something is to be dropped, each area is both moved up and made taller by one
        // cell, which keeps the bubble off the preview.
        for (const Ref<Cell>& lit : stage.highLightCell)
            if (lit) add({View::ToPixels(lit->Center()) + above, Vec2{cell, cell} + above});
        for (const Ref<DrawnObject>& lit : stage.highLightObject) {
            if (!lit) continue;
            const Ref<LootBundle> loot = lit->Part<LootBundle>(); // a bubble over it shows that
            const Vec2 higher = above + Vec2{0, loot && loot->HasShowLoot() ? cell * 0.45f : 0};
            add({View::ToPixels(lit->Position2D()) + higher, Vec2{cell, cell} + higher});
        }
        // A widget that isn't there now is passed over, and counts as soon as it appears.
        for (const auto* names : {&stage.highLightUI, &stage.shownUI})
            for (const std::string& name : *names)
                if (const auto lit = WidgetRoot::Find(name)) add(lit->Area());
        if (UI_HandControl::IndicateType() == UI_HandControl::HandType::FollowSenceObject)
            for (const PixelPoint tip : UI_HandControl::Way()) add({tip, bubble * cell});
        // Empty when nothing is lit, and then Middle takes the fixed place.
        return all;
    }
    // Three alike become the next one; five become two of them.
    void AddPictures(Rect room) {
        const bool five = picture == UI_GuideTextControl::SpriteType::Guide1;
        const int from = five ? 5 : 3, to = five ? 2 : 1;
        // One column for each picture and one for the arrow: 3 + 1 + 1 = 5 with the arrow at index
        // 3, or 5 + 1 + 2 = 8 with it at index 5.
        const std::vector<Rect> columns = room.Columns(from + 1 + to, 4);
        for (int i = 0; i < int(columns.size()); ++i) {
            const float side = std::min(columns[std::size_t(i)].Width(), 130.f);
            const Rect at = columns[std::size_t(i)].Middle(side, side);
            if (i == from)
                Add<Sprite>("arrow", at.Middle(side * 0.6f, side * 0.6f), "ArrowTip").GetObject().SetAngle(90);
            else
                Add<Sprite>("picture", at, i < from ? "PR_C1" : "PR_C2");
        }
    }
    // Kept between frames, as it remembers the side last chosen; otherwise the bubble could change
    // sides without need.
    GuideSpeech speech;
    // Empty until the first Update, which is how that one knows to fit again.
    std::optional<Vec2> last;
    Vec2 off; // from there, on its way
};

PerRun<std::array<Ref<GuideBubble>, Places>> bubbles;
float GuideBubble::HeightOf(PosType place) {
    const Ref<GuideBubble> bubble = (*bubbles)[std::size_t(place)];
    return bubble ? bubble->size.y + 10 : 0;
}

// ---- The hand

class Hand : public Widget {
public:
    // The type decides which of the fields below count: from, to and picture for a slide, widget
    // for a button, thing and above for something on the board.
    UI_HandControl::HandType type = UI_HandControl::HandType::Close;
    Ref<DrawnObject> thing;
    std::string widget, picture;
    Ref<Cell> from, to;
    // 0 leaves the choice to Point, so an angle of exactly 0 can't be asked for.
    float angle = 0;
    // The two angles in degrees between which Lean swings; with both at 0 the hand doesn't swing.
    Vec2 sway;
    Vec2 above; // the thing, in the world

    // After the camera has moved.
    void LateUpdate() override {
        constexpr float round = 2.2f, tap = 0.8f, isNew = 20;
        if (!Board::Current()) return;
        seconds += Time::Delta();
        if (seconds < isNew) Quiet::Break(); // he looks on, and learns
        BringIntoView();
        if (type == UI_HandControl::HandType::SlideByTwoCell) {
            if (!from || !to) return;
            // First it comes down on what is to be taken, and rests there longest.
            const float at = std::fmod(seconds, round) / round;
            // Of a round of 2.2 seconds the finger comes down in the first 0.44, rests until 0.92,
            // glides to the goal until 1.89 and stays there. It fades in and out over the first
            // and last 0.18, which hides the leap back.
            press = std::clamp(1 - at / 0.2f, 0.f, 1.f);
            const float way = std::clamp((at - 0.42f) / 0.44f, 0.f, 1.f), eased = way * way * (3 - 2 * way);
            Point(View::ToPixels(WorldPoint(from->Center() + (to->Center() - from->Center()) * eased)));
            GetObject().SetAlpha(std::clamp(std::min(at, 1 - at) / 0.08f, 0.f, 1.f));
            return;
        }
        const auto target = Target();
        if (target) Point(*target);
        GetObject().SetAlpha(target ? 1.f : 0.f); // it waits until there is something to point at
        // Up and down once in 0.8 seconds: on the point at 0, farthest from it at 0.4.
        press = 0.5f - 0.5f * std::cos(seconds / tap * 2 * std::numbers::pi_v<float>);
    }
    void Draw(const Brush& brush) override {
        constexpr float side = 150;
        if (!picture.empty()) brush.Picture(picture, {}, 120);
        // The tip of the finger is at the point, however it is turned.
        const float turned = GetObject().World().angle * std::numbers::pi_v<float> / 180;
        // A greater press means farther from the point: the picture's middle is 66 units below it
        // at 0 and 90 at 1.
        const Vec2 off{side * 0.14f, -side * (0.44f + 0.16f * press)};
        brush.Picture(
            "GuideHand",
            {off.x * std::cos(turned) - off.y * std::sin(turned), off.x * std::sin(turned) + off.y * std::cos(turned)},
            side);
    }

    std::vector<PixelPoint> Way() const {
        if (type == UI_HandControl::HandType::SlideByTwoCell)
            return from && to ? std::vector{View::ToPixels(from->Center()), View::ToPixels(to->Center())}
                              : std::vector<PixelPoint>();
        const auto target = Target();
        return target ? std::vector{*target} : std::vector<PixelPoint>();
    }

private:
    std::optional<PixelPoint> Target() const {
        if (type == UI_HandControl::HandType::FollowUIObject) {
            const auto found = WidgetRoot::Find(widget);
            // Looked up by name each time, so the hand finds a widget that was made anew or comes
            // later.
            return found ? std::optional(found->centre) : std::nullopt;
        }
        return thing ? std::optional(View::ToPixels(thing->Position2D() + above)) : std::nullopt;
    }
    // Two fingers may have moved the view away, and the dark lets nobody move it back.
    void BringIntoView() {
        constexpr float patience = 0.6f, beside = 1.5f;
        // A hand over a button ends here: the camera can't bring a widget nearer.
        if (type == UI_HandControl::HandType::SlideByTwoCell ? !from || !to : !thing) return;
        const WorldPoint first = thing ? WorldPoint(thing->Position2D()) : WorldPoint(from->Center());
        const WorldPoint last = thing ? first : WorldPoint(to->Center());
        const Input& input = Input::Instance();
        const auto isReached = [](WorldPoint at) {
            return MasterObjectMover::IsInsideSelectionArea(View::ToPixels(at));
        };
        const bool isSeen = isReached(first) && isReached(last);
        // Only time without a touch counts, so the view isn't pulled away under the player's
        // fingers.
        unseen = isSeen || input.IsTouched() ? 0 : unseen + Time::Delta();
        if (unseen < patience) return;
        unseen = 0;
        const Vec2 half = (last - first) * 0.5f;
        const float wide = Screen::UIWidth() / Screen::UIHeight;
        // Half the way, measured by height or by width over the screen's proportion, plus a
        // margin. From (0, 0) to (8, 2) on a screen twice as wide as high: max(1, 4 / 2) + 1.5 =
        // 3.5.
        const float needed = std::max(std::abs(half.y), std::abs(half.x) / wide) + beside;
        CameraManager& camera = CameraManager::Instance();
        const float zoom = CameraManager::Zoom();
        // A view that already shows enough keeps its zoom; it is only widened, and not beyond
        // zoomMax.
        camera.MoveAndScaleCamera(first + half, zoom, std::min(std::max(zoom, needed), camera.zoomMax), 0.6f, {});
    }
    void Point(PixelPoint at) {
        // It comes from the lower right; from the other side where the screen ends there, and at its lower edge from
        // above.
        constexpr float fromLowerRight = 34, fromAbove = 180, room = 140;
        const Vec2 place = Screen::ToUI(at) * (Screen::UIHeight / 2);
        const bool hasRoom = place.x + room < Screen::UIWidth() / 2;
        const float usual = IsFromAbove(at.y) ? fromAbove : hasRoom ? fromLowerRight : -fromLowerRight;
        GetObject().SetAngle((angle != 0 ? angle : usual) + Lean());
        GetObject().SetPosition(Vec3(place));
    }
    // From upright to the one side, on to the other, and the same way back.
    float Lean() const {
        constexpr float out = 0.6f, over = 0.4f;
        // The time runs to 1 second and back again. With a sway of -12 and 6 the lean is -12 at
        // 0.6 seconds, 6 at 1, -12 at 1.4 and 0 at 2.
        const float turn = std::fmod(seconds, 2 * (out + over)), at = std::min(turn, 2 * (out + over) - turn);
        const auto soft = [](float share) { return 0.5f - 0.5f * std::cos(share * std::numbers::pi_v<float>); };
        return at < out ? sway.x * soft(at / out) : sway.x + (sway.y - sway.x) * soft((at - out) / over);
    }
    float seconds = 0, press = 0, unseen = 0;
};
// The second hand is independent: Close and NewHand leave it alone, and IndicateType and Way don't
// report it. TapAlso with an empty name takes it away.
PerRun<Ref<Hand>> hand, second;

Hand& MakeHand(UI_HandControl::HandType type, float angle) {
    Hand& made = Widget::Make<Hand>(UIManager::GetUIParent(UILayer::UITutor), "Hand", {200, 200});
    made.type = type;
    made.angle = angle;
    return made;
}
Hand& NewHand(UI_HandControl::HandType type, float angle) {
    // At most one main hand is shown, so the earlier one goes first; the new one starts its motion
    // from the beginning.
    UI_HandControl::Close();
    Hand& made = MakeHand(type, angle);
    *hand = made;
    return made;
}
void Remove(PerRun<Ref<Hand>>& which) {
    // The slot is emptied before the object is destroyed, so nobody gets a hand that is on its way
    // out.
    if (const Ref<Hand> shown = std::exchange(*which, nullptr)) Scene::Instance().Destroy(shown->GetObject());
}
} // namespace

// ---- Who speaks, and where

// A new player hears her before he has woken her.
float GuideSpeech::FaceWidth() {
    // 0 means that no face is drawn, and SizeOf and Add then leave no room for one.
    return !Game::InAHomeArea() || DrawnObject::IsExists("NPC_A") ? 190 : 0;
}
Vec2 GuideSpeech::SizeOf(Vec2 bubble) {
    const float face = FaceWidth();
    return face > 0 ? Vec2{bubble.x + face, std::max(bubble.y + Lower, face + Lower)} : bubble;
}
Rect GuideSpeech::Add(Panel& panel, Vec2 middle, Vec2 bubble) {
    // The picture is wider than the column kept for it by Lower on either side, so it reaches a
    // little over the bubble's edge.
    const float face = FaceWidth(), side = face + 2 * Lower;
    const Rect whole(middle, SizeOf(bubble));
    const float foot = whole.Bottom() + (face > 0 ? Lower : 0);
    const Rect place = Rect::Sides(whole.Right() - bubble.x, foot, whole.Right(), foot + bubble.y);
    panel.Add<Box>("bubble", place, Skin::Style(Look::Bubble));
    if (face > 0)
        panel.Add<Sprite>("guide", {{whole.Left() + face / 2, whole.Bottom() + side / 2}, {side, side}},
                          NPCObject::SkinOf("NPC_A_Dialog"));
    // The bubble alone, without the face: the room in which the caller lays out its content.
    return place;
}
Rect GuideSpeech::Around(const Rect& one, const Rect& other) {
    return Rect::Sides(std::min(one.Left(), other.Left()), std::min(one.Bottom(), other.Bottom()),
                       std::max(one.Right(), other.Right()), std::max(one.Top(), other.Top()));
}
Rect GuideSpeech::WithHand(const Bounds& pixels) {
    constexpr Vec2 hand{130, 160};
    const float unit = float(Screen::Instance().height) / Screen::UIHeight;
    const Vec2 tip = Screen::ToUI(PixelPoint(pixels.centre)) * (Screen::UIHeight / 2);
    // Extents are half sizes, hence the 2. At two pixels to the unit, extents of 50 pixels give a
    // rectangle 50 units wide.
    const Rect place(tip, pixels.extents * (2 / unit));
    return Around(place, IsFromAbove(pixels.centre.y)
                             ? Rect::Sides(tip.x - hand.x / 2, tip.y, tip.x + hand.x / 2, tip.y + hand.y)
                             : Rect::Sides(tip.x, tip.y - hand.y, tip.x + hand.x, tip.y));
}
Vec2 GuideSpeech::Beside(const Rect& about, Vec2 size) {
    constexpr float gap = 18, edge = 8;
    // Above, below, right, left. Of sides that cover equally little the earlier one wins.
    constexpr Vec2 sides[] = {{0, 1}, {0, -1}, {1, 0}, {-1, 0}};
    // The distance between the two middles at which they clear each other with the gap.
    const Vec2 apart = about.extents + size * 0.5f + Vec2{gap, gap};
    const Rect middles = Rect(Screen::UIWidth(), Screen::UIHeight).Inside(edge + size.x / 2, edge + size.y / 2);
    const auto at = [&](Vec2 way) {
        // Held on the screen, which may push the bubble back over what it speaks of; covered
        // measures by how much.
        return Vec2{std::clamp(about.centre.x + way.x * apart.x, middles.Left(), middles.Right()),
                    std::clamp(about.centre.y + way.y * apart.y, middles.Bottom(), middles.Top())};
    };
    // How much of it lies over what it speaks of.
    const auto covered = [&](Vec2 way) {
        const Vec2 off = at(way) - about.centre;
        // With apart at (200, 100) and the bubble held at a height of 70, min(200, 30) - 1 = 29 is
        // covered. The 1 forgives rounding.
        return std::max(0.f, std::min(apart.x - std::abs(off.x), apart.y - std::abs(off.y)) - 1);
    };
    // The side is kept as long as it is free, so the bubble doesn't flit about while things move a
    // little.
    if (covered(sides[side]) > 0) side = std::size_t(std::ranges::min_element(sides, {}, covered) - std::begin(sides));
    covers = covered(sides[side]) > 0;
    return at(sides[side]);
}

void UI_GuideTextControl::Execute(PosType at, const std::string& term, SpriteType picture) {
    Close(at);
    // As an unsigned number a negative place is huge, so one comparison catches both ends.
    if (std::size_t(at) >= Places) return;
    GuideBubble& bubble = Widget::Make<GuideBubble>(UIManager::GetUIParent(UILayer::UITutor), "GuideText", {});
    bubble.place = at;
    bubble.term = term;
    bubble.picture = picture;
    bubble.Fit();
    bubble.GetObject().SetScale(0.6f);
    Tweens::New(bubble.GetObject()).Append(bubble.GetObject(), 0.3f, ScaleTo({1, 1}), OutBack);
    (*bubbles)[std::size_t(at)] = bubble;
}
void UI_GuideTextControl::Close(PosType at) {
    if (std::size_t(at) >= Places) return;
    if (const Ref<GuideBubble> bubble = std::exchange((*bubbles)[std::size_t(at)], nullptr))
        Scene::Instance().Destroy(bubble->GetObject());
}
void UI_GuideTextControl::CloseAll() {
    for (int i = 0; i < Places; ++i) Close(PosType(i));
}
bool UI_GuideTextControl::OnButton(PosType at, std::function<void()> call) {
    const Ref<GuideBubble> bubble = std::size_t(at) < Places ? (*bubbles)[std::size_t(at)] : nullptr;
    // To be called after Execute, which makes a new bubble without a function. False tells the
    // caller that no button is there to wait for.
    if (!bubble || !bubble->HasButton()) return false;
    bubble->onButton = std::move(call);
    return true;
}

void UI_HandControl::Follow(const Ref<DrawnObject>& thing, float angle, Vec2 above) {
    // Without a thing the hand that is shown stays as it is.
    if (!thing) return;
    Hand& made = NewHand(HandType::FollowSenceObject, angle);
    made.thing = thing;
    made.above = above;
    if (!thing->RequiresCellPlacement()) made.above.y += 0.25f; // it hangs in the air
    // Sway works on the hand in the slot, so it has to come after NewHand.
    if (UI_TutorManager::IsRunning("RingLevel")) Sway(-12, 6);
    if (UI_TutorManager::IsRunning("RingLevel2")) Sway(-8, -3);
}
void UI_HandControl::Follow(const std::string& widget, float angle) {
    if (!widget.empty()) NewHand(HandType::FollowUIObject, angle).widget = widget;
}
void UI_HandControl::Slide(const Ref<Cell>& from, const Ref<Cell>& to, const std::string& picture, float angle) {
    if (!from || !to) return;
    Hand& made = NewHand(HandType::SlideByTwoCell, angle);
    made.from = from;
    made.to = to;
    made.picture = picture;
}
void UI_HandControl::Sway(float from, float to) {
    if (*hand) (*hand)->sway = {from, to};
}
void UI_HandControl::Close() {
    Remove(hand);
}
void UI_HandControl::TapAlso(const std::string& widget) {
    Remove(second);
    if (widget.empty()) return;
    Hand& made = MakeHand(HandType::FollowUIObject, 0);
    made.widget = widget;
    *second = made;
}
UI_HandControl::HandType UI_HandControl::IndicateType() {
    // Close also stands for no hand at all; ShowWay compares this to decide whether to draw the
    // hand anew.
    return *hand ? (*hand)->type : HandType::Close;
}
std::vector<PixelPoint> UI_HandControl::Way() {
    return *hand ? (*hand)->Way() : std::vector<PixelPoint>();
}
