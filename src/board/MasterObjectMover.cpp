#include "board/MasterObjectMover.h"
#include "board/Board.h"
#include "board/CameraManager.h"
#include "board/DrawnObject.h"
#include "board/InputManager.h"
#include "definitions/MatchObjectDefinition.h"
#include "engine/Screen.h"
#include "engine/Time.h"
#include "engine/widgets/Touches.h"
#include "foundation/Game.h"
#include "ui/GuideGate.h"

namespace {
constexpr float TapSeconds = 0.6f, HoldSeconds = 0.5f;
constexpr float PinchSeconds = 0.2f; // by then both fingers are there
constexpr float DragInches = 0.1f;
constexpr float EdgeShare = 0.035f;   // of the screen
constexpr float AimInches = 0.05f;    // less is a finger that rests
constexpr float TrembleInches = 0.3f; // the map may slide so far below one that only taps

// Let go there, a joker merges, a helper finishes a site, and a castle eats.
bool IsUsedUpThere(const DrawnObject& thing) {
    const MetaCell& there = thing.TargetMetaCell();
    return (thing.OriginalDefinition()->IsBoostCR() && thing.EnoughMatchPartners()) ||
           (there && thing.FindEater(there.GetOccupants()));
}
void LayBeside(DrawnObject& thing) {
    const MatchObjectDefinition& kind = *thing.OriginalDefinition();
    const MetaCell beside = Board::Current()->GetEmptyMetaCellNear(thing.TargetMetaCell(), kind.WidthInTiles,
                                                                   kind.HeightInTiles, {.allowOverlapOfCenter = false});
    thing.ClearMatchPartners();
    thing.SetTargetMetaCell(beside ? beside : thing.GetMetaCell());
    thing.TrySwitchToSwooping();
}
void SendBack(DrawnObject& thing) {
    thing.ClearMatchPartners();
    thing.SetTargetMetaCell(thing.GetMetaCell());
    thing.TrySwitchToSwooping();
}
} // namespace

// ---- What others ask

bool MasterObjectMover::IsDraggingObject() {
    return Instance().activeObject && Instance().state == ObjectMovementStateID::ObjectDragging;
}
bool MasterObjectMover::IsDragObject(const DrawnObject& object) const {
    return state == ObjectMovementStateID::ObjectDragging && activeObject == &object;
}
bool MasterObjectMover::IsDraggingOverBasket() {
    return IsDraggingObject() && Instance().isOverBasket;
}
bool MasterObjectMover::HasSelectedObjectAndClickOnDifferentObject() {
    const Ref<DrawnObject> active = Instance().activeObject;
    return active && InputManager::IsDown() && !(InputManager::ObjectUnderCursor() == active);
}
bool MasterObjectMover::MainActionResidesInsideSelectionArea() {
    return IsInsideSelectionArea(InputManager::MouseFingerPosition());
}
bool MasterObjectMover::IsInsideSelectionArea(PixelPoint at) {
    const auto inside = [](float share) { return share >= EdgeShare && share <= 1 - EdgeShare; };
    return inside(at.x / float(Screen::Instance().width)) && inside(at.y / float(Screen::Instance().height));
}

// ---- Letting go

void MasterObjectMover::DeselectActiveObject(bool calledFromDrawnObjectDeselect) {
    const bool dragged = std::exchange(state, ObjectMovementStateID::None) == ObjectMovementStateID::ObjectDragging;
    // Forgotten first: the thing calls back.
    const Ref<DrawnObject> object = std::exchange(activeObject, nullptr);
    if (!object) return;
    // If it went while it was dragged, the finger doesn't pick up what happens to lie below.
    if (dragged && StillDown()) ignoringInputUntilMouseUp = true;
    if (dragged) OnDragEnded->Raise(*object);
    if (!calledFromDrawnObjectDeselect) object->Deselect();
}
void MasterObjectMover::DeselectIfActiveObject(const DrawnObject& object, bool calledFromDrawnObjectDeselect) {
    if (activeObject == &object) DeselectActiveObject(calledFromDrawnObjectDeselect);
}
// What dies or flies away in the hand is let go.
bool MasterObjectMover::VerifyActiveObject() {
    if (activeObject && activeObject->State() != MatchStateID::Dying &&
        activeObject->State() != MatchStateID::FlyingToUI)
        return true;
    DeselectActiveObject();
    return false;
}

// ---- A frame

void MasterObjectMover::LateUpdate_Custom() {
    if (!InputManager::MainActionDown() || InputManager::InputJustPressed()) lastPinch.reset();
    if (IsFingerOnPanels()) return;
    // A press that began under a panel is over only when the finger is lifted, even if the panel has closed before.
    if (Game::IsModalShowingInLevel()) {
        ignoringInputUntilMouseUp = ignoringInputUntilMouseUp || InputManager::IsDown();
        return;
    }
    if (ignoringInputUntilMouseUp) {
        ignoringInputUntilMouseUp = InputManager::IsDown();
        return;
    }
    if (Game::IsSimulationPaused()) return;
    const CameraManager& camera = CameraManager::Instance();
    const bool isPinch = InputManager::FingerCount() > 1;
    // Fingers that move the map or zoom it tap nothing, also if they end where they began.
    const float slid = (View::Instance().centre - viewAtAim).Length() * View::PixelsPerUnit();
    isTapRefused |= isPinch || (camera.CameraBeingDragged() && InputManager::ScreenToInches(slid) > TrembleInches);
    if (camera.CameraBeingDragged()) return;
    if (isPinch) return Pinch();
    if (!activeObject && camera.CameraInPreDragBuffer()) return;

    switch (state) {
    case ObjectMovementStateID::None:
        return Update_None();
    case ObjectMovementStateID::ObjectSelected_MouseDown:
        return Update_ObjectSelected_MouseDown();
    case ObjectMovementStateID::ObjectDragging:
        return Update_ObjectDragging();
    case ObjectMovementStateID::NoObjectSelected_MouseDown:
        return Update_NoObjectSelected_MouseDown();
    }
}

bool MasterObjectMover::IsFingerOnPanels() const {
    // What the finger has taken up stays with it wherever it goes: over the chain that a hold brings up, bubbles and
    // buttons.
    const bool holds = activeObject && FingerIsThere() && !Touches::Instance().Has(finger);
    const bool isLetGo = activeObject && state == ObjectMovementStateID::ObjectDragging && !StillDown();
    return !holds && !isLetGo && InputManager::UI_HasPriority();
}
void MasterObjectMover::Pinch() {
    // The finger that is lifted last belongs to it, too.
    if (!IsDraggingObject() && Touches::Instance().HaveMoved()) lastPinch = Time::Now();
    if (!activeObject) return;
    // It began on a thing: lifting its fingers is no tap, and moves nothing.
    if (state == ObjectMovementStateID::ObjectSelected_MouseDown) {
        TakeHold();
        sincePress = TapSeconds;
    }
    // Its first finger has moved already: that was meant for the map.
    if (state == ObjectMovementStateID::ObjectDragging && activeObject->GetMetaCell() && sincePress < PinchSeconds) {
        SendBack(*activeObject);
        DeselectActiveObject();
        ignoringInputUntilMouseUp = true;
    }
}

void MasterObjectMover::Update_None() {
    // A view that can't be moved leaves its edges to the things.
    if (!InputManager::IsDown() || !(CameraManager::Instance().isLocked || MainActionResidesInsideSelectionArea()))
        return;
    const Ref<DrawnObject> target = InputManager::ObjectUnderCursor();
    if (target && MayTouch(target.Get())) TrySelectObject(*target);
    if (!activeObject && MayTouch(nullptr)) CheckForTouchingLand();
}
void MasterObjectMover::TrySelectObject(DrawnObject& target) {
    if (!target.IsInASelectableState() || !GuideGate::MaySelect(target)) return;
    activeObject = target;
    Begin(ObjectMovementStateID::ObjectSelected_MouseDown);
    TakeHold();
    target.Select();
    OnSelected->Raise(target);
}
bool MasterObjectMover::IsFree() const {
    return !activeObject && InputManager::IsDown() && InputManager::FingerCount() <= 1 && !ignoringInputUntilMouseUp &&
           !Game::IsSimulationPaused() && !Game::IsModalShowingInLevel();
}
void MasterObjectMover::TakeUp(DrawnObject& thing) {
    activeObject = thing;
    Begin(ObjectMovementStateID::ObjectDragging);
    originalClickPointOffsetFromRoot = {};
    thing.Select();
    thing.StartingDrag();
}
void MasterObjectMover::TakeHold() {
    originalClickPoint = InputManager::MouseFingerPosition();
    originalClickPointOffsetFromRoot = View::ToPixels(activeObject->Position2D()) - originalClickPoint;
}
void MasterObjectMover::Begin(ObjectMovementStateID to) {
    state = to;
    finger = InputManager::Finger();
    originalClickPoint = InputManager::MouseFingerPosition();
    viewAtAim = View::Instance().centre;
    sincePress = heldStill = atRest = 0;
    isOverBasket = false;
    isTapRefused = InputManager::IsTapRefused();
}
void MasterObjectMover::CheckForTouchingLand() {
    const Ref<Board> board = Board::Current();
    if (!board) return;
    ForgetChosen();
    const GridPoint at = Board::MapWorldToGrid(InputManager::MouseFingerPositionWorldSpace());
    pressedFog = board->Fog().GetFogGroupId(int(std::floor(at.x)), int(std::floor(at.y)));
    const Ref<Cell> cell = InputManager::CellUnderCursor();
    if (pressedFog == FogGroupID::NONE && cell && cell->Dead())
        OnDeadLandTouched->Raise(*cell);
    else if (pressedFog != FogGroupID::NONE || !cell || !cell->Occupied())
        Begin(ObjectMovementStateID::NoObjectSelected_MouseDown);
}

// The finger that holds it may be lifted while another one stays: that one holds nothing.
bool MasterObjectMover::StillDown() const {
    return InputManager::IsDown() && InputManager::Finger() == finger;
}
// Also in the frame in which it is lifted: it may have moved until then.
bool MasterObjectMover::FingerIsThere() const {
    return StillDown() || (InputManager::InputJustReleased() && InputManager::Finger() == finger);
}
bool MasterObjectMover::MovedFarEnoughToInitiateDrag() const {
    const Vec2 moved = InputManager::MouseFingerPosition() - originalClickPoint;
    return InputManager::ScreenToInches(moved.Length()) > DragInches;
}
bool MasterObjectMover::WasTap() const {
    return !isTapRefused && !lastPinch && sincePress < TapSeconds && !MovedFarEnoughToInitiateDrag();
}

bool MasterObjectMover::IsOnceMore() {
    constexpr std::uint64_t hurry = 20; // frames
    const std::uint64_t now = Time::Instance().frame;
    const bool isThere = InputManager::ScreenToInches((originalClickPoint - lastTap.at).Length()) < DragInches;
    const bool isGone = !lastTap.thing || lastTap.thing->State() == MatchStateID::Dying ||
                        lastTap.thing->State() == MatchStateID::FlyingToUI;
    if ((activeObject->Guid() >= lastTap.nextGuid || isGone) && now - lastTap.frame <= hurry && isThere) return true;
    lastTap = {*DrawnObject::s_guidCounter, now, originalClickPoint, activeObject};
    return false;
}

void MasterObjectMover::Update_ObjectSelected_MouseDown() {
    if (!VerifyActiveObject()) return;
    sincePress += Time::Delta();
    const bool draggable = activeObject->IsInADraggableState();
    if (draggable && FingerIsThere() && MovedFarEnoughToInitiateDrag()) {
        state = ObjectMovementStateID::ObjectDragging;
        ForgetChosen();
        activeObject->StartingDrag();
        Update_ObjectDragging();
    } else if (!StillDown()) {
        if (WasTap() && !IsOnceMore() && !SwapWithChosen())
            Guarded("DrawnObject.Tapped", [&] { activeObject->Tapped(); });
        DeselectActiveObject();
    } else if (draggable && !lastPinch)
        HoldStill();
}
void MasterObjectMover::ForgetChosen() {
    if (const Ref<DrawnObject> before = std::exchange(chosenByTap, nullptr)) before->SetShining(false);
}
// True when the tap was for the one that was chosen before.
bool MasterObjectMover::SwapWithChosen() {
    if (!*AllowTapTapToSwapObjects) return false;
    const Ref<DrawnObject> first = chosenByTap, second = activeObject;
    ForgetChosen();
    if (!second->CanDrag()) return false;
    if (first && first != second && first->Idle() && second->Idle()) {
        DeselectActiveObject();                                                  // what is held is nobody's partner
        if (first->TrySwapObjectWith_OrMatchOverlap(*second)) first->Deselect(); // settles it on its target
        return true;
    }
    chosenByTap = second;
    second->SetShining(true);
    return false;
}
void MasterObjectMover::HoldStill() {
    if (!activeObject->GetMetaCell() || GuideGate::IsTutoring()) return;
    const float before = heldStill;
    heldStill += Time::Delta();
    if (before <= HoldSeconds && heldStill > HoldSeconds) OnHeld->Raise(*activeObject);
}

bool MasterObjectMover::ViewHasSlid() const {
    return (View::Instance().centre - viewAtAim).Length() > Board::TileW / 4;
}
WorldPoint MasterObjectMover::DragPoint() const {
    return View::ToWorld(InputManager::MouseFingerPosition() + originalClickPointOffsetFromRoot);
}
void MasterObjectMover::Update_ObjectDragging() {
    if (!VerifyActiveObject()) return;
    sincePress += Time::Delta();
    atRest += Time::Delta();
    if (const PixelPoint at = InputManager::MouseFingerPosition();
        FingerIsThere() && InputManager::ScreenToInches((at - lastAim).Length()) > AimInches) {
        lastAim = at;
        viewAtAim = View::Instance().centre;
        atRest = 0;
    }
    isOverBasket = IsSeenOverBasket(*activeObject) || IsOverBasket(*activeObject);
    if (FingerIsThere() && GuideGate::MayDrag()) DragAlong(*activeObject);
    if (StillDown() || !VerifyActiveObject()) return;
    DrawnObject& object = *activeObject;
    if (IsOverBasket(object)) {
        OnDroppedIntoBasket->Raise(object);
        return object.PlayerDroppedFromDrag_ByZooPack();
    }
    const bool isPinchsEnd = lastPinch && Time::Now() - *lastPinch < PinchSeconds;
    if ((isOverBasket || isPinchsEnd) && object.GetMetaCell())
        SendBack(object);
    else if (ViewHasSlid() && IsUsedUpThere(object))
        LayBeside(object); // he hadn't chosen what lies there
    Guarded("DrawnObject.PlayerDroppedFromDrag", [&] { object.PlayerDroppedFromDrag(); });
    DeselectActiveObject(); // settles it on its target
}
void MasterObjectMover::DragAlong(DrawnObject& object) {
    const bool overBasket = IsDraggingOverBasket();
    const WorldPoint point = DragPoint();
    const Ref<Board> board = Board::Current();
    const bool needsCells = object.RequiresCellPlacement() && board;
    MetaCell target;
    if (needsCells && !overBasket && board->InBounds(point, true)) target = board->GetForceMetaCell(point, object);
    if (const Ref<Cell> anchor = target.Anchor(); !anchor || GuideGate::MayDrop(*anchor))
        object.UpdateDragOrClickTargetCell(target);
    if (!target || object.State() == MatchStateID::SwoopingToCell) object.SetUserDirectedOnGridSwoop(bool(target));
    if (!object.Dragging_CanBeMovedMOM()) return;

    const WorldPoint before = object.Position2D();
    // A lesson shows by the thing itself where it may go, so it hangs on the finger everywhere.
    if (!needsCells || overBasket || GuideGate::IsTutoring())
        object.SetRootPosition(point);
    else if (!target) // beyond the land it still follows the finger
        object.SetTargetMetaCell(board->GetForceMetaCell(point, object));
    object.OnDrag(point - before);
}

void MasterObjectMover::Update_NoObjectSelected_MouseDown() {
    sincePress += Time::Delta();
    if (StillDown()) return;
    state = ObjectMovementStateID::None;
    if (pressedFog == FogGroupID::NONE)
        OnLandReleased->Raise(WasTap());
    else if (WasTap())
        FogMap::OnTapped->Raise(pressedFog);
}
