#pragma once
#include "engine/Hook.h"
#include "engine/widgets/Widget.h"

// Where on the screen things fly to: counters, the level, buttons. What shows one gives it a name, and what flies asks
// for it: "icon_Coins", "icon_Experience", "btn_Order".
class FlyTargets {
public:
    // Whole: what is lifted over an open panel while something flies to the icon in it.
    static void Set(const std::string& name, Widget& icon, Widget& whole);
    static void Set(const std::string& name, Widget& icon) { Set(name, icon, icon); }
    // All that lies in a drawer now: while it is closed, they are to be found at its door.
    static void SetDoor(Widget& door, const std::vector<std::string>& names);
    // The newest of that name: a panel may have a counter of its own. None while none is seen.
    static Ref<Widget> Find(const std::string& name);
    // Something that the player was given is about to set off: a counter that isn't there may come up for it.
    inline static const Hook<void(const std::string& name)> Await{[](const std::string&) {}};
    // Brings the one on the main screen to where it can be seen, for some seconds.
    static void Lift(const std::string& name, float seconds);

    // A counter waits for the first icon that flies to it: until that has arrived, the flight keeps this true. When the
    // player goes on earning, the number runs with each arrival.
    static std::shared_ptr<bool> Hold(const std::string& name);
    static bool IsHeld(const std::string& name);
};
