#pragma once
#include "engine/Pch.h"

// Motions as curves: where something is, how large and how clear, at each moment. They lie in content/motion. Whoever
// plays one bends a copy of it to where things lie: AnimationHelper.

struct KeyFrameInfo {
    float Time = 0, Value = 0;           // seconds
    float InTangent = 0, OutTangent = 0; // change in a second, for a key that isn't smooth: something hits the ground
    bool isSmooth = true;                // the curve goes through it without a bend
    // How far its tangents reach into the time on either side: the larger, the longer the curve keeps to them.
    static constexpr float PlainWeight = 1 / 3.f;
    float InWeight = PlainWeight, OutWeight = PlainWeight;
};
// What a curve does outside its keys: it rests, begins again, or goes there and back.
enum class WrapMode : std::uint8_t { Clamp, Loop, PingPong };

struct CurveInfo {
    std::string PathKey;            // whose it is, below what is moved; empty: its own
    std::string NameKey;            // what changes: see CurveAnimation
    std::vector<KeyFrameInfo> Keys; // at least one
    float ScaleValue = 1, ScaleTime = 1;
    WrapMode PreWrapMode = WrapMode::Clamp, PostWrapMode = WrapMode::Clamp;

    float Length() const { return Keys.back().Time * ScaleTime; }
    // At a second of the clip.
    float At(float time) const;

private:
    float TangentAt(std::size_t key, bool isIn) const;
    float Wrapped(float time) const;
};

struct ClipInfo {
    std::string Name;
    std::vector<CurveInfo> CurveInfos;
    // What was drawn as a flight from 0 begins elsewhere, and goes another way.
    struct Turn {
        float Angle; // radians
        Vec2 AnglePoint;
    };
    std::optional<Turn> Rotation;

    float Length() const;
    // None: it doesn't change.
    CurveInfo* Find(std::string_view name);
    // As it lies in content/motion, read once. Throws when it can't be.
    static const ClipInfo& Load(const std::string& name);
};
