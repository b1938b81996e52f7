#pragma once
#include "engine/widgets/Widget.h"

// Where on the screen things fly to: counters, the level, buttons. What shows one gives it a name, and what flies asks
// for it: "icon_Coins", "icon_Experience", "btn_Order".
class FlyTargets {
public:
    static void Set(const std::string& name, Widget& widget);
    // None while it isn't seen.
    static Ref<Widget> Find(const std::string& name);

    // A number doesn't run before what flies to it has arrived: until then the first of a flight keeps this.
    static std::shared_ptr<void> Hold(const std::string& name);
    static bool IsHeld(const std::string& name);
};
