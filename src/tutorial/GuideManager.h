#pragma once
#include "persistence/Stream.h"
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

    // ---- Hints that are asked for by name. Each comes at home, when no panel is open, and once in a run.

    enum class SpecialAction : std::int32_t { OpenFogUI, TaskEnd_65_CompleteOrder, TaskEnd_10_OpenChest };
    class ShowAction {
    public:
        static void RunActionByName(SpecialAction action);
        // Those that were asked for and haven't come yet: he was elsewhere.
        static void TryContinue();

        // ---- Nothing uses these yet
        // The player has understood.
        static void CloseActionByName(SpecialAction action);
    };

    // ---- Nothing uses these yet

    // All are as for a new player.
    static void ClearLocalGuide();

    // The locks as the oldest records have them: a list in memory, with quests of their own that end them. What isn't
    // in the list is open.
    static bool IsLegal(SoftGuideType type);
    static bool Unlock(SoftGuideType type);
    static void SetLock(SoftGuideType type, bool isLocked);
    // Which lessons are to come; records of the second version and before have the locks instead.
    static void WriteStream(QZBinaryWriter& writer);
    static void ReadStream(QZBinaryReader& reader);
};
