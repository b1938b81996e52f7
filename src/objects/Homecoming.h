#pragma once
#include "engine/Signal.h"

// When a building is finished, nothing covers it for a moment. A player who comes back is led to the greatest building
// that was finished while he was away.
class Homecoming {
public:
    // The view is there.
    inline static PerRun<Signal<>> OnShown;
    static void Install();
};
