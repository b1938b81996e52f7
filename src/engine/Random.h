#pragma once
#include "engine/Run.h"
#include <cstdint>
#include <utility>
#include <vector>

// Random numbers. Play and looks draw from two generators, so that a new idle motion changes no seeded game.
class Random {
public:
    static Random& Play();
    static Random& Looks();

    void Seed(std::uint64_t seed) { state = seed; }
    std::uint64_t Next();
    double Unit(); // from 0 up to, but never, 1
    float Range(float from, float below);
    int Range(int from, int to); // both ends can come
    bool Chance(double share) { return Unit() < share; }
    template <class T> T& Pick(std::vector<T>& list) { return list.at(std::size_t(Range(0, int(list.size()) - 1))); }
    template <class T> const T& Pick(const std::vector<T>& list) {
        return list.at(std::size_t(Range(0, int(list.size()) - 1)));
    }
    template <class T> void Shuffle(std::vector<T>& list) {
        for (std::size_t i = list.size(); i > 1; --i) std::swap(list[i - 1], list[std::size_t(Range(0, int(i) - 1))]);
    }

private:
    std::uint64_t state = 0x9E3779B97F4A7C15;
};
