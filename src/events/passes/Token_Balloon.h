#pragma once
#include "engine/Space.h"
#include "foundation/TimeStamp.h"

class DrawnObject;

// A balloon over the board with points for the treasure hunt. It belongs to the hunt that was on when it came, and
// goes with it.
struct Token_Balloon {
    static void Create(int points, WorldPoint at, TimeStamp hunt);
    static int PointsOf(const DrawnObject& token);
    static void ClearAll();
    // All that don't belong to that hunt.
    static void TryClearAll(TimeStamp hunt);
};
