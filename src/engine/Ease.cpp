/*
 * Holds the curves that motions run along, and a table that finds them by number. Most families
 * are written once, as their beginning or their end, and the templates mirror that into the
 * others. Everything is a plain function without state, so a curve can be passed on as a pointer.
 */
#include "engine/Ease.h"
#include <algorithm>
#include <cmath>
#include <iterator>
#include <numbers>

namespace {
constexpr float pi = std::numbers::pi_v<float>;

template <int N> float InPower(float t) {
    float value = t;
    for (int i = 1; i < N; ++i) value *= t;
    return value;
}
float InExpo(float t) {
    // The power alone would begin at about 0.001, so 0 is set by hand.
    return t <= 0 ? 0 : std::exp2(10 * (t - 1));
}
float InCirc(float t) {
    return 1 - std::sqrt(std::max(0.f, 1 - t * t));
}
float InBounce(float t) {
    return 1 - OutBounce(1 - t);
}
float InElastic(float t) {
    return 1 - OutElastic(1 - t);
}
float Spring(float t) {
    // The last factor brings the swing to rest at exactly 1.
    return 1 - std::cos(t * t * 4.5f * pi) * std::exp(-5 * t) * (1 - t);
}

// The other two of a family follow from how it begins.
template <Ease In> float Out(float t) {
    // Turned by half a circle: OutQuad at 0.25 is 1 - 0.75 * 0.75 = 0.4375.
    return 1 - In(1 - t);
}
template <Ease In> float InOut(float t) {
    // Two halves of half the height, which meet at 0.5.
    return t < 0.5f ? In(2 * t) / 2 : 1 - In(2 - 2 * t) / 2;
}
} // namespace

float Linear(float t) {
    return t;
}
float InQuad(float t) {
    return InPower<2>(t);
}
float OutQuad(float t) {
    return Out<InQuad>(t);
}
float InOutQuad(float t) {
    return InOut<InQuad>(t);
}
float InSine(float t) {
    return 1 - std::cos(t * pi / 2);
}
float InOutSine(float t) {
    return InOut<InSine>(t);
}
float InBack(float t) {
    // Draws back below 0 first: about -0.09 at 0.5.
    return t * t * (2.70158f * t - 1.70158f);
}
float OutBack(float t) {
    return Out<InBack>(t);
}
// Four arcs of one parabola, each moved along and raised; they meet at 1.
float OutBounce(float t) {
    constexpr float n = 7.5625f, d = 2.75f;
    if (t < 1 / d) return n * t * t;
    if (t < 2 / d) return n * (t - 1.5f / d) * (t - 1.5f / d) + 0.75f;
    if (t < 2.5f / d) return n * (t - 2.25f / d) * (t - 2.25f / d) + 0.9375f;
    return n * (t - 2.625f / d) * (t - 2.625f / d) + 0.984375f;
}
float OutElastic(float t) {
    // At 1 the formula would give slightly more than 1.
    if (t <= 0 || t >= 1) return t <= 0 ? 0 : 1;
    return std::exp2(-10 * t) * std::sin((t * 10 - 0.75f) * 2 * pi / 3) + 1;
}
float Punch(float t) {
    // Reaches about 1 near 0.1, then swings to about -0.6 near 0.3.
    return t >= 1 ? 0 : 1.25f * (1 - t) * (1 - t) * std::sin(5 * pi * t);
}

Ease EaseByNumber(int number) {
    // The place in the table is the number, so new curves belong at the end, and both 33s below
    // grow with them.
    static constexpr Ease table[] = {InQuad,     Out<InQuad>,      InOut<InQuad>,
                                     InPower<3>, Out<InPower<3>>,  InOut<InPower<3>>,
                                     InPower<4>, Out<InPower<4>>,  InOut<InPower<4>>,
                                     InPower<5>, Out<InPower<5>>,  InOut<InPower<5>>,
                                     InSine,     Out<InSine>,      InOut<InSine>,
                                     InExpo,     Out<InExpo>,      InOut<InExpo>,
                                     InCirc,     Out<InCirc>,      InOut<InCirc>,
                                     Linear,     Spring,           InBounce,
                                     OutBounce,  InOut<InBounce>,  InBack,
                                     OutBack,    InOut<InBack>,    InElastic,
                                     OutElastic, InOut<InElastic>, Punch};
    static_assert(std::size(table) == 33);
    return number >= 0 && number < 33 ? table[number] : OutQuad;
}
