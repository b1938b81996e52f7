#pragma once
#include "engine/Pch.h"

// The puzzles of content/rings. Coloured rings, open at one place, hang on each other's knobs; turn the gap of one to
// the knob that holds it, and it falls.
namespace RingButtonGame {
enum class RingColor : std::int32_t { red, green, blue, yellow, pink };

// All angles are degrees to the left.
float Around(float degrees); // the same one between 0 and 360
Vec2 Towards(float degrees, float length);

// A ring, or the bar between two. Pieces name each other by their place in the list.
struct RingButtons {
    std::string Name;
    RingColor color = RingColor::red;
    bool isDoubleButton = false; // a bar
    float Theta = 0;             // how it is turned; of a bar, where it points
    Vec2 position;
    std::vector<float> buttons;          // its knobs, in its own frame
    std::vector<std::size_t> held;       // which of them hold rings: the first so many
    std::vector<std::size_t> Start, End; // what it hangs on, what hangs on it
    std::vector<float> Angles;           // for each it hangs on: turned so, it lets go
};
struct Reward {
    std::size_t Top = 0; // the piece that it hangs on
    Vec2 position;
    int Dir = 1; // -1: it flies off upwards, and is mirrored
};

class Map {
public:
    static constexpr int Levels = 30;
    // In the units in which all places are given. Half of what is seen is 5 high, and as wide as the screen.
    static constexpr float Height = 5;

    // None for a level that there isn't.
    static const Map* Find(int level);

    std::vector<RingButtons> ringbuttons;
    std::vector<Reward> rewards;
    int Parts() const { return int(ringbuttons.size() + rewards.size()); }
};

// How it plays, the same for all levels.
struct Tuning {
    float Radius = 1.25f;                        // of a ring, to its knobs
    float FallingSpeed = 26, EscapeSpeed = 20;   // in a second
    float RotateSpeed = 9;                       // degrees that a ring turns in a frame, at most
    float ShakingTime = 0.45f, ShakingScale = 2; // of a ring that others hold: seconds, degrees in a frame
    float TurnTime = 0.09f;                      // each way
    float RotateScale = 9;                       // it lets go this many degrees around the right place
    static const Tuning& Now();
};
} // namespace RingButtonGame
