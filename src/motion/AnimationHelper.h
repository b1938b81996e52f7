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
// So far from the first of them to the last; in between the curve keeps to its tangents as much longer.
void UpdateController(Keys& keys, int start, int end, float distance, Timing timing = Timing::Keep);
// Those from start to end are mirrored at the value of another. All after them go along.
void UpdatePositionSymmetry(Keys& keys, int axis, int start, int end = INT_MAX);
// Only how steep it comes to them and leaves them is mirrored.
void UpdateFrameSymmetry(Keys& keys, int start, int end);
// That key, and all after it, come so much later that it comes then.
void UpdateFrameTime(Keys& keys, int begin, float time);

// ---- Nothing uses it yet

// What comes before is left out.
void CutAnimationClip(Keys& keys, float time);
// Values alone: no other key goes along.
void UpdateValueScale(Keys& keys, float scale, float weightScale);
void UpdateValueScale(Keys& keys, int index, float scale, float weightScale);
void UpdateValue(Keys& keys, int index, float value);
void UpdateValueAdd(Keys& keys, int index, float by);
void UpdateValueRelative(Keys& keys, int index, float value); // seen from the key before

// ---- Nothing uses it yet

// All of its way begins there.
void UpdateStartPosition(ClipInfo& clip, Vec2 at);
} // namespace AnimationHelper
