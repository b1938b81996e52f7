/*
 * Edits the keys of a curve in place, so that a motion drawn once fits other places and times.
 * Edits that move a key or a stretch of keys end in Shift, which carries the later ones along by
 * the same value and time, so that what follows keeps its shape. The plain value edits skip that
 * step. Indices are checked before use, and an end beyond the last key is cut back to it where a
 * stretch is moved or mirrored as a whole.
 */
#include "motion/AnimationHelper.h"

namespace {
using AnimationHelper::Keys;
using AnimationHelper::Timing;

bool Has(const Keys& keys, int index) {
    return index >= 0 && index < int(keys.size());
}
void Shift(Keys& keys, int from, float value, float time) {
    // With "from" one past the last key the loop does nothing, so callers may pass end + 1 without
    // a check.
    for (std::size_t i = std::size_t(from); i < keys.size(); ++i) {
        keys[i].Value += value;
        keys[i].Time += time;
    }
}
// How long the way between two values takes, when it took the way between the old ones so long. What stood still has no
// speed: it keeps its time.
float TimeFor(float way, float oldWay, float oldTime) {
    // The sign is dropped, so a way that now runs in the other direction still takes positive
    // time: -6 instead of 3, which took 0.5 s, takes 1 s.
    return oldWay == 0 ? oldTime : std::abs(way / oldWay) * oldTime;
}
} // namespace

void AnimationHelper::UpdatePosition(Keys& keys, int index, float value, Timing timing) {
    if (!Has(keys, index)) return;
    const KeyFrameInfo key = keys[std::size_t(index)];
    float later = 0;
    // The first key has no way that leads to it, so its time stays whatever the timing asks.
    if (timing == Timing::SameSpeed && index > 0) {
        const KeyFrameInfo& last = keys[std::size_t(index - 1)];
        const float took = key.Time - last.Time;
        // Only the difference to the old duration is passed on. With keys at 1 s and 2 s of values
        // 2 and 4, moving the second to 6 makes the way 4 instead of 2: it takes 2 s instead of 1,
        // so this key and all after it come 1 s later and 2 higher.
        later = TimeFor(value - last.Value, key.Value - last.Value, took) - took;
    }
    Shift(keys, index, value - key.Value, later);
}
void AnimationHelper::UpdatePositionAdd(Keys& keys, int index, float by, Timing timing) {
    if (Has(keys, index)) UpdatePosition(keys, index, keys[std::size_t(index)].Value + by, timing);
}

void AnimationHelper::UpdateController(Keys& keys, int start, float startValue, int end, float endValue,
                                       Timing timing) {
    // With start equal to end the loop below doesn't run, and startValue alone decides where the
    // key goes.
    if (!Has(keys, start) || end < start) return;
    end = std::min(end, int(keys.size()) - 1);
    // A copy is needed, as the loop overwrites keys while each share and duration is still
    // measured between the old neighbours. "first" and "last" refer to it as well.
    const Keys old = keys;
    const KeyFrameInfo &first = old[std::size_t(start)], &last = old[std::size_t(end)];
    const float way = last.Value - first.Value, time = last.Time - first.Time;
    keys[std::size_t(start)].Value = startValue;
    for (std::size_t i = std::size_t(start) + 1; i <= std::size_t(end); ++i) {
        // Stays 1 when the ends had both the same value and the same time: such keys go to
        // endValue.
        float share = 1;
        if (way != 0)
            share = std::abs((old[i].Value - first.Value) / way);
        else if (time > 0) // both ends were the same: there is only the time to tell how far it was
            share = (old[i].Time - first.Time) / time;
        // std::lerp also goes beyond its ends, so an overshoot survives: in a way from 0 to 10 a
        // key at 12 has the share 1.2, and lands at 24 when the new way is 0 to 20.
        keys[i].Value = std::lerp(startValue, endValue, share);
        // Each new time builds on the new time of the key before, so the keys must be visited in
        // ascending order.
        if (timing == Timing::SameSpeed)
            keys[i].Time = keys[i - 1].Time + TimeFor(keys[i].Value - keys[i - 1].Value,
                                                      old[i].Value - old[i - 1].Value, old[i].Time - old[i - 1].Time);
    }
    // "last" is still the old key, so this is how far the end itself has moved in value and time.
    Shift(keys, end + 1, keys[std::size_t(end)].Value - last.Value, keys[std::size_t(end)].Time - last.Time);
}

void AnimationHelper::UpdateController(Keys& keys, int start, int end, float distance, Timing timing) {
    if (!Has(keys, start) || end < start) return;
    end = std::min(end, int(keys.size()) - 1);
    // The end is read before anything moves, as the distance is compared with the old way.
    const float from = keys[std::size_t(start)].Value, way = keys[std::size_t(end)].Value - from;
    // Only the keys between the two ends change their weights, and a way of 0 leaves them alone,
    // as it can't be divided by. A distance of 6 over a way of 3 doubles them.
    for (int i = start + 1; way != 0 && i < end; ++i) {
        keys[std::size_t(i)].InWeight *= std::abs(distance / way);
        keys[std::size_t(i)].OutWeight *= std::abs(distance / way);
    }
    UpdateController(keys, start, from, end, from + distance, timing);
}

void AnimationHelper::UpdatePositionSymmetry(Keys& keys, int axis, int start, int end) {
    if (!Has(keys, axis) || !Has(keys, start) || end < start) return;
    end = std::min(end, int(keys.size()) - 1);
    // Both values are read first: the axis may lie among the mirrored keys, and the end changes in
    // the loop.
    const float middle = keys[std::size_t(axis)].Value, before = keys[std::size_t(end)].Value;
    UpdateFrameSymmetry(keys, start, end);
    // Around a middle of 5 the value 8 becomes 2.
    for (int i = start; i <= end; ++i) keys[std::size_t(i)].Value = 2 * middle - keys[std::size_t(i)].Value;
    Shift(keys, end + 1, keys[std::size_t(end)].Value - before, 0);
}
void AnimationHelper::UpdateFrameSymmetry(Keys& keys, int start, int end) {
    if (!Has(keys, start) || !Has(keys, end)) return;
    // This tangent shapes the stretch that leads to the start, so it turns although its key stays.
    // On smooth keys the flips have no effect, as CurveInfo works out their tangents from the
    // neighbours.
    if (start > 0) keys[std::size_t(start - 1)].OutTangent *= -1;
    for (int i = start; i <= end; ++i) {
        keys[std::size_t(i)].InTangent *= -1;
        // The tangent that leaves the end belongs to the stretch behind it, which is moved along
        // but not mirrored.
        if (i < end) keys[std::size_t(i)].OutTangent *= -1;
    }
}
void AnimationHelper::UpdateFrameTime(Keys& keys, int begin, float time) {
    // Values stay; the difference in time may be negative, which brings the keys forward.
    if (Has(keys, begin)) Shift(keys, begin, 0, time - keys[std::size_t(begin)].Time);
}
void AnimationHelper::CutAnimationClip(Keys& keys, float time) {
    const auto first = std::ranges::find_if(keys, [&](const KeyFrameInfo& key) { return key.Time >= time; });
    // When no key comes so late, or it is one of the first two, nothing is erased and the curve
    // only moves to begin at 0. Otherwise the first key kept becomes the beginning: keys at 0, 1,
    // 2 and 3 s cut at 1.5 s leave two, at 0 and 1 s.
    if (first == keys.end() || first - keys.begin() < 2) return UpdateFrameTime(keys, 0, 0);
    keys.erase(keys.begin(), first);
    UpdateFrameTime(keys, 0, 0);
}

void AnimationHelper::UpdateValueScale(Keys& keys, float scale, float weightScale) {
    for (int i = 0; i < int(keys.size()); ++i) UpdateValueScale(keys, i, scale, weightScale);
}
void AnimationHelper::UpdateValueScale(Keys& keys, int index, float scale, float weightScale) {
    if (!Has(keys, index)) return;
    KeyFrameInfo& key = keys[std::size_t(index)];
    key.Value *= scale;
    key.InWeight *= weightScale;
    key.OutWeight *= weightScale;
}
void AnimationHelper::UpdateValue(Keys& keys, int index, float value) {
    if (Has(keys, index)) keys[std::size_t(index)].Value = value;
}
void AnimationHelper::UpdateValueAdd(Keys& keys, int index, float by) {
    if (Has(keys, index)) keys[std::size_t(index)].Value += by;
}
void AnimationHelper::UpdateValueRelative(Keys& keys, int index, float value) {
    // The first key has none before it, so its value is taken as it is. The check also keeps an
    // index outside the keys from being read here; UpdateValue then ignores it.
    UpdateValue(keys, index, value + (index > 0 && Has(keys, index) ? keys[std::size_t(index - 1)].Value : 0));
}
void AnimationHelper::UpdateStartPosition(ClipInfo& clip, Vec2 at) {
    // An axis without a curve is skipped. The whole curve moves along with its first key, and its
    // times stay.
    for (const auto& [axis, value] : {std::pair("x", at.x), {"y", at.y}})
        if (CurveInfo* way = clip.Find(axis)) UpdatePosition(way->Keys, 0, value);
}
