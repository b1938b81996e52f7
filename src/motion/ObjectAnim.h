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

    // ---- Nothing uses these yet
    static void PlaySpawnedSomething(ObjectBody& body);
    static void PlayDieFromTimeout(ObjectBody& body);
    // Let go in the air, it flies on and grows to its own size again.
    static void PlayDropFromCarry(ObjectBody& body, WorldPoint to, std::function<void()> onEnd = {});
    static void PlayDropFromCarry_ScaleUpOnly(ObjectBody& body);
    static void PlayNewEnemyAppear(ObjectBody& body); // out of the ground
    static void PlayNewUIIconObjectAppear(Object& icon);
    static void PlayGreenArrowAppear(Object& arrow); // it shrinks away
    // Somebody aims at it, until stopped; it is hit; it is flung away from a point.
    static void PlayObjectTargettedByEnemy(ObjectBody& target) { Flinch(target, Tween::Loop::Loop); }
    static void Stop_ObjectTargettedByEnemy(ObjectBody& target);
    static void PlayObjectHitByProjectile(ObjectBody& target) { Flinch(target, Tween::Loop::None); }
    static void PlayBeingFiredProjectile(ObjectBody& being, WorldPoint firedFrom);
    // Between its own strength and half of it, until stopped.
    static void PlayFadeTo(Object& object);
    // It steps aside, to the right if it reaches as far there as what pushes it, and is no twin of that.
    struct Columns {
        int left, width; // on the board
        int Right() const { return left + width - 1; }
        bool operator==(const Columns&) const = default;
    };
    static void PlayPushed(ObjectBody& body, std::optional<Columns> own = {}, std::optional<Columns> pushZone = {});
    static void StopPushed(ObjectBody& body) { Tween::EaseBackToOriginalPosition(body); }

private:
    static void Flinch(ObjectBody& target, Tween::Loop loop);
};
