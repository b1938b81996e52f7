#pragma once
#include "engine/Hook.h"
#include "engine/Run.h"
#include "engine/Space.h"
#include <string>

class Cell;
class DrawnObject;

// What is held back, or shown for the first time, until the player has got that far.
enum class SoftGuideType : std::int32_t {
    firstWindLoot,
    lockShovel,
    lockLevel,
    lockWorker,
    lockOrder,
    lockBook,
    lockRemove,
    lockTask,
    lockLevelUI,
    lockSecondEnergy,
    lockMarket,
    disableAddWorker,
    disableAddEnergy,
    firstFog,
    lockOB,
    firstOrder,
    firstBuild,
    firstWorker,
    firstMana,
    firstEnergy,
    lockBattlePass,
    secondEnergy
};

// What a running lesson leaves to the player: everything, until lessons answer.
class GuideGate {
public:
    inline static const Hook<bool()> IsTutoring{[] { return false; }};
    inline static const Hook<std::string()> Lesson{[] { return std::string(); }}; // "Market"; empty while none runs
    // Whether one of those is still in force; and the player has got that far.
    inline static const Hook<bool(SoftGuideType)> IsLegal_Local{[](SoftGuideType) { return false; }};
    inline static const Hook<void(SoftGuideType)> Unlock_Local{[](SoftGuideType) {}};
    // The first neighbour asks for nothing yet: a lesson leads there.
    inline static const Hook<bool()> isRunFiveTwo{[] { return false; }};
    inline static const Hook<bool(const DrawnObject&)> MaySelect{[](const DrawnObject&) { return true; }};
    // A lesson is about merging this one with its equals: he may take any of them, and they needn't touch.
    inline static const Hook<bool(const DrawnObject&)> IsToMerge{[](const DrawnObject&) { return false; }};
    // Onto a footprint, by its lower left cell.
    inline static const Hook<bool(const Cell&)> MayDrop{[](const Cell&) { return true; }};
    // Where the second thing appears that comes of a merge: there, unless a lesson has a place for it.
    inline static const Hook<WorldPoint(WorldPoint)> GetFiveToTwoCellPos{[](WorldPoint at) { return at; }};
    // Whether what is taken up may be moved.
    inline static const Hook<bool()> MayDrag{[] { return true; }};
    // A panel, by its name; others wait until the lesson is over.
    inline static const Hook<bool(const std::string&)> MayOpen{[](const std::string&) { return true; }};

    // What lessons have said: the next worker that is hired costs nothing, and whose clothes the album shows first.
    inline static PerRun<bool> isNextFreeWorker;
    inline static PerRun<std::string> LockNpcName;
};
