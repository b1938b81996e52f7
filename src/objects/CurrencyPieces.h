#pragma once
#include "definitions/Price.h"
#include "engine/Run.h"
#include "engine/Signal.h"

class DrawnObject;

// Coins, gems, morning light and energy lie on the board until they are tapped.
class CurrencyPieces {
public:
    static void Install();
    // The player wishes to be asked before he takes one: what it brings, and how he says yes.
    inline static PerRun<Signal<DrawnObject&, const PrefabItem&, const std::function<void()>&>> OnAsk;
};
