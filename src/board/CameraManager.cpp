#include "board/CameraManager.h"
#include "board/Board.h"
#include "board/DrawnObject.h"
#include "board/InputManager.h"
#include "board/MasterObjectMover.h"
#include "definitions/LevelData.h"
#include "engine/Drawable.h"
#include "engine/Quiet.h"
#include "engine/Screen.h"
#include "engine/Sequence.h"
#include "engine/Time.h"
#include "foundation/Game.h"
#include "motion/Tween.h"
#include "ui/GuiManager.h"

namespace {
constexpr float DragInches = 0.15f;
constexpr float ResidualDragSeconds = 0.5f;
constexpr float StillVelocity = 0.0025f;
constexpr std::size_t HistorySize = 4; // frames
constexpr float EdgeZone = 0.1f;       // of the screen
constexpr float EdgeSpeed = 0.55f / 0.075f;
constexpr float EdgePatience = 0.5f; // seconds
constexpr float OutOfBoundsSpring = 0.33f;
constexpr float SeaInSight = 3;            // so far from land the middle of the view may lie
PerRun<std::optional<WorldPoint>> restsAt; // inside its bounds

WorldPoint DrawnCenter(const DrawnObject& object) {
    const Ref<Picture> picture = object.GetPicture();
    return picture ? WorldPoint(picture->WorldBounds().centre) : object.Position2D();
}
float Frames() {
    return Time::Delta() / Time::Step;
}
} // namespace

WorldPoint CameraManager::Position() {
    return View::Instance().centre;
}
void CameraManager::SetPosition(WorldPoint to) {
    View::Instance().centre = to;
}
float CameraManager::Zoom() {
    return View::Instance().size;
}
void CameraManager::SetZoom(float size) {
    View::Instance().size = size;
}

void CameraManager::EnterLevel(const LevelData* level, const Bounds& area, bool firstVisit) {
    Tweens::Instance().KillOf(*this);
    state = CameraStateID::Idle;
    target = nullptr;
    centerOffset = {};
    swoopSpeed = SwoopSpeed;
    onTransitionComplete = nullptr;
    bounds = area;
    restsAt->reset();
    zoomMin = 4.8f;
    zoomMax = level && level->IsEventLevel() ? 8.2f : 9.8f;
    isLocked = level && level->IsEventLevel_Type2_ScorePuzzle();
    LockedToHorizontal = false;
    poly.clear();
    InputManager::Instance().allowDrag = true;
    if (firstVisit) {
        SetPosition(WorldPoint(area.centre));
        if (level && level->StartCameraVars) {
            const LevelData::StartView& start = *level->StartCameraVars;
            SetPosition(start.centre);
            SetZoom(start.zoom);
            constexpr float higher = 1.267f; // so that a squarer screen sees as much of the land from side to side
            if (GuiManager::Aspect4x3())
                SetZoom(level->StartZoom4x3Override > 0 ? level->StartZoom4x3Override : start.zoom * higher);
        }
    }
    SetZoom(std::clamp(Zoom(), zoomMin, zoomMax));
}

// ---- Sent by the game

void CameraManager::SetCameraCenterOffset(const Margins& covered) {
    // The middle of what is free lies off the middle of the screen by half the difference of the margins.
    centerOffset =
        Vec2{float(covered.right - covered.left), float(covered.top - covered.bottom)} * (0.5f / View::PixelsPerUnit());
}
void CameraManager::SwoopTo(WorldPoint to, const Margins& covered) {
    SetCameraCenterOffset(covered);
    if (LockedToHorizontal) centerOffset.y = 0;
    focusPoint = OnLine(to);
    state = CameraStateID::GlideToPosition;
}
void CameraManager::SwoopTo(WorldPoint to, std::function<void()> onComplete, float speed) {
    onTransitionComplete = std::move(onComplete);
    SwoopTo(to);
    swoopSpeed = speed;
}
void CameraManager::CenterAt(WorldPoint to, std::function<void()> onComplete) {
    onTransitionComplete = std::move(onComplete);
    centerOffset = {};
    focusPoint = to;
    state = CameraStateID::JumpToPosition;
}
void CameraManager::CenterOn(DrawnObject& object) {
    target = object;
    centerOffset = {};
    state = CameraStateID::JumpToObject;
}
void CameraManager::SetFollowTarget(DrawnObject& object, bool useGlide) {
    if (isLocked) return;
    target = object;
    centerOffset = {};
    state = useGlide ? CameraStateID::GlideToFollowTarget : CameraStateID::Follow;
}
void CameraManager::ClearFollowTarget() {
    if (state != CameraStateID::GlideToFollowTarget && state != CameraStateID::Follow) return;
    target = nullptr;
    centerOffset = {};
    state = CameraStateID::Idle;
}
void CameraManager::MoveAndScaleCamera(WorldPoint to, float startSize, float endSize, float seconds,
                                       std::function<void()> onComplete) {
    constexpr float moveLater = 0.2f;
    SetZoom(startSize);
    InputManager::Instance().allowDrag = false;
    isLocked = true;
    const WorldPoint from = Position();
    Tweens::New(*this)
        .Append(*this, seconds, [=](CameraManager&, float t) { SetZoom(std::lerp(startSize, endSize, t)); })
        .Insert(moveLater, *this, std::max(0.f, seconds - moveLater),
                [=](CameraManager&, float t) { SetPosition(from + (to - from) * t); })
        .OnEnd([this, onComplete = std::move(onComplete)] {
            InputManager::Instance().allowDrag = true;
            isLocked = false;
            if (onComplete) onComplete();
        });
}
// It may send the camera on its next way.
void CameraManager::RunCompletion() {
    const auto complete = std::exchange(onTransitionComplete, nullptr);
    if (complete) Guarded("CameraManager.onTransitionComplete", complete);
}

// ---- A frame

void CameraManager::LateUpdate_Custom() {
    if (state != CameraStateID::Idle) Quiet::Break();
    mayEdgeScroll = mayEdgeScroll && MasterObjectMover::IsDraggingObject();
    const float height = Position().y;
    UpdateState();
    CheckForZoom();
    // What it glides to lies inside them; on its way it may cross the open sea.
    if (state != CameraStateID::GlideToPosition && state != CameraStateID::GlideToFollowTarget) StayInBounds();
    if (LockedToHorizontal) SetPosition({Position().x, poly.empty() ? height : MidLine(Position().x)});
    ApplyCameraShake();
    if (BackgroundImage) BackgroundImage->SetActive(Game::InAnEventArea());
}

void CameraManager::UpdateState() {
    switch (state) {
    case CameraStateID::Idle:
        if (!CheckForDrag()) CheckForEdgeScrolling();
        break;
    case CameraStateID::PreDragBuffer: {
        const Vec2 moved = InputManager::MouseFingerPosition() - initialDragTapLocation;
        if (InputManager::InputJustReleased() || !InputManager::IsDown())
            state = CameraStateID::Idle;
        else if (!isLocked && InputManager::ScreenToInches(moved.Length()) >= DragInches)
            state = CameraStateID::Drag;
        break;
    }
    case CameraStateID::Drag:
        // Two fingers hold the land themselves, see CheckForZoom.
        if (InputManager::ZoomTouch_IsZooming())
            dragDisplacementHistory.clear();
        else
            DisplaceCamera(InputManager::MouseFingerFrameDisplacement() * (-1 / View::PixelsPerUnit()));
        if (InputManager::InputJustReleased() || !InputManager::IsDown()) StartResidualGlide();
        break;
    case CameraStateID::DragResidual:
        if (!CheckForDrag()) UpdateResidualGlide();
        break;
    case CameraStateID::GlideToFollowTarget:
        if (!target)
            ClearFollowTarget();
        else if (!CheckForDrag() && GlideTowards(DrawnCenter(*target), SwoopSpeed, 0.01f))
            state = CameraStateID::Follow;
        break;
    case CameraStateID::Follow:
        if (!target)
            ClearFollowTarget();
        else {
            SetPosition(InBounds(DrawnCenter(*target) + centerOffset));
            CheckForDrag();
        }
        break;
    case CameraStateID::JumpToObject:
        if (target) SetPosition(DrawnCenter(*target));
        state = CameraStateID::Idle;
        break;
    case CameraStateID::JumpToPosition:
        SetPosition(focusPoint);
        state = CameraStateID::Idle;
        RunCompletion();
        break;
    case CameraStateID::GlideToPosition:
        // Whoever takes hold of the land, or of a thing on it, doesn't want it to slide away.
        if (const bool holdsThing = bool(MasterObjectMover::Instance().ActiveObject()); CheckForDrag() || holdsThing) {
            if (holdsThing) state = CameraStateID::Idle;
            // Whoever waited for the view to arrive must not wait for ever, nor for another glide.
            RunCompletion();
        } else if (GlideTowards(focusPoint, swoopSpeed, 0.1f)) {
            state = CameraStateID::Idle;
            centerOffset = {};
            if (onTransitionComplete) swoopSpeed = SwoopSpeed;
            RunCompletion();
        }
        break;
    }
}
bool CameraManager::GlideTowards(WorldPoint to, float speed, float tolerance) {
    const WorldPoint goal = InBounds(to + centerOffset);
    const WorldPoint next = Position() + (goal - Position()) * (speed * Frames());
    const bool there = (goal - next).Length() <= tolerance;
    SetPosition(there ? goal : next);
    return there;
}

// ---- Moved by the finger

bool CameraManager::CheckForDrag() {
    if (!InputManager::InputJustPressed() || InputManager::UI_HasPriority()) return false;
    initialDragTapLocation = InputManager::MouseFingerPosition();
    const Ref<DrawnObject> under = InputManager::ObjectUnderCursor();
    const bool movesObject = InputManager::Instance().allowDrag && under && under->IsInADraggableState() &&
                             MasterObjectMover::MayTouch(under.Get()) &&
                             !MasterObjectMover::HasSelectedObjectAndClickOnDifferentObject() &&
                             MasterObjectMover::MainActionResidesInsideSelectionArea();
    if (movesObject) return false;
    target = nullptr;
    centerOffset = {};
    state = CameraStateID::PreDragBuffer;
    dragDisplacementHistory.clear();
    return true;
}
void CameraManager::DisplaceCamera(Vec2 move) {
    SetPosition(Position() + move);
    dragDisplacementHistory.push_back(move);
    if (dragDisplacementHistory.size() > HistorySize) dragDisplacementHistory.erase(dragDisplacementHistory.begin());
}
// As fast as the finger was. In the frame in which it is lifted it hardly moves any more, so that one doesn't count.
void CameraManager::StartResidualGlide() {
    state = CameraStateID::DragResidual;
    residualSeconds = ResidualDragSeconds;
    residualVelocityAtMouseUp = {};
    if (dragDisplacementHistory.size() < 2) return;
    dragDisplacementHistory.pop_back();
    for (const Vec2 move : dragDisplacementHistory)
        residualVelocityAtMouseUp += move * (1 / float(dragDisplacementHistory.size()));
}
void CameraManager::UpdateResidualGlide() {
    const float left = std::max(0.f, residualSeconds / ResidualDragSeconds);
    const Vec2 velocity = residualVelocityAtMouseUp * (left * left * left);
    SetPosition(Position() + velocity * Frames());
    residualSeconds -= Time::Delta();
    if (velocity.Length() <= StillVelocity) state = CameraStateID::Idle;
}
// What is dragged to the edge of the screen takes the view along. What is taken up there, or beside it, may be meant
// for its neighbour: that does so once the finger has been elsewhere, or rests.
void CameraManager::CheckForEdgeScrolling() {
    if (isLocked || !MasterObjectMover::IsDraggingObject() || MasterObjectMover::IsDraggingOverBasket()) return;
    const auto beyond = [](float at) {
        const float share = std::clamp(at, 0.f, 1.f); // a mouse may have left the window
        return std::min(0.f, share - EdgeZone) + std::max(0.f, share - 1 + EdgeZone);
    };
    const Vec2 at = InputManager::MouseFingerPercent();
    const Vec2 way{beyond(at.x), beyond(at.y)};
    const float moved = (InputManager::MouseFingerPosition() - initialDragTapLocation).Length() / View::PixelsPerUnit();
    const bool isElsewhere = way == Vec2() && moved > Board::TileH;
    if (isElsewhere || MasterObjectMover::Instance().SecondsAtRest() > EdgePatience) mayEdgeScroll = true;
    if (!mayEdgeScroll) return;
    const float pixels = Time::Delta() * EdgeSpeed * float(Screen::Instance().width);
    SetPosition(Position() + way * (pixels / View::PixelsPerUnit()));
}

// ---- Zoom and bounds

void CameraManager::CheckForZoom() {
    if (isLocked) return;
    const bool pinched = InputManager::ZoomTouch_IsZooming();
    const float units = InputManager::ZoomUnits();
    if (units == 0 && !pinched) return;
    // What lay between the fingers, or under the mouse, stays there.
    const PixelPoint before = pinched ? InputManager::LastZoomTouchCenter() : InputManager::MouseFingerPosition();
    const PixelPoint now = pinched ? InputManager::ZoomTouchCenter() : before;
    const WorldPoint held = View::ToWorld(before);
    SetZoom(std::clamp(Zoom() * (1 - 1.2f * units), zoomMin, zoomMax));
    SetPosition(Position() + (held - View::ToWorld(now)));
}
WorldPoint CameraManager::InBounds(WorldPoint point) const {
    const WorldPoint inside{std::clamp(point.x, bounds.Left(), bounds.Right()),
                            std::clamp(point.y, bounds.Bottom(), bounds.Top())};
    // The corners of the box are open sea, where nobody would find home again.
    const Ref<Board> board = Board::Current();
    return board ? board->NearLand(inside, SeaInSight) : inside;
}
// Half way between the highest and the lowest edge of the outline there.
float CameraManager::MidLine(float x) const {
    std::optional<float> low, high;
    for (std::size_t i = 0; i < poly.size(); ++i) {
        const WorldPoint a = poly[i], b = poly[(i + 1) % poly.size()];
        if (x <= std::min(a.x, b.x) || x >= std::max(a.x, b.x)) continue;
        const float y = std::lerp(a.y, b.y, (x - a.x) / (b.x - a.x));
        low = std::min(low.value_or(y), y);
        high = std::max(high.value_or(y), y);
    }
    return low ? (*low + *high) / 2 : bounds.centre.y;
}
WorldPoint CameraManager::OnLine(WorldPoint point) const {
    if (!poly.empty()) return {point.x, MidLine(point.x + centerOffset.x)};
    return LockedToHorizontal ? WorldPoint(point.x, Position().y) : point;
}
void CameraManager::StayInBounds() {
    const WorldPoint at = Position();
    if (at == *restsAt) return; // to look for the nearest land takes a while
    WorldPoint inside = InBounds(at);
    if (!poly.empty() && !(inside == at)) inside.y = MidLine(at.x);
    SetPosition(at + (inside - at) * OutOfBoundsSpring);
    if (Position() == at) *restsAt = at;
}
// By differences, so that it ends where it began.
void CameraManager::ApplyCameraShake() {
    const Vec2 shake = ::Tween::CameraShake();
    SetPosition(Position() + (shake - lastShake));
    lastShake = shake;
}
