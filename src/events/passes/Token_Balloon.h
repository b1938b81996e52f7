#pragma once
#include "engine/Ref.h"
#include "engine/Space.h"
#include "foundation/TimeStamp.h"

class DrawnObject;

// A balloon over the board with points for the treasure hunt. It belongs to the hunt that was on when it came, and
// goes with it.
struct Token_Balloon {
    static Ref<DrawnObject> Create(int points, WorldPoint at, TimeStamp hunt);
    static int PointsOf(const DrawnObject& token);
    // What all of that hunt hold, which are gone then.
    static int TakeAll(TimeStamp hunt);
    static void ClearAll();
    // All that don't belong to that hunt.
    static void TryClearAll(TimeStamp hunt);
};
