/*
 * Collects what the window or a test tells about touches, mouse and keys, until EndStep clears
 * what lasts one step only. Presses and releases are flags beside the held state, so a key pressed
 * and let go within one step still shows both.
 */
#include "engine/Input.h"
#include "engine/Quiet.h"
#include <algorithm>

void Input::TouchTo(int finger, PixelPoint at) {
    auto touch = std::ranges::find(touches, finger, &Touch::finger);
    // A finger that began in this step stays Began even when it moves, so its start isn't missed.
    if (touch == touches.end())
        touch = touches.insert(touches.end(), {finger, at, Touch::Phase::Began});
    else if (touch->phase == Touch::Phase::Stationary)
        touch->phase = Touch::Phase::Moved;
    touch->position = at;
    if (touch == touches.begin()) mouse = at;
}
void Input::TouchEnd(int finger, bool cancelled) {
    const auto touch = std::ranges::find(touches, finger, &Touch::finger);
    if (touch != touches.end()) touch->phase = cancelled ? Touch::Phase::Cancelled : Touch::Phase::Ended;
}
void Input::MouseButton(bool down) {
    if (mouseDown == down) return;
    mouseDown = down;
    (down ? mousePressed : mouseReleased) = true;
}

void Input::SetKey(Key key, bool held) {
    State& state = keys[int(key)];
    if (!state.held && !held) return;
    state.held = held;
    (held ? state.pressed : state.released) = true;
}
void Input::LetGo() {
    for (Touch& touch : touches) touch.phase = Touch::Phase::Cancelled;
    MouseButton(false);
    // Unlike the mouse button, keys let go here set no released flag, so nobody takes it for a
    // keystroke.
    for (State& state : keys) state.held = false;
}
void Input::EndStep() {
    using Phase = Touch::Phase;
    if (!touches.empty() || mouseDown || mouseReleased || wheel != 0 || !typed.empty() ||
        std::ranges::any_of(keys, &State::held))
        Quiet::Touch();
    // Has to come before the next line, which would turn ended touches into Stationary ones that
    // stay for good.
    std::erase_if(touches, [](const Touch& t) { return t.phase == Phase::Ended || t.phase == Phase::Cancelled; });
    for (Touch& touch : touches) touch.phase = Phase::Stationary;
    for (State& state : keys) state.pressed = state.released = false;
    mousePressed = mouseReleased = false;
    wheel = 0;
    typed.clear();
}
