#pragma once
#include "engine/Pch.h"

class DrawnObject;
struct LevelData;

enum class CameraStateID : std::int32_t {
    Idle,
    PreDragBuffer,
    Drag,
    DragResidual,
    GlideToFollowTarget,
    Follow,
    JumpToObject,
    JumpToPosition,
    GlideToPosition
};

// The view of the board: the finger moves it and it glides on a moment, two fingers or the wheel zoom it, and the game
// sends it to whatever the player should see. What it sees stands in View.
class CameraManager : public Singleton<CameraManager>, public Living {
public:
    static constexpr float SwoopSpeed = 0.075f; // of the way that is left, in each frame

    // The zoom at which what stands over things has its own size.
    static constexpr float StartingZoom = 7;

    // No finger moves or zooms it, and it follows nothing.
    bool isLocked = false;
    float zoomMin = 4.8f, zoomMax = 9.8f;
    // Its centre springs back into these.
    Bounds bounds;

    // For an area that was just built; on a first visit it shows the start, else what was saved stays.
    void EnterLevel(const LevelData* level, const Bounds& area, bool firstVisit);

    CameraStateID CurrentState() const { return state; }
    bool CameraBeingDragged() const { return state == CameraStateID::Drag; }
    bool CameraInPreDragBuffer() const { return state == CameraStateID::PreDragBuffer; }
    static WorldPoint Position();
    static void SetPosition(WorldPoint to);
    // Half the height that is seen, in world units.
    static float Zoom();
    static void SetZoom(float size);

    // Parts of the screen that are covered, in pixels: the target is shown in the middle of the rest.
    struct Margins {
        int left = 0, right = 0, bottom = 0, top = 0;
    };
    // Glides there; the speed lasts until a glide with a completion has ended.
    void SwoopTo(WorldPoint to, const Margins& covered);
    void SwoopTo(WorldPoint to) { SwoopTo(to, Margins{}); }
    void SwoopTo(WorldPoint to, std::function<void()> onComplete, float speed = SwoopSpeed);
    // There at the end of this frame, without a way. A glide, or a swipe of the finger, is over.
    void CenterAt(WorldPoint to, std::function<void()> onComplete = {});
    WorldPoint SentTo() const { return focusPoint; } // last, wherever the finger has moved it since
    void SetFollowTarget(DrawnObject& object, bool useGlide);
    void ClearFollowTarget();
    void SetCameraCenterOffset(const Margins& covered);
    void ReleaseForTutor() { state = CameraStateID::Idle; }
    // A flight from one zoom to another; the hand is off the board meanwhile.
    void MoveAndScaleCamera(WorldPoint to, float startSize, float endSize, float seconds,
                            std::function<void()> onComplete);

    // Its part of a frame, after the mover's.
    void LateUpdate_Custom();

    // ---- Nothing uses these yet

    // There in the next frame, without a way.
    void CenterOn(DrawnObject& object);
    // It moves from side to side only: at its height, or along the middle of an outline in the world. Without the lock
    // the outline draws it back to its middle from beyond its bounds. Both are over in the next area.
    bool LockedToHorizontal = false;
    std::vector<WorldPoint> poly;
    // Seen in the areas of events only.
    Ref<Object> BackgroundImage;

private:
    void UpdateState();
    bool CheckForDrag();
    void CheckForEdgeScrolling();
    void DisplaceCamera(Vec2 move);
    void StartResidualGlide();
    void UpdateResidualGlide();
    // True when it is as near as that, and then is there.
    bool GlideTowards(WorldPoint to, float speed, float tolerance);
    void RunCompletion();
    WorldPoint InBounds(WorldPoint point) const;
    float MidLine(float x) const;
    WorldPoint OnLine(WorldPoint point) const;
    void CheckForZoom();
    void StayInBounds();
    void ApplyCameraShake();

    CameraStateID state = CameraStateID::Idle;
    Ref<DrawnObject> target;
    WorldPoint focusPoint;
    Vec2 centerOffset;
    float swoopSpeed = SwoopSpeed;
    std::function<void()> onTransitionComplete;
    PixelPoint initialDragTapLocation;
    bool mayEdgeScroll = false; // with what is dragged now
    std::vector<Vec2> dragDisplacementHistory;
    Vec2 residualVelocityAtMouseUp; // in a frame
    float residualSeconds = 0;
    Vec2 lastShake;
};
