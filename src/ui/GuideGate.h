#pragma once
#include "engine/Hook.h"

class Cell;
class DrawnObject;

// What a running lesson leaves to the player: everything, until lessons answer.
class GuideGate {
public:
    inline static const Hook<bool()> IsTutoring{[] { return false; }};
    inline static const Hook<bool(const DrawnObject&)> MaySelect{[](const DrawnObject&) { return true; }};
    // Onto a footprint, by its lower left cell.
    inline static const Hook<bool(const Cell&)> MayDrop{[](const Cell&) { return true; }};
};
