/*
 * Steps one 64-bit state in Next and derives the other draws from its result, so the order of
 * calls decides who gets which number.
 */
#include "engine/Random.h"
#include <cmath>

Random& Random::Play() {
    static PerRun<Random> random;
    return *random;
}
Random& Random::Looks() {
    static PerRun<Random> random;
    return *random;
}

// SplitMix64: the same numbers on every machine.
std::uint64_t Random::Next() {
    std::uint64_t z = (state += 0x9E3779B97F4A7C15);
    z = (z ^ (z >> 30)) * 0xBF58476D1CE4E5B9;
    z = (z ^ (z >> 27)) * 0x94D049BB133111EB;
    return z ^ (z >> 31);
}
double Random::Unit() {
    // The upper 53 bits are what a double holds exactly; the largest result is 1 - 2^-53.
    return double(Next() >> 11) * 0x1.0p-53;
}
float Random::Range(float from, float below) {
    const float value = from + float(Unit()) * (below - from);
    // Rounding to float can reach below itself; then the next smaller float is given.
    return value < below || below <= from ? value : std::nextafter(below, from);
}
int Random::Range(int from, int to) {
    if (to <= from) return from;
    const auto count = std::uint64_t(std::int64_t(to) - from + 1);
    return int(from + std::int64_t(Next() % count));
}
