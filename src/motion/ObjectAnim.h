#pragma once
#include "motion/Tween.h"

// The ready-made motions of things on the board, each played at a certain moment. Most keep still while the size of the
// thing is in motion already, so that they never pile up.
class ObjectAnim {
public:
    // A merge partner leans towards the place of the merge, again and again, and shines.
    static void PlayPotentialMatch(ObjectBody& partner, WorldPoint mergeAt);
    static void StopPotentialMatch(ObjectBody& partner);
    static void PlayPotentialMatch_OnOwner(ObjectBody& owner);
    static void StopPotentialMatch_OnOwner(ObjectBody& owner);

    static void PlayNewObjectAppear(ObjectBody& body, bool resetToRestingScaleFirst = true);
    static void PlayProgressionAppear(ObjectBody& body, float seconds);
    static void PlayGrabbed(ObjectBody& body);
    static void PlayHitBoundary(ObjectBody& body);
    static void PlayLanded(ObjectBody& body); // it gives way a little, and stands
    static void PlayTapBehaviorJitter(ObjectBody& body);
    // It stands on land that has just come out of the fog.
    static void PlayCellAppears(ObjectBody& occupant);
};
