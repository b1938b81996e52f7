#pragma once
#include "engine/Run.h"

// Whether the player wants the device to vibrate. It is kept; no device does so yet.
class VibrateSystem {
public:
    inline static PerRun<bool> IsHapticsActive;
    static void SetHapticsActive(bool on);
    static void Install();
};
