#pragma once
#include "definitions/RewardTrack.h"

// All that waits on a track is given: money at once, what is for the board by balloon. For that the track's panel makes
// room, or with any prize if it closes. Tells which prizes were taken.
struct TakenPrize {
    int step;
    RewardTrack::Row row;
};
std::vector<TakenPrize> TakeTrack(RewardTrack& track, int points, const char* panel, bool closes = false);
