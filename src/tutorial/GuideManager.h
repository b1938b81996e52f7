#pragma once
#include "tutorial/TutorStep.h"
#include "ui/GuideGate.h"

// Which lessons the player has had, and what is held back until he has got that far.
class GuideManager {
public:
    // ---- Lessons. Each stands under a key of its own on this device, and all of them in one list that goes to the
    // cloud.

    static bool GetTutorState(TutorStep step); // still to come
    static void UpdateTutorState(TutorStep step, bool toCome);
    static void Setmmkv();
    // What came from the cloud tells of lessons of which this device knows nothing, and always of the cousin's.
    static void Getmmkv();

    // ---- Locks

    // Whether one is still in force.
    static bool IsLegal_Local(SoftGuideType type);
    // By hand: the first thing in the wind, the first order.
    static void Unlock_Local(SoftGuideType type);
};
