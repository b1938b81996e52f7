#pragma once
#include "definitions/Rewards.h"

// Points of events and of the treasure hunt fly to their icon. They are the player's at once; numbers and bars there
// count them as they land.
class FlyingPoints {
public:
    // So many icons for all of them, to an icon of the main screen.
    static void Send(const std::string& icon, const std::string& to, int points, int icons, const Rewards::From& from);
    static int To(const std::string& target); // so many are still on their way there
    // A prize for them is about to be shown: that waits until all that fly now have been counted.
    static void Await();
    static void Install();
};
