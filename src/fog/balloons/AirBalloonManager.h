#pragma once
#include "definitions/RewardItem.h"

// Balloons that set off with what the player is owed. As soon as Rewards owes something, one comes up, takes it in, and
// leaves when no panel is open: down to the board if it is for this area, else towards the others. They only show what
// happens; see AirBalloon for who delivers.
class AirBalloonManager {
public:
    // The one for an area that still waits, or a new one.
    static class Courier& GetUIAirBalloon(RewardTargetType area);
    static bool AnyWaits();
    // Side by side in the middle of the screen, large, until the panel before which they stand has closed.
    static void ShowInRow();
    // What waited until now comes to the area that is played.
    static void DeliverOwed();
    // An arrow over the one that brings things here, once it has come down: for so long, or until it is tapped.
    static void PointWhenDown(float seconds = std::numeric_limits<float>::infinity());
    // Whether what waits here may be brought yet.
    inline static const Hook<bool(RewardTargetType)> MayDeliver{[](RewardTargetType) { return true; }};
    static void Install();
};
