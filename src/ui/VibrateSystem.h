#pragma once
#include "engine/Run.h"
#include <cstdint>

// What the player feels in his hand, if he wants that and the device can.
enum class HapticType : std::uint8_t { Selection, RigidImpact };
class VibrateSystem {
public:
    static void Haptic(HapticType cue);
    inline static PerRun<bool> IsHapticsActive;
    static void SetHapticsActive(bool on);
    static void Install();
};
