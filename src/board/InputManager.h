#pragma once
#include "engine/Input.h"

class Cell;
class DrawnObject;

// The pointer as the world sees it: the first finger that is down, or the mouse where none is; and the two fingers of a
// pinch.
// A frame's late part runs LateUpdate_PlayingState, the camera, and then FinalUpdate.
class InputManager : public Singleton<InputManager> {
public:
    // Off while a game within the game has the fingers, or the camera flies.
    bool allowDrag = true;
    bool IsZoomDisabled = false;

    static PixelPoint MouseFingerPosition();
    static WorldPoint MouseFingerPositionWorldSpace();
    // 0 to 1 from the lower left corner of the screen.
    static Vec2 MouseFingerPercent();
    // Since the last frame. A finger that takes over from another one hasn't moved yet.
    static Vec2 MouseFingerFrameDisplacement();
    // The number of the finger, or Touches::Mouse.
    static int Finger();
    static int FingerCount();

    static bool IsDown();
    static bool InputJustPressed();
    static bool InputJustReleased();
    // Also true in the frame in which the pointer is lifted.
    static bool MainActionDown();
    // Thresholds of movement are in inches, so that they fit every screen.
    static float ScreenToInches(float pixels);

    // Whether a widget has this pointer, or lies under it. Nobody asks while nothing is pressed.
    static bool UI_HasPriority();
    // Of those that are neither dead nor in fog, the one in front.
    static Ref<DrawnObject> ObjectUnderCursor();
    static Ref<Cell> CellUnderCursor();
    static Ref<DrawnObject> GetObjectUnderScreenPoint(PixelPoint at);
    // What flies there has no time for a finger. Only a drag is meant for what lies below.
    static bool IsTapRefused();
    // By its cell alone.
    static Ref<DrawnObject> GetTutorTouchObjectUnderCell(PixelPoint at);

    // Two fingers, both of them in the last frame too.
    static bool ZoomTouch_IsZooming();
    // The point between them, now and in the last frame.
    static PixelPoint ZoomTouchCenter();
    static PixelPoint LastZoomTouchCenter();
    // How much the fingers or the wheel ask for: more than 0 shows things larger.
    static float ZoomUnits();

    static void LateUpdate_PlayingState();
    static void FinalUpdate();

    // ---- Nothing uses it yet

    // Whatever is seen there in front of all else, also what is no thing of the board.
    static Ref<Object> SceneObjectUnderCursor();

private:
    // Where a finger was; where it is, if it is new.
    PixelPoint Before(const Touch& touch) const;

    // As they were in the frame before.
    std::vector<Touch> lastTouches;
    PixelPoint lastMouse;
    // Looked for at most once a frame.
    std::optional<bool> uiHasPriority;
    std::optional<Ref<DrawnObject>> objectUnderCursor;
};
