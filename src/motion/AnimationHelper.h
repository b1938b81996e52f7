#pragma once
#include "motion/CurveClip.h"

// Bends a curve: the same motion begins, lands and ends elsewhere. What can't be done leaves it as it is.
namespace AnimationHelper {
using Keys = std::vector<KeyFrameInfo>;
// When a key moves, its time may follow, so that the way to it is as fast as before.
enum class Timing : std::uint8_t { Keep, SameSpeed };

// One key goes there, and takes all after it along.
void UpdatePosition(Keys& keys, int index, float value, Timing timing = Timing::Keep);
void UpdatePositionAdd(Keys& keys, int index, float by, Timing timing = Timing::Keep);
// Those from start to end lie between new ends, where they lay between the old ones. All after them go along.
void UpdateController(Keys& keys, int start, float startValue, int end, float endValue, Timing timing = Timing::Keep);
// Those from start to end are mirrored at the value of another. All after them go along.
void UpdatePositionSymmetry(Keys& keys, int axis, int start, int end = INT_MAX);
// That key, and all after it, come so much later that it comes then.
void UpdateFrameTime(Keys& keys, int begin, float time);
// What comes before is left out.
void CutAnimationClip(Keys& keys, float time);
} // namespace AnimationHelper
