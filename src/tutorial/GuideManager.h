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
    // Of what came from the cloud only the cousin's lessons count: they decide how his island looks.
    static void Getmmkv();

    // ---- Locks

    // Whether one is still in force.
    static bool IsLegal_Local(SoftGuideType type);
    // By hand: the first thing in the wind, the first order.
    static void Unlock_Local(SoftGuideType type);
    // All are as for a new player.
    static void ClearLocalGuide();

    // ---- Hints after a quest. One that was asked for comes at home, when no panel is open, and once in a run.

    enum class SpecialAction : std::int32_t { OpenFogUI, TaskEnd_65_CompleteOrder, TaskEnd_10_OpenChest };
    class ShowAction {
    public:
        static void RunActionByName(SpecialAction action);
        // The player has understood.
        static void CloseActionByName(SpecialAction action);
    };
};
