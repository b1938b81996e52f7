#pragma once
#include "engine/Tint.h"

// For pictures that change their colour by and by; nothing uses it yet.
//
// A tint between two, or beyond them.
inline Tint GetLerpSnapshot(const Tint& start, const Tint& end, float fraction) {
    const auto at = [fraction](float from, float to) { return from + (to - from) * fraction; };
    Tint tint = start;
    for (float Tint::* part : {&Tint::grey, &Tint::light, &Tint::hue, &Tint::amount, &Tint::round})
        tint.*part = at(start.*part, end.*part);
    for (float Colour::* part : {&Colour::r, &Colour::g, &Colour::b, &Colour::a})
        tint.colour.*part = at(start.colour.*part, end.colour.*part);
    return tint;
}
