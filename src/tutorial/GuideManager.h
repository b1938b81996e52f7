#pragma once
#include "tutorial/TutorStep.h"

// Which lessons the player has had.
class GuideManager {
public:
    // ---- Lessons. Each stands under a key of its own on this device, and all of them in one list that goes to the
    // cloud.

    static bool GetTutorState(TutorStep step); // still to come
    static void UpdateTutorState(TutorStep step, bool toCome);
    static void Setmmkv();
    // Of what came from the cloud only the cousin's lessons count: they decide how his island looks.
    static void Getmmkv();
};
