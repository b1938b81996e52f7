#pragma once
#include "definitions/EconTypes.h"
#include "definitions/RewardTrack.h"

// All that waits on a track is given: money at once, what is for the board by balloon. For that the track's panel makes
// room, or it closes with any prize, or it stays open and all of it flies from there. Tells which prizes were taken.
enum class AfterTaking : std::uint8_t { MakesRoom, Closes, Stays };
struct TakenPrize {
    int step;
    RewardTrack::Row row;
};
std::vector<TakenPrize> TakeTrack(RewardTrack& track, int points, const char* panel,
                                  AfterTaking then = AfterTaking::MakesRoom,
                                  EnumEconEarnType earned = EnumEconEarnType::REWARDED);
