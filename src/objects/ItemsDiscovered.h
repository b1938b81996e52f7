#pragma once
#include "definitions/Rewards.h"

class DrawnObject;
class MatchObjectDefinition;

// The first time the player has a thing of a kind, that kind is known: the book shows it as new, until he looks at it
// there and gets its bonus.
class Menu_ItemsDiscovered {
public:
    inline static PerRun<Signal<const MatchObjectDefinition&>> onItemDiscovered;
    static void TryItemDiscovered(const DrawnObject& thing);
};

namespace UIHelper {
// The player looked at it. False when it wasn't new.
bool OnLockObjectDefinition(const MatchObjectDefinition& kind, const Rewards::From& from = {});
} // namespace UIHelper
