/*
 * Keeps a widget at its owner's place in the world and at one size on the screen. Start ranks it
 * among its siblings by how high the owner stands, then Place sets scale and position. LateUpdate
 * repeats Place until the owner is gone, and then removes the bubble. HasRoom and ComeIntoView
 * measure from the position that Place has set, so they need it to have run before.
 */
#include "bubbles/WorldBubble.h"
#include "board/CameraManager.h"
#include "engine/Screen.h"
#include "objects/ThingMark.h"
#include "ui/GuiManager.h"

void WorldBubble::Start() {
    // What stands lower is in front; how deep it lies isn't known yet while an area loads.
    const float height = owner ? owner->GetObject().World().position.y : 0;
    const auto& all = GetObject().Parent()->Children();
    GetObject().SetOrder(all.size()); // so that it stands before none of those it is compared with
    const auto isInFront = [&](const Object* other) {
        const Ref<WorldBubble> bubble = other != &GetObject() ? other->Get<WorldBubble>() : nullptr;
        return bubble && bubble->owner && bubble->owner->GetObject().World().position.y < height;
    };
    // The first sibling whose owner stands lower gives the index: among heights 5, 3 and 1, a new
    // one at 4 gets 1. Equal heights don't count as lower, so it comes after them, and with none
    // lower it goes to the end.
    GetObject().SetOrder(std::size_t(std::ranges::find_if(all, isInFront) - all.begin()));
    Place();
}
void WorldBubble::LateUpdate() {
    if (owner)
        Place();
    else
        Remove();
}
// Needs an owner that still exists: without a Thing it reads the owner's own place.
WorldPoint WorldBubble::Foot() const {
    const Ref<DrawnObject> thing = Thing();
    return thing ? thing->Position2D() : WorldPoint(owner->GetObject().World().position.XY());
}
void WorldBubble::Place() {
    if (!owner) return;
    const float unit = 2 * View::Instance().size / Screen::UIHeight; // of the screen, in the world
    const Ref<DrawnObject> thing = Thing();
    const Vec2 head{0, thing ? ThingMark::Above(*thing) : 0};
    // The point is the middle of the widget, so half its height is added to bring the lower edge
    // to the head plus beside.
    WorldPoint at = Foot() + head + beside + Vec2{0, unit * size.y / 2};
    at = Settle(at, size * (unit / 2));
    constexpr float step = 0.12f;
    const bool hides = mayHide && GuiManager::IsBehindButtons(at, size * (unit / 2));
    // Changes by 0.12 a frame, so it takes nine frames to vanish or come back fully.
    shown = std::clamp(shown + (hides ? -step : step), 0.f, 1.f);
    Object& object = GetObject();
    // The scale is relative to the parent, whose own scale is divided out again.
    object.SetScale(unit * grown * shown / object.Parent()->World().scale.y);
    object.SetWorldPosition({at.x, at.y, 0});
}
bool WorldBubble::HasRoom() const {
    const Bounds free = GuiManager::FreeScreen();
    const Vec2 half = size * (0.5f * float(Screen::Instance().height) / Screen::UIHeight);
    const PixelPoint at = View::ToPixels(WorldPoint(GetObject().World().position.XY()));
    // Two opposite corners stand for the whole rectangle, so its height has to fit as well.
    return free.Contains(at + half * -1) && free.Contains(at + half);
}
WorldPoint WorldBubble::OnScreen(WorldPoint at, Vec2 half) const {
    const Bounds free = GuiManager::FreeScreen();
    const WorldPoint low = View::ToWorld(PixelPoint(free.Left(), free.Bottom()));
    const WorldPoint high = View::ToWorld(PixelPoint(free.Right(), free.Top()));
    // With free space from 0 to 10 and a half width of 3, room is 2 and the middle may lie from 3
    // to 7. A bubble wider than the space gets room 0 and is centred; without the max, clamp would
    // get its limits the wrong way round.
    const float room = std::max(0.f, (high.x - low.x) / 2 - half.x), middle = (low.x + high.x) / 2;
    at.x = std::clamp(at.x, middle - room, middle + room);
    if (at.y + half.y > high.y) at.y = Foot().y - below - half.y;
    // Each turn tests the point as moved so far, and max only raises it. The 1.02 leaves a small
    // gap above the button.
    for (const Bounds& button : *GuiManager::Buttons) // and above them
        if (GuiManager::IsBehindButtons(at, half))
            at.y = std::max(at.y, View::ToWorld(PixelPoint(0, button.Top())).y + half.y * 1.02f);
    return at;
}
void WorldBubble::ComeIntoView() const {
    constexpr float speed = 0.045f;
    CameraManager& camera = CameraManager::Instance();
    const bool isFree = // it may still slide after a drag
        camera.CurrentState() == CameraStateID::Idle || camera.CurrentState() == CameraStateID::DragResidual;
    if (staysOnScreen || !isFree) return;
    Bounds safe = GuiManager::FreeScreen();
    const Bounds mine{View::ToPixels(WorldPoint(GetObject().World().position.XY())),
                      size * (float(Screen::Instance().height) / Screen::UIHeight / 2)};
    // Only buttons that overlap the bubble sideways raise the lower limit; one beside it costs no
    // room.
    for (const Bounds& button : *GuiManager::Buttons)
        if (button.Right() > mine.Left() && button.Left() < mine.Right())
            safe = Bounds::Between({safe.Left(), std::max(safe.Bottom(), button.Top())}, {safe.Right(), safe.Top()});
    // How far a span sticks out: within 0 to 100, a span of 90 to 120 gives 20, one of -15 to 10
    // gives -15, and one inside gives 0. If it sticks out at both ends, the high end counts.
    const auto beyond = [](float low, float high, float from, float to) {
        return high > to ? high - to : std::min(0.f, low - from);
    };
    const Vec2 off{beyond(mine.Left(), mine.Right(), safe.Left(), safe.Right()),
                   beyond(mine.Bottom(), mine.Top(), safe.Bottom(), safe.Top())};
    if (off != Vec2()) camera.SwoopTo(CameraManager::Position() + off * (1 / View::PixelsPerUnit()), {}, speed);
}
