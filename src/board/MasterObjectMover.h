#pragma once
#include "engine/Hook.h"
#include "foundation/FogGroupID.h"

class Cell;
class DrawnObject;

enum class ObjectMovementStateID : std::int32_t {
    None,
    ObjectSelected_MouseDown = 1,
    ObjectDragging = 8,
    NoObjectSelected_MouseDown = 9
};

// The hand on the board: takes up the thing under the finger, tells it of a tap, draws it along, and lets it go. What a
// thing makes of that is its own affair. Two fingers, a moving view or a paused game hold it; they take nothing out of
// it.
class MasterObjectMover : public Singleton<MasterObjectMover> {
public:
    // The finger took hold of a thing; it was held still for half a second.
    inline static PerRun<Signal<DrawnObject&>> OnSelected, OnHeld;
    inline static PerRun<Signal<DrawnObject&>> OnDragEnded;
    // Land that bears nothing was pressed and let go again; in a tap, or after longer or further.
    inline static PerRun<Signal<bool>> OnLandReleased;
    inline static PerRun<Signal<Cell&>> OnDeadLandTouched;
    // Whether the finger holds a dragged thing over a basket on the screen; let go there, it lands in the basket and
    // leaves the board.
    inline static const Hook<bool(const DrawnObject&)> IsOverBasket{[](const DrawnObject&) { return false; }};
    // The same of what the basket doesn't take: it has no place on the land there, and goes back where it was.
    inline static const Hook<bool(const DrawnObject&)> IsSeenOverBasket{[](const DrawnObject&) { return false; }};
    // What answers the finger now: a thing; for none the land and its fog.
    inline static const Hook<bool(const DrawnObject*)> MayTouch{[](const DrawnObject*) { return true; }};
    inline static PerRun<Signal<DrawnObject&>> OnDroppedIntoBasket;
    // A thing that was tapped stays chosen, and a tap on another one swaps the two, or merges them. Nothing sets it
    // yet.
    inline static PerRun<bool> AllowTapTapToSwapObjects;

    ObjectMovementStateID State() const { return state; }
    Ref<DrawnObject> ActiveObject() const { return activeObject; }
    static bool IsDraggingObject();
    bool IsDragObject(const DrawnObject& object) const;
    static bool IsDraggingOverBasket(); // taken by it or not
    // So long the finger has held still, with what it drags.
    float SecondsAtRest() const { return atRest; }
    // Something is held, and the finger is on something else or on nothing.
    static bool HasSelectedObjectAndClickOnDifferentObject();
    // Along the edges of the screen the finger moves the view, not things.
    static bool MainActionResidesInsideSelectionArea();
    // The same of any place.
    static bool IsInsideSelectionArea(PixelPoint at);

    // The one finger that is down holds this thing from now on, as if it had dragged it off the land: for what comes
    // out of a drawer on the screen. Only while it is free.
    void TakeUp(DrawnObject& thing);
    bool IsFree() const;
    void DeselectActiveObject(bool calledFromDrawnObjectDeselect = false);
    void DeselectIfActiveObject(const DrawnObject& object, bool calledFromDrawnObjectDeselect);

    // Its part of a frame, before the camera's.
    void LateUpdate_Custom();

private:
    bool IsFingerOnPanels() const;
    void Pinch();
    void Update_None();
    void Update_ObjectSelected_MouseDown();
    void Update_ObjectDragging();
    void Update_NoObjectSelected_MouseDown();
    void TrySelectObject(DrawnObject& target);
    void TakeHold();
    void CheckForTouchingLand();
    void HoldStill();
    void DragAlong(DrawnObject& object);
    bool SwapWithChosen();
    void ForgetChosen();
    void Begin(ObjectMovementStateID to);
    bool VerifyActiveObject();
    bool MovedFarEnoughToInitiateDrag() const;
    bool StillDown() const;
    bool FingerIsThere() const;
    bool WasTap() const;
    // A finger in a hurry taps once too often: not what has just come out of the thing that was meant.
    bool IsOnceMore();
    // The finger, moved so that the thing hangs on it where it was taken.
    WorldPoint DragPoint() const;
    // The finger rests at the edge, and the view has brought something else below it.
    bool ViewHasSlid() const;

    ObjectMovementStateID state = ObjectMovementStateID::None;
    Ref<DrawnObject> activeObject, chosenByTap;
    bool isOverBasket = false;
    int finger = 0;
    PixelPoint originalClickPoint;
    PixelPoint lastAim; // where the finger went last by itself, and what was seen then
    WorldPoint viewAtAim;
    Vec2 originalClickPointOffsetFromRoot;
    float sincePress = 0, heldStill = 0, atRest = 0;
    bool isTapRefused = false;
    struct {
        std::uint64_t nextGuid = UINT64_MAX, frame = 0; // whatever has come since has that number or a higher one
        PixelPoint at;
        Ref<DrawnObject> thing;
    } lastTap;
    FogGroupID pressedFog = FogGroupID::NONE;
    bool ignoringInputUntilMouseUp = false;
    std::optional<double> lastPinch; // when the fingers that are down moved or zoomed the map
};
