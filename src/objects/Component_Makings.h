#pragma once
#include "engine/Hook.h"
#include "engine/Signal.h"

class DrawnObject;

// Goods lie on the board until the player taps one of them: then all go at once, those of the garden into the
// warehouse, those of the zoo into the basket.
class Component_Makings {
public:
    // Whoever keeps them takes so many of a kind, or none. Until he does they stay where they are.
    inline static const Hook<bool(const std::string& name, int count)> TakeIn{
        [](const std::string&, int) { return false; }};
    // So many of a kind were taken; the first of them is still readable.
    inline static PerRun<Signal<DrawnObject&, int>> OnCollected;
    static void OnClickPushPack(DrawnObject& tapped);
};
