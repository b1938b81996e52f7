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
    // After a progress came from the cloud: takes from the list what this device doesn't know yet. For the cousin's
    // lessons the list always counts.
    static void Getmmkv();

    // ---- Locks

    // Whether one is still in force.
    static bool IsLegal_Local(SoftGuideType type);
    // By hand: the first thing in the wind, the first order.
    static void Unlock_Local(SoftGuideType type);
};
