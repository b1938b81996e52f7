#pragma once
#include "fog/Component_FogArea.h"

class MatchObjectDefinition;
struct RewardItem;
struct ZooFogDefinition;

// How the fog of the zoo opens, by itself: land with the zoo's level, then the nest beside it once its animal is known.
// The view goes there, one after another.
class ZooFog {
public:
    static bool MayBeSeen(FogGroupID group);
    static std::string Tip(FogGroupID group);
    // A finger on it asks who is missing.
    static void Touched(FogGroupID group);
    inline static PerRun<Signal<const MatchObjectDefinition&>> OnAskedForAnimal;
    static Component_MainFogLock::Wishes Look(Component_FogArea& area);

    // Shows the animal that lives in a nest. True: the next fog waits until that is closed, and GoOn was called.
    inline static const Hook<bool(const MatchObjectDefinition& animal, const RewardItem& gift)> ShowHabitat{
        [](const MatchObjectDefinition&, const RewardItem&) { return false; }};
    // None opens meanwhile, for whatever else shows something of the zoo.
    static void Wait();
    static bool IsShowing();
    static void GoOn();

private:
    static void OpenNest(Component_FogArea& nest, const ZooFogDefinition& row);
    static void OpenLand(Component_FogArea& nest, Component_FogArea& land);
    static void Unveil(Component_FogArea& nest);
};
