#include "engine/Input.h"

void Input::SetKey(Key key, bool held) {
    State& state = keys[int(key)];
    if (state.held == held) return;
    state.held = held;
    (held ? state.pressed : state.released) = true;
}
void Input::EndStep() {
    using Phase = Touch::Phase;
    std::erase_if(touches, [](const Touch& t) { return t.phase == Phase::Ended || t.phase == Phase::Cancelled; });
    for (Touch& touch : touches) touch.phase = Phase::Stationary;
    for (State& state : keys) state.pressed = state.released = false;
    mousePressed = mouseReleased = false;
    wheel = 0;
    typed.clear();
}
