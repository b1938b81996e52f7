/*
 * Lets the player drag a spade from a round button onto the board and dig a thing away once a
 * question is answered. The drag handlers, the answers and the tweens move one state on: None,
 * Hide while the button fades, Drag with a Spade on the board, OpenTip, Remove, Display while the
 * button returns, and None again. Entering Drag marks the things on the board, leaving it unmarks
 * them. Giving up and finishing both lead through ClearRemoveICon. Whether a thing may go is asked
 * anew at each step, since the board goes on meanwhile.
 */
#include "hud/RemoveTool.h"
#include "board/Board.h"
#include "board/DragMarks.h"
#include "board/DrawnObject.h"
#include "board/MasterObjectMover.h"
#include "engine/Screen.h"
#include "engine/Time.h"
#include "foundation/Game.h"
#include "foundation/Terms.h"
#include "hud/MainScreen.h"
#include "hud/UIPanel_RemovePopup.h"
#include "motion/Effects.h"
#include "objects/NPCObject.h"
#include "ui/GuideGate.h"
#include "ui/Messages.h"
#include "ui/Popups.h"
#include "ui/Toast.h"

namespace {
// Signed movements are added up, so a way back counts against it: steps of 6 and 5 to the right
// make 11 and start the spade, while 30 to the left must first be made good.
constexpr float DragStart = 10;              // so far up or to the right until the spade leaves its button
constexpr float RemoveSeconds = 2.5f;        // a thing takes so long to go
constexpr float DustAt[] = {0.6f, 1.8f};     // under the spade meanwhile
constexpr Colour DarkRed = Rgb(0xB3261E);    // of the spade where there is nothing for it
constexpr Colour GroundHere = Rgb(0xFFF3A0); // of the ground below it
constexpr Colour Flash = Rgb(0xFFD21F);      // below all others that it may take
} // namespace

// ---- The spade on the board

class Spade : public Drawable {
public:
    Spade() {
        layer = SortingLayer::Ground;
        order = 10;
    }
    static Spade& Make() {
        Object& root = Scene::Instance().Create("RemoveButton");
        Spade& spade = root.Add<Spade>();
        spade.picture = root.AddChild("Chanzi").Add<Picture>();
        spade.picture->name = "Chanzi";
        spade.picture->size = 1.5f;
        spade.picture->offset = {0.05f, 0.95f};
        spade.picture->layer = SortingLayer::Above;
        return spade;
    }
    void Show(WorldPoint at, const Ref<DrawnObject>& over, bool isOnCell = false) {
        thing = over;
        onCell = isOnCell;
        GetObject().SetPosition(Vec3(over ? over->Position2D() : at));
        picture->tint.colour = DarkRed;
        picture->tint.amount = over ? 0 : 0.6f;
    }
    void Dig() { picture->GetObject().Add<Digging>(); }

    // The ground flashes below all that it may take, in a few steps: those are no new pictures.
    void Draw(Canvas& canvas) override {
        // Time is cut to one beat of 1.2 seconds before it becomes a float, so a long session
        // costs no precision. The rounding leaves seven values from 0.3 to 1: at 0.3 seconds pulse
        // is 0.5, three steps of six, and alpha 0.65.
        constexpr float steps = 6, least = 0.3f;
        const float pulse = 0.5f - 0.5f * std::cos(float(std::fmod(Time::Now(), 1.2) / 1.2) * 6.2832f);
        const float alpha = least + 0.7f * std::round(pulse * steps) / steps;
        for (const Ref<DrawnObject>& one : takable)
            if (one && one != thing)
                DragMarks::DrawFootprint(canvas, *one->Definition(), one->Position2D(), Flash, alpha);
        const float bright = DragMarks::Pulse();
        if (thing)
            DragMarks::DrawFootprint(canvas, *thing->Definition(), thing->Position2D(), GroundHere, bright);
        else if (onCell)
            DragMarks::DrawFootprint(canvas, 1, 1, WorldPoint(GetObject().World().position.XY()), GroundHere, bright);
    }
    // The whole board, as Draw paints below things far from the spade too.
    Bounds WorldBounds() const override { return Board::Current() ? Board::Current()->GetBounds() : Bounds(); }
    std::vector<Ref<DrawnObject>> takable;

private:
    // Down into the ground, and up again with a heap of earth.
    struct Digging : PictureMotion {
        double begun = Time::Now();
        Pose Now() override {
            constexpr double stroke = 1.2;
            const float share = float(std::fmod(Time::Now() - begun, stroke) / stroke);
            // The first half of a stroke sinks the spade from 0.14 to -0.16, the second lifts it
            // again. The lever is 0 at both ends of that second half and 1 in its middle, at share
            // 0.75: 16 * 0.25 * 0.25. So the tilt reaches -28 there and doesn't jump.
            const float down = share < 0.5f ? InQuad(share * 2) : 1 - OutQuad(share * 2 - 1);
            const float lever = share < 0.5f ? 0 : 4 * (share - 0.5f) * (1 - share) * 4;
            return {.shift = {0, 0.14f - 0.3f * down}, .angle = -28 * lever};
        }
    };
    Ref<Picture> picture;
    Ref<DrawnObject> thing;
    bool onCell = false;
};

// ---- Its button

RemoveTool::RemoveTool() : RoundButton("icon_Spade", Say("screen.main.spade")) {
    onClick = [this] { OnBtnRemoveClick(); };
    onPress = [this](bool down) {
        if (!down) return;
        OnTouched->Raise();
        // The drag has to follow the finger that pressed this button, not another one on the
        // screen. Without a fresh touch on it the mouse is followed.
        finger = Touches::Mouse;
        for (const Touch& touch : Input::Instance().touches)
            if (touch.phase == Touch::Phase::Began && Touches::Under(touch.position) == this) finger = touch.finger;
    };
    onDrag = [this](Vec2 delta) { OnBtnRemoveDrag(delta); };
    onDragEnd = [this] { OnBtnRemoveDragEnd(); };
}
void RemoveTool::Install() {
    Templates::Add<UIPanel_RemovePopup>();
    Popups::InTheWay.Enter("the spade in the hand", IsInHand);
    MainScreen::AddIcon({.name = "imgRemove",
                         .place = MainScreen::Place::LowerLeft,
                         .rank = 40,
                         .open = [] { return !GuideGate::IsLegal_Local(SoftGuideType::lockShovel); },
                         .make = [](Widget& parent, const std::string& name) -> Widget& {
                             return parent.Add<RemoveTool>(name, {132, 132});
                         }});
}
void RemoveTool::Awake() {
    RoundButton::Awake();
    *current = *this;
}
// The main screen is built anew, or its area is left.
void RemoveTool::OnDestroy() {
    // The dimmed things belong to the board, and the spade is an object of its own in the scene.
    // Neither goes with the button: without this the things would stay pale and the spade would
    // lie about.
    RemoveLevelObjectsFlash();
    if (removeIcon) Scene::Instance().Destroy(removeIcon->GetObject());
}

bool RemoveTool::CanRemove(const DrawnObject& thing) {
    return thing.CanRemove() && thing.IsInLandToPlay() && !thing.Part<NPCObject>();
}

void RemoveTool::OnBtnRemoveClick() {
    if (removeState == None)
        UIPanel_EasyPopup::Open(
            {.title = Say("window.remove.hint.title"), .content = Say("window.remove.hint.message")});
}

void RemoveTool::OnBtnRemoveDrag(Vec2 delta) {
    // While the question is open or the digging runs, a drag isn't even noted, so its end does
    // nothing either. During Hide and Display it is noted but moves nothing; Fade reads that flag.
    if (!Game::InAHomeArea() || removeState == OpenTip || removeState == Remove) return;
    RemoveIconDragging = true;
    MasterObjectMover::Instance().DeselectActiveObject();
    if (removeState == Drag) return UpdateDragPosition();
    if (removeState != None) return;
    removeDragDeltaXY += delta;
    if (removeDragDeltaXY.x <= DragStart && removeDragDeltaXY.y <= DragStart) return;
    SetRemoveButtonState(Hide);
    Fade(false, 0.35f, OutQuad, [this] {
        // The spade must exist before the state becomes Drag, because AddLevelObjectsFlash writes
        // into its list without a check.
        CreateRemoveIcon();
        SetRemoveButtonState(Drag);
        UpdateDragPosition();
    });
}
void RemoveTool::OnBtnRemoveDragEnd() {
    if (!std::exchange(RemoveIconDragging, false)) return;
    removeDragDeltaXY = {};
    OpenRemoveTip();
}

void RemoveTool::SetRemoveButtonState(RemoveButtonStateID to) {
    if (removeState == to) return;
    if (removeState == Drag) RemoveLevelObjectsFlash();
    removeState = to;
    if (removeState == Drag) AddLevelObjectsFlash();
}
// What is begun with the finger on the button ends only with it there, and the other way round.
void RemoveTool::Fade(bool comes, float seconds, Ease ease, std::function<void()> then) {
    if (fading) fading->Kill();
    fading = Tweens::New(*this)
                 .Append(
                     *this, seconds,
                     [comes](RemoveTool& self, float t) {
                         // A fade out goes on only while the finger holds the button, a fade in
                         // only while it doesn't. If the finger lets go halfway through the 0.35
                         // seconds, no spade is made, and OpenRemoveTip decides what comes next.
                         if (self.RemoveIconDragging != comes) self.GetObject().SetAlpha(comes ? t : 1 - t);
                     },
                     ease)
                 .OnEnd([this, comes, then = std::move(then)] {
                     if (RemoveIconDragging != comes) then();
                 });
}

// ---- On the board

PixelPoint RemoveTool::FingerPosition() const {
    for (const Touch& touch : Input::Instance().touches)
        if (touch.finger == finger) return touch.position;
    return Input::Instance().mouse;
}
// None where there is nothing, or where a panel or a button lies over the board.
Ref<DrawnObject> RemoveTool::UnderFinger() const {
    const PixelPoint at = FingerPosition();
    const Ref<Board> board = Board::Current();
    const Ref<Cell> cell = board && !Touches::Covers(at) ? board->GetCell(View::ToWorld(at)) : nullptr;
    return cell && !cell->Fogged() ? cell->Occupant() : nullptr;
}

void RemoveTool::CreateRemoveIcon() {
    if (!removeIcon) removeIcon = Spade::Make();
}
void RemoveTool::UpdateDragPosition() {
    if (!removeIcon) return;
    const WorldPoint at = View::ToWorld(FingerPosition());
    const Ref<Cell> cell = Board::Current() ? Board::Current()->GetCell(at) : nullptr;
    const Ref<DrawnObject> thing = UnderFinger();
    // The cell goes along even when its thing may not be taken: the spade is red then, but the
    // ground below it is still lit. Off the board the spade follows the finger freely.
    removeIcon->Show(cell ? cell->Center() : at, thing && CanRemove(*thing) ? thing : nullptr, bool(cell));
}

void RemoveTool::AddLevelObjectsFlash() {
    // Both lists are filled once, when the drag begins. Things in fog are neither marked nor
    // dimmed, so nothing betrays them.
    for (const Ref<DrawnObject>& thing : DrawnObject::GetCellObjectList()) {
        if (!thing || thing->InFog()) continue;
        if (CanRemove(*thing))
            removeIcon->takable.push_back(thing);
        else {
            thing->FillAlpha(0.4f);
            dimmed.push_back(thing);
        }
    }
}
void RemoveTool::RemoveLevelObjectsFlash() {
    if (removeIcon) removeIcon->takable.clear();
    // The exchange empties the list, so a second call, as in OnDestroy after a finished drag,
    // finds nothing to restore.
    for (const Ref<DrawnObject>& thing : std::exchange(dimmed, {}))
        if (thing) thing->FillClear();
}

void RemoveTool::OpenRemoveTip() {
    const Ref<DrawnObject> thing = UnderFinger(); // also when the finger was faster than the spade
    if (!thing || !CanRemove(*thing) || GuideGate::IsTutoring()) {
        ClearRemoveICon();
        if (thing) Toast::ShowScreenFlyTip(Say("message.error.removeObjects"));
        return;
    }
    SetRemoveButtonState(OpenTip);
    // The main screen may be built anew behind the question, with another button: then that one does the work.
    const auto opened = UIPanel_RemovePopup::Open({.templateName = thing->GetPrefabName(),
                                                   .funAction =
                                                       [thing] {
                                                           if (*current) (*current)->DoRemoveDrawnObject(thing);
                                                       },
                                                   .closeAction =
                                                       [] {
                                                           if (*current) (*current)->ClearRemoveICon();
                                                       }});
    // Without a panel no answer would come, and the state would stay OpenTip, where drags are
    // ignored.
    if (!opened) ClearRemoveICon();
}
// Behind the question the board went on: the thing may have merged, or be something else by now.
void RemoveTool::DoRemoveDrawnObject(const Ref<DrawnObject>& thing) {
    SetRemoveButtonState(Remove);
    if (thing) MasterObjectMover::Instance().DeselectIfActiveObject(*thing, false);
    // If the thing has gone, may no longer go or refuses to die, nothing is taken and OnRemove
    // stays silent.
    if (!thing || !CanRemove(*thing) || !thing->TrySetToSetToDying(DeathReasonID::Clear, RemoveSeconds))
        return ClearRemoveICon();
    OnRemove->Raise(*thing);
    const WorldPoint at = thing->Position2D();
    CreateRemoveIcon();
    removeIcon->Show(at, thing);
    removeIcon->Dig();
    Sequence& work = Tweens::New(*this);
    for (const float seconds : DustAt)
        work.CallAt(seconds, [thing] {
            if (thing) Effects::Play(ParticleSystemConfig::WorkerDoingRelease, thing->Position2D());
        });
    work.CallAt(RemoveSeconds, [this, at] {
        Effects::Play(ParticleSystemConfig::CloudSmoke, at);
        ClearRemoveICon();
    });
}
void RemoveTool::ClearRemoveICon() {
    if (removeIcon) Scene::Instance().Destroy(removeIcon->GetObject());
    // Cleared before the state changes: leaving Drag then passes over the spade's list and only
    // restores the dimmed things.
    removeIcon = nullptr;
    SetRemoveButtonState(Display);
    // Only the end of this fade leads to None, where a new drag can begin. Whoever grabs the
    // button sooner halts the fade; the end of that drag calls OpenRemoveTip, which starts a new
    // fade if there is nothing to take.
    Fade(true, 0.65f, InQuad, [this] {
        removeDragDeltaXY = {};
        SetRemoveButtonState(None);
    });
}
