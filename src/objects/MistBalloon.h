#pragma once
#include "engine/Hook.h"
#include "engine/Signal.h"

class DrawnObject;

// Buildings of the season bring dew when they are made. The finest can be given away for it, and so can those of
// another season. A balloon carries it, until it is tapped.
class MistBalloon {
public:
    static void Install();
    // Whoever keeps dew takes so much of it. As long as nobody does, the balloon waits.
    inline static const Hook<bool(int dew, const DrawnObject& from)> TakeIn{
        [](int, const DrawnObject&) { return false; }};
    // False once nothing is left that opens for it: then none comes any more, and buildings are traded for savings.
    inline static const Hook<bool()> IsWanted{[] { return true; }};
    // One that can be given away was tapped: he may sell it.
    inline static PerRun<Signal<DrawnObject&>> OnAsk;
    static void Sell(DrawnObject& building);
    // As much as the row of the thing says; the balloon comes up over it. Nothing without any.
    static void TryGetMistReward(DrawnObject& over);
};
