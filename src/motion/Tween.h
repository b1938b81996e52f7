#pragma once
#include "engine/ObjectTweens.h"
#include "motion/ObjectBody.h"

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
};
