#pragma once
#include <cmath>
#include <numbers>

// How a motion spends its time: from 0 to 1, in and out.
using Ease = float (*)(float);

inline float Linear(float t) {
    return t;
}
inline float InQuad(float t) {
    return t * t;
}
inline float OutQuad(float t) {
    return t * (2 - t);
}
inline float InOutQuad(float t) {
    return t < 0.5f ? 2 * t * t : 1 - 2 * (1 - t) * (1 - t);
}
inline float InSine(float t) {
    return 1 - std::cos(t * std::numbers::pi_v<float> / 2);
}
inline float InOutSine(float t) {
    return (1 - std::cos(t * std::numbers::pi_v<float>)) / 2;
}
inline float InBack(float t) {
    return t * t * (2.70158f * t - 1.70158f);
}
inline float OutBack(float t) {
    return 1 - InBack(1 - t);
}
