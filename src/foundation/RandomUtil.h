#pragma once
#include "engine/Random.h"
#include <vector>

// Picks for play, from the game's one seeded source.
namespace RandomUtil {
inline float Range(float min, float below) {
    return Random::Play().Range(min, below);
}
inline float RandomFloat() {
    return Random::Play().Range(0.f, 1.f);
}
// Both ends come, each as often as the others; a min above max gives max.
inline int RandomInt(int min, int max) {
    return min > max ? max : Random::Play().Range(min, max);
}

// An empty list gives the empty value.
template <class T> T RandomElement(const std::vector<T>& list) {
    return list.empty() ? T{} : Random::Play().Pick(list);
}
template <class T> T RemoveRandomElement(std::vector<T>& list) {
    if (list.empty()) return {};
    const auto at = list.begin() + RandomInt(0, int(list.size()) - 1);
    T taken = std::move(*at);
    list.erase(at);
    return taken;
}
template <class T> std::vector<T> RandomizedListCopy(std::vector<T> list) {
    Random::Play().Shuffle(list);
    return list;
}
} // namespace RandomUtil
