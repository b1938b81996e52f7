#pragma once
#include <algorithm>
#include <cstdint>

// What a counter has when more comes to it, perhaps for years: never more than it can hold.
inline int Sum(int a, int b) {
    return int(std::clamp<std::int64_t>(std::int64_t(a) + b, INT32_MIN, INT32_MAX));
}
