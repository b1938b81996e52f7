#pragma once
#include "engine/Run.h"
#include "engine/Signal.h"

class DrawnObject;

// Goods lie on the board until the player taps one of them: then all go at once, those of the garden into the
// warehouse, those of the zoo into the basket.
class Component_Makings {
public:
    // Whoever keeps some enters here, and takes so many of a kind, or none. Without him they stay where they are.
    using Keeper = std::function<bool(const std::string& name, int count)>;
    inline static PerRun<std::vector<Keeper>> Keepers;
    // So many of a kind were taken; the first of them is still readable.
    inline static PerRun<Signal<DrawnObject&, int>> OnCollected;
    static void OnClickPushPack(DrawnObject& tapped);
};
