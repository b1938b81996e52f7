#pragma once
#include "engine/Run.h"
#include <cmath>
#include <cstdint>

// The game's own time. It goes on by one step a frame, always 1/60 s, and by the scale of it.
class Time : public Singleton<Time> {
public:
    static constexpr float Step = 1 / 60.f;

    // Seconds of this frame, scaled: none while the game stands still.
    static float Delta() { return Step * Instance().scale; }
    static float UnscaledDelta() { return Step; }
    // Seconds since the run began.
    static double Now() { return Instance().ticks / 60; }
    static double UnscaledNow() { return double(Instance().frame) / 60; }
    // Of what lives on the land and in the sea: it goes to rest when nobody has done anything for a while, and on from
    // there when he is back.
    static double Living() { return Instance().living / 60; }
    // For what moves by itself, softly or slowly: all of it goes on together, in every fourth or eighth frame, and the
    // others have nothing to paint.
    static double Softly(double now = Living()) { return std::floor(now * 15 + 1e-6) / 15; }
    static double Slowly() { return std::floor(Living() * 7.5 + 1e-6) / 7.5; }
    static void SetScale(float scale) { Instance().scale = scale; }
    static float Scale() { return Instance().scale; }

    // Counted in frames, so that adding up sixtieths doesn't drift.
    double ticks = 0;
    std::uint64_t frame = 0;
    void Advance(float liveliness = 1) {
        ++frame;
        ticks += scale;
        living += scale * liveliness;
    }

private:
    double living = 0;
    float scale = 1;
};
