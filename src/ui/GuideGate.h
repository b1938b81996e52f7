#pragma once
#include "engine/Hook.h"
#include <string>

class Cell;
class DrawnObject;

// What a running lesson leaves to the player: everything, until lessons answer.
class GuideGate {
public:
    inline static const Hook<bool()> IsTutoring{[] { return false; }};
    // The name of the lesson that runs: "Market".
    inline static const Hook<std::string()> RunningLesson{[] { return std::string(); }};
    inline static const Hook<bool(const DrawnObject&)> MaySelect{[](const DrawnObject&) { return true; }};
    // Onto a footprint, by its lower left cell.
    inline static const Hook<bool(const Cell&)> MayDrop{[](const Cell&) { return true; }};
    // Whether the lesson needs this panel; without one, all may open.
    static bool MayOpen(const std::string& panel);
};
