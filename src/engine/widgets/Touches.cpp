#include "engine/widgets/Touches.h"
#include "engine/Guard.h"
#include "engine/Screen.h"
#include "engine/Time.h"

// A handler may replace itself or end the widget, so it is called as a copy.
void TouchArea::Press(bool down) {
    if (auto call = onPress) call(down);
}
void TouchArea::Click() {
    if (auto call = onClick) call();
}
void TouchArea::Drag(Vec2 moved) {
    if (auto call = onDrag) call(moved);
}
void TouchArea::EndDrag() {
    if (auto call = onDragEnd) call();
}
void TouchArea::OnDisable() {
    if (pressed || dragged) Touches::Instance().Forget(*this);
}

// ---- Touches

namespace {
// What a finger clicked last, and what held that, from the inside out.
struct Clicked {
    Ref<TouchArea> area;
    std::vector<Ref<Object>> holders;
    PixelPoint at;
    std::uint64_t frame = 0, again = 0; // when, and when the place was touched last
};
PerRun<Clicked> lastClick;
bool IsSeen(const Ref<Object>& object) {
    return object && object->ActiveInScene();
}
// A hurried finger taps a button twice and more, which has gone by then with all that held it: that is not meant for
// what appears behind, neither the world nor another button. What took the button's place among its kin is meant,
// unless it costs something. So is what has opened over a button that is still there, unless it wants a thought.
bool IsOnceMore(PixelPoint at, const Ref<TouchArea>& now) {
    constexpr std::uint64_t hurry = 20; // frames
    Clicked& last = *lastClick;
    if (last.frame == 0 || Time::Instance().frame - last.again > hurry ||
        (at - last.at).Length() * Screen::UIHeight >= Touches::SmallestReach / 2 * float(Screen::Instance().height))
        return false;
    last.again = Time::Instance().frame;
    if (now && now->wantsAim && (!(now == last.area) || now->costsSince >= last.frame)) return true;
    if (last.area && last.area->GetObject().ActiveInScene())
        return now && now->wantsThought && !last.area->wantsThought && !(Touches::Under(last.at) == last.area);
    const auto left = std::ranges::find_if(last.holders, IsSeen);
    for (const Object* object = now ? &now->GetObject() : nullptr; object; object = object->Parent())
        if (left != last.holders.end() && *left == object) return false;
    return true;
}
} // namespace

Touches::Hit Touches::Find(PixelPoint at) {
    const std::vector<WidgetRoot::Seen> seen = WidgetRoot::AllSeen();
    const auto hit = [&](std::size_t i) {
        auto* area = static_cast<TouchArea*>(seen[i].widget);
        return Hit{seen[i].deaf ? nullptr : area, !area->sharesFinger};
    };
    std::optional<std::size_t> beside;
    float nearest = 0;
    for (std::size_t i = seen.size(); i-- > 0;) {
        const WidgetRoot::Seen& s = seen[i];
        const Bounds area = s.Area();
        const bool isOnIt = area.Contains(at);
        const float distance = (at - s.centre).Length();
        if (!isOnIt && distance > SmallestReach / 2 * std::abs(s.unit.y)) continue;
        if (area.extents.x <= 0 || area.extents.y <= 0) continue; // nobody sees it
        const auto* touched = dynamic_cast<TouchArea*>(s.widget);
        if (s.ghost || !touched || !s.clip.Contains(at) || !touched->Feels(at)) continue;
        // What holds a small button gives way to it; another button doesn't.
        if (isOnIt) return hit(beside && *beside < s.end ? *beside : i);
        if (!touched->wantsAim && (!beside || distance < nearest)) {
            beside = i;
            nearest = distance;
        }
    }
    return beside ? hit(*beside) : Hit{};
}

Ref<TouchArea> Touches::Around(const TouchArea& area) {
    const Object* outside = area.GetObject().Parent();
    return outside ? outside->GetInParents<TouchArea>() : nullptr;
}
Touches::Held* Touches::Get(int finger) {
    const auto found = std::ranges::find_if(held, [&](const Held& h) { return h.finger == finger && !h.over; });
    return found == held.end() ? nullptr : &*found;
}
bool Touches::Has(int finger) const {
    return std::ranges::any_of(held, [&](const Held& h) { return h.finger == finger && h.taken; });
}
bool Touches::HaveMoved() const {
    return std::ranges::any_of(held, [](const Held& h) { return !h.over && IsDrag(h.last - h.start); });
}

void Touches::Begin(int finger, PixelPoint at) {
    Hit hit = Find(at);
    // Two fingers on a button are one press, or it would be bought twice.
    if (hit.area && (hit.area->pressed || hit.area->dragged)) hit.area = nullptr;
    if (IsOnceMore(at, hit.area)) hit = {nullptr, true};
    held.push_back({finger, hit.taken, hit.area, {}, at, at});
    for (Ref<TouchArea> taker = hit.area; taker; taker = Around(*taker)) {
        if (taker->pressed || taker->dragged || !taker->Enabled() || !taker->Catch()) continue;
        held.back().area = held.back().dragged = taker;
        taker->dragged = true;
        return;
    }
    if (!hit.area) return;
    hit.area->pressed = true;
    Guarded("TouchArea.Press", [&] { hit.area->Press(true); });
}
bool Touches::IsDrag(Vec2 moved) {
    return moved.Length() >= DragDistance * Screen::Instance().dpi;
}
void Touches::Move(int finger, PixelPoint to) {
    Held* touch = Get(finger);
    if (!touch || touch->last == to) return;
    const float unit = Screen::UIHeight / float(Screen::Instance().height);
    const Vec2 sofar = to - touch->start, moved = to - touch->last;
    if (!touch->dragged && touch->area && IsDrag(sofar)) {
        Ref<TouchArea> taker = touch->area;
        while (taker && (taker->dragged || !taker->Enabled() || !taker->WantsDrag(sofar))) taker = Around(*taker);
        if (taker) {
            const Ref<TouchArea> before = std::exchange(touch->area, taker);
            touch->dragged = taker;
            taker->dragged = true;
            if (!(before == taker)) {
                before->pressed = false;
                Guarded("TouchArea.Press", [&] { before->Press(false); });
            }
        }
    }
    // The list may have changed in the call.
    touch = Get(finger);
    if (!touch) return;
    touch->last = to;
    if (const Ref<TouchArea> taker = touch->dragged) Guarded("TouchArea.Drag", [&] { taker->Drag(moved * unit); });
}
void Touches::End(int finger, PixelPoint at, bool click) {
    Held* found = Get(finger);
    if (!found) return;
    found->over = true;
    const Held touch = *found;
    if (!touch.area) return;
    const bool wasPressed = std::exchange(touch.area->pressed, false);
    if (wasPressed) Guarded("TouchArea.Press", [&] { touch.area->Press(false); });
    if (touch.dragged) {
        touch.dragged->dragged = false;
        Guarded("TouchArea.EndDrag", [&] { touch.dragged->EndDrag(); });
    } else if (click && touch.area && (touch.taken || !IsDrag(at - touch.start)) && Find(at).area == touch.area) {
        if (touch.taken) {
            const std::uint64_t now = Time::Instance().frame;
            *lastClick = {touch.area, {}, at, now, now};
            for (Object* object = touch.area->GetObject().Parent(); object; object = object->Parent())
                lastClick->holders.emplace_back(*object);
        }
        TouchArea::OnClicked->Raise(*touch.area);
        const TouchArea& area = *touch.area;
        Guarded(area.onClick ? area.onClick.target_type() : typeid(area), "Click", [&] { touch.area->Click(); });
    }
}
// The widget is going: what was begun with it ends now.
void Touches::Forget(TouchArea& area) {
    for (Held& touch : held)
        if (touch.area == &area || touch.dragged == &area) touch.area = touch.dragged = nullptr;
    if (std::exchange(area.pressed, false)) Guarded("TouchArea.Press", [&] { area.Press(false); });
    if (std::exchange(area.dragged, false)) Guarded("TouchArea.EndDrag", [&] { area.EndDrag(); });
}
void Touches::GiveToWorld(TouchArea& area) {
    for (Held& touch : held)
        if (touch.area == &area || touch.dragged == &area) touch.taken = false;
    Forget(area);
}
void Touches::Turn(float wheel, PixelPoint at) {
    Ref<TouchArea> area = Find(at).area;
    while (area && !area->Wheel(wheel)) area = Around(*area);
}

void Touches::Step() {
    if (std::exchange(lastStep, Time::Instance().frame) == Time::Instance().frame) return;
    std::erase_if(held, &Held::over);
    const Input& input = Input::Instance();
    for (const Touch& touch : std::vector(input.touches)) {
        if (!Get(touch.finger)) Begin(touch.finger, touch.position);
        Move(touch.finger, touch.position);
        if (touch.phase == Touch::Phase::Ended || touch.phase == Touch::Phase::Cancelled)
            End(touch.finger, touch.position, touch.phase == Touch::Phase::Ended);
    }
    // On a screen that is touched, the system moves a mouse along with the first finger.
    if (input.touches.empty()) {
        if (input.mousePressed) Begin(Mouse, input.mouse);
        Move(Mouse, input.mouse);
        if (input.mouseReleased || !input.mouseDown) End(Mouse, input.mouse, input.mouseReleased);
    }
    if (input.wheel != 0) Turn(input.wheel, input.mouse);
}
