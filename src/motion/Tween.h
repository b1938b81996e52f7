#pragma once
#include "engine/ObjectTweens.h"
#include "motion/ObjectBody.h"

enum class TweenTypeID : std::int32_t { Punch, PunchScale, Move, MoveBy, Scale, ScaleBy, Rotate, RotateBy };

// The short motions of things: each has a name by which it is stopped. For a thing of the board it knows which of its
// three objects moves, and measures by the size at which the thing rests.
class Tween {
public:
    using Loop = NamedTween::Loop;
    static constexpr int OutQuad = 1, InOutQuad = 2;

    // Growth is a share of the resting size, for a plain object of its own.
    static void PunchScale(ObjectBody& body, std::string name, float seconds = 1.5f, Vec2 growth = {0.5f, 0.5f},
                           bool resetToRestingScaleFirst = true, Loop loop = Loop::None);
    static void PunchScale(Object& object, std::string name, float seconds = 1.5f, Vec2 amount = {0.5f, 0.5f},
                           Loop loop = Loop::None);
    static void PunchPosition(Object& object, std::string name, float seconds, Vec2 amount, Loop loop = Loop::None);
    static void ShakePosition(Object& object, std::string name, Vec2 amount, float seconds = 0.5f);
    static bool ObjectHasScaleAnimPlaying(ObjectBody& body) { return ObjectHasScaleAnimPlaying(body.GetObject()); }
    static bool ObjectHasScaleAnimPlaying(Object& object) { return ObjectTweens::Playing(object, "Scale"); }

    static void MoveTo(ObjectBody& body, std::string name, float seconds, Vec2 to);
    static void MoveTo(Object& object, std::string name, bool isLocal, float seconds, Vec2 to, int ease = OutQuad,
                       Loop loop = Loop::None);
    static void MoveTo_Root(ObjectBody& body, std::string name, float seconds, Vec2 to, std::function<void()> onEnd);
    static void MoveBy(ObjectBody& body, std::string name, float seconds, Vec2 by, Loop loop = Loop::None,
                       int ease = OutQuad);
    static void MoveBy(Object& object, std::string name, float seconds, Vec2 by, Loop loop = Loop::None,
                       int ease = OutQuad);

    static void ScaleTo(ObjectBody& body, std::string name, float seconds, Vec2 to, Loop loop = Loop::None);
    static void ScaleTo(Object& object, std::string name, float seconds, Vec2 to, Loop loop = Loop::None,
                        int ease = OutQuad);
    static void ScaleTo_Root(ObjectBody& body, std::string name, float seconds, Vec2 to, Loop loop = Loop::None);

    static void RotateBy(Object& object, std::string name, float seconds, float degrees, Loop loop = Loop::None,
                         int ease = OutQuad, std::function<void()> onEnd = {});

    static void StopTweensOn(ObjectBody& body) { body.RestoreLocalPositionScaleRotation(); }
    // The idle motion, if it has one, rests while something else moves the thing.
    static void StopBaseAnims(ObjectBody& body);
    static void EnableBaseAnims(ObjectBody& body);
    static void EaseBackToOriginalPosition(ObjectBody& body);
    static void EaseBackToOriginalScale(ObjectBody& body);

    // The view trembles; whoever sets it adds this to its place.
    static void ShakeCamera(float amount = 0.05f, float seconds = 0.5f);
    static void ShakeCamera_VerticalImpact(float amount = 0.075f);
    static Vec2 CameraShake();

    // ---- Nothing uses these yet
    static void ScaleBy(ObjectBody& body, std::string name, float seconds, float multiplier, Loop loop = Loop::None,
                        int ease = OutQuad);
    static void RotateTo(ObjectBody& body, std::string name, float seconds, float degrees, Loop loop = Loop::None,
                         int ease = OutQuad);
    // The larger, the longer.
    static void PunchScaleByMagnitude(Object& object, std::string name, float magnitude) {
        PunchScale(object, std::move(name), 1.5f * magnitude, {0.5f * magnitude, 0.5f * magnitude});
    }
    // The share of its size, in its own units.
    static float GetRelativeScaleFactor(const ObjectBody& body, float growth) {
        return (body.RestingScale().x + body.RestingScale().y) / 2 * growth;
    }
    static void StopTweensOfTypeOn(ObjectBody& body, TweenTypeID type);
    static void EaseBackToOriginalRotation(ObjectBody& body);
    static void EaseBackToOriginalEverything(ObjectBody& body);
    static void ShakeCamera_LandKilled() { ShakeCamera(0.05f, 1); }
    static void ShakeCamera_Defeated() { ShakeCamera(0.12f, 5); }
    // The world comes out of the dark. The other one only lays the dark cover over it, which stays until then, or until
    // the area is left.
    static void FadeCameraIn(float seconds);
    static void FadeCameraOut(float seconds);
};
