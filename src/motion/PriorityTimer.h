#pragma once
#include "engine/Pch.h"

// Calls that come in real time, also while the game stands still: of several that are due, the earliest first. Each
// says after how many seconds it wants to come again; 0 or less ends it.
class PriorityTimer {
public:
    static constexpr int ILLEGAL_TIMER_ID = -1;
    // Not at once: for 0 seconds or less there is none.
    static int Add(std::function<float()> call, float seconds);
    static void Remove(int id);
    static void Clear();
    static void Install();
};
