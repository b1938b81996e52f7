#pragma once
#include "engine/Pch.h"
#include "engine/Signal.h"

class DrawnObject;

// The wind brings waves of things that a finger can catch: butterflies, bees, on islands the beginnings of whatever
// grows there. How many, and how fast, stands in the row of the area; only so many waves come in an hour. Features send
// along what they have:
//     WindLoot::OnWaveEnds->Connect([] { if (HasGift()) WindLoot::Send("FlyAD_Root"); });
class WindLoot {
public:
    // The last thing of a wave sets out; any of them does.
    inline static PerRun<Signal<>> OnWaveEnds, OnThing;
    // One more, at the pace of this area's wind.
    enum class Mark : std::uint8_t { None, Glow, Arrow, GlowAndArrow };
    static Ref<DrawnObject> Send(const std::string& name, Mark mark = Mark::None);
    static void Install();
};
