#include "board/InputManager.h"
#include "board/Board.h"
#include "board/DrawnObject.h"
#include "board/MasterObjectMover.h"
#include "definitions/MatchObjectDefinition.h"
#include "engine/Drawable.h"
#include "engine/Screen.h"
#include "engine/widgets/Touches.h"
#include "ui/GuideGate.h"

namespace {
// What a pinch over the whole screen, and a notch of the wheel, count for.
constexpr float PinchToZoom = 2.5f, NotchToZoom = 0.1f;

bool Lifted(const Touch& touch) {
    return touch.phase == Touch::Phase::Ended || touch.phase == Touch::Phase::Cancelled;
}
// The one that counts: the first that is still there, or the one just lifted. None while the mouse is the pointer.
const Touch* Pointer() {
    const auto& touches = Input::Instance().touches;
    if (touches.empty()) return nullptr;
    const auto down = std::ranges::find_if_not(touches, Lifted);
    return &(down == touches.end() ? touches.front() : *down);
}
PixelPoint Between(PixelPoint a, PixelPoint b) {
    return a + (b - a) * 0.5f;
}

// What a finger at the point touches, the front-most first.
std::vector<Drawable*> TouchedAt(WorldPoint point) {
    std::vector<Drawable*> touched;
    for (Drawable* drawable : Drawable::All())
        if (drawable->Touched(point)) touched.push_back(drawable);
    std::ranges::sort(touched, [](const Drawable* a, const Drawable* b) {
        if (a->layer != b->layer) return a->layer > b->layer;
        if (a->order != b->order) return a->order > b->order;
        return a->GetObject().World().position.z < b->GetObject().World().position.z;
    });
    return touched;
}
// It hangs before all, also before what a tree below it bears, and waits for an answer.
Ref<DrawnObject> FindGlassCase(const std::vector<Drawable*>& among) {
    for (const Drawable* drawable : among)
        if (const Ref<DrawnObject> object = drawable->GetObject().GetInParents<DrawnObject>();
            object && !object->Dead() && object->GetPrefabName().starts_with("BalloonCase") &&
            object->IsInASelectableState() && GuideGate::MaySelect(*object))
            return object;
    return {};
}
// The walls of a castle hide whole cells, and so do trees that stand there for ever, or on land that can't be reached
// yet: what lies there is in reach all the same.
bool IsWall(const DrawnObject& object, const Drawable& touched) {
    const bool isLarge = object.GetMetaCell().Area() > 1;
    const bool stays = object.Isolated() || (object.Definition() && object.Definition()->IsCantRemove());
    return (isLarge || stays) && object.GetPicture().Get() == &touched;
}
} // namespace

// ---- The pointer

int InputManager::Finger() {
    const Touch* touch = Pointer();
    return touch ? touch->finger : Touches::Mouse;
}
int InputManager::FingerCount() {
    return int(Input::Instance().touches.size());
}
PixelPoint InputManager::MouseFingerPosition() {
    const Touch* touch = Pointer();
    return touch ? touch->position : Input::Instance().mouse;
}
WorldPoint InputManager::MouseFingerPositionWorldSpace() {
    return View::ToWorld(MouseFingerPosition());
}
Vec2 InputManager::MouseFingerPercent() {
    const PixelPoint at = MouseFingerPosition();
    const Screen& screen = Screen::Instance();
    return {at.x / float(screen.width), at.y / float(screen.height)};
}
PixelPoint InputManager::Before(const Touch& touch) const {
    const auto before = std::ranges::find(lastTouches, touch.finger, &Touch::finger);
    return before == lastTouches.end() ? touch.position : before->position;
}
Vec2 InputManager::MouseFingerFrameDisplacement() {
    const Touch* touch = Pointer();
    return MouseFingerPosition() - (touch ? Instance().Before(*touch) : Instance().lastMouse);
}

bool InputManager::IsDown() {
    const Touch* touch = Pointer();
    return touch ? !Lifted(*touch) : Input::Instance().mouseDown;
}
bool InputManager::InputJustPressed() {
    const Touch* touch = Pointer();
    return touch ? touch->phase == Touch::Phase::Began : Input::Instance().mousePressed;
}
bool InputManager::InputJustReleased() {
    const Touch* touch = Pointer();
    return touch ? Lifted(*touch) : Input::Instance().mouseReleased;
}
bool InputManager::MainActionDown() {
    return FingerCount() == 1 || IsDown() || InputJustReleased();
}
float InputManager::ScreenToInches(float pixels) {
    const float dpi = Screen::Instance().dpi;
    return pixels / (dpi > 0 ? dpi : 96);
}

// ---- What lies under it

bool InputManager::UI_HasPriority() {
    if (!MainActionDown()) return false;
    auto& known = Instance().uiHasPriority;
    if (!known) known = Touches::Instance().Has(Finger()) || Touches::Covers(MouseFingerPosition());
    return *known;
}

Ref<DrawnObject> InputManager::GetObjectUnderScreenPoint(PixelPoint at) {
    Ref<DrawnObject> heldBack, moving;
    const auto touched = TouchedAt(View::ToWorld(at));
    if (const Ref<DrawnObject> glassCase = FindGlassCase(touched)) return glassCase;
    for (const Drawable* drawable : touched) {
        // What hangs over a thing belongs to it.
        const Ref<DrawnObject> object = drawable->GetObject().GetInParents<DrawnObject>();
        if (!object || object->Dead() || object->InFog()) continue;
        // What flies over the land and wants no finger lets it through.
        if (!object->RequiresCellPlacement() && !object->IsInASelectableState()) continue;
        if (IsWall(*object, *drawable))
            if (const Ref<DrawnObject> behind = GetTutorTouchObjectUnderCell(at))
                if (GuideGate::MaySelect(*behind)) return behind;
        // A lesson looks through what it holds back, and so does an open drawer; and what flies past isn't meant if
        // something stands there.
        const bool isMeant = GuideGate::MaySelect(*object) && MasterObjectMover::MayTouch(object.Get());
        if (isMeant && object->Idle()) return object;
        if (Ref<DrawnObject>& other = isMeant ? moving : heldBack; !other) other = object;
    }
    // Beside the picture, but still on its cell.
    const Ref<DrawnObject> standing = heldBack ? nullptr : GetTutorTouchObjectUnderCell(at);
    if (standing && standing->Idle()) return standing;
    if (moving) return moving;
    return heldBack ? heldBack : standing;
}
bool InputManager::IsTapRefused() {
    return std::ranges::any_of(TouchedAt(MouseFingerPositionWorldSpace()), [](const Drawable* drawable) {
        const Ref<DrawnObject> thing = drawable->GetObject().GetInParents<DrawnObject>();
        return thing && !thing->RequiresCellPlacement() && thing->Idle() && thing->OnLivingLand() &&
               thing->Definition()->Selectable && !thing->IsInASelectableState() &&
               drawable->layer != SortingLayer::Ground;
    });
}
Ref<DrawnObject> InputManager::GetTutorTouchObjectUnderCell(PixelPoint at) {
    const WorldPoint point = View::ToWorld(at);
    const Ref<Board> board = Board::Current();
    const Ref<Cell> cell = board ? board->GetCell(point) : nullptr;
    if (!cell || !cell->Occupied() || cell->Fogged() || cell->Dead() || cell->Isolated()) return {};
    if (cell->IsNail()) return cell->Occupant(); // it fills the cell
    const Vec2 off = point - cell->Center();
    return std::abs(off.x) < 0.75f && std::abs(off.y) < 0.45f ? cell->Occupant() : nullptr;
}
Ref<DrawnObject> InputManager::ObjectUnderCursor() {
    auto& known = Instance().objectUnderCursor;
    if (known) return *known;
    const PixelPoint at = MouseFingerPosition();
    // A lesson points at cells, and pictures of their neighbours may hang over them.
    if (GuideGate::IsTutoring()) known = GetTutorTouchObjectUnderCell(at);
    if (!known || !*known || !GuideGate::MaySelect(**known)) known = GetObjectUnderScreenPoint(at);
    return *known;
}
Ref<Object> InputManager::SceneObjectUnderCursor() {
    const auto touched = TouchedAt(MouseFingerPositionWorldSpace());
    return touched.empty() ? nullptr : Ref<Object>(touched.front()->GetObject());
}
Ref<Cell> InputManager::CellUnderCursor() {
    const Ref<Board> board = Board::Current();
    return board ? board->GetCell(MouseFingerPositionWorldSpace()) : nullptr;
}

// ---- Zooming

bool InputManager::ZoomTouch_IsZooming() {
    const auto& now = Input::Instance().touches;
    const auto& before = Instance().lastTouches;
    return now.size() == 2 && before.size() == 2 && now[0].finger == before[0].finger &&
           now[1].finger == before[1].finger && !UI_HasPriority();
}
PixelPoint InputManager::ZoomTouchCenter() {
    const auto& touches = Input::Instance().touches;
    return Between(touches.at(0).position, touches.at(1).position);
}
PixelPoint InputManager::LastZoomTouchCenter() {
    const auto& touches = Instance().lastTouches;
    return Between(touches.at(0).position, touches.at(1).position);
}
float InputManager::ZoomUnits() {
    if (Instance().IsZoomDisabled) return 0;
    const Input& input = Input::Instance();
    if (ZoomTouch_IsZooming()) {
        const auto& before = Instance().lastTouches;
        const float spread = (input.touches[1].position - input.touches[0].position).Length() -
                             (before[1].position - before[0].position).Length();
        return spread / (float(Screen::Instance().width + Screen::Instance().height) / 2) * PinchToZoom;
    }
    // Over a panel the wheel moves its lists.
    return input.wheel != 0 && !Touches::Covers(input.mouse) ? input.wheel * NotchToZoom : 0;
}

// ---- A frame

void InputManager::LateUpdate_PlayingState() {
    if (Instance().allowDrag) MasterObjectMover::Instance().LateUpdate_Custom();
}
void InputManager::FinalUpdate() {
    InputManager& self = Instance();
    self.lastTouches = Input::Instance().touches;
    self.lastMouse = Input::Instance().mouse;
    self.uiHasPriority.reset();
    self.objectUnderCursor.reset();
}
