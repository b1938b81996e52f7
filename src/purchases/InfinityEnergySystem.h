#pragma once

// For a while all that costs energy is free. Each thing that brings such time adds its own.
class InfinityEnergySystem {
public:
    static void Install();
    // False, and nothing has changed, for less than a second, and while nobody knows what time it is.
    static bool AddInfinityTime(int seconds);
    // The last second counts.
    static bool IsInInfinity();
    static double GetInfinityTimeLeft(); // below 0 when it is over
};
