#pragma once
#include <cmath>
#include <cstdint>
#include <memory>
#include <random>
#include <string>
#include <vector>

// The workshop behind every sound of the game: a note goes in, samples come out. All effects and all music are made of
// the same few voices, so that they sound like one world of wood, string and soft bells.
namespace Synth {
constexpr int Rate = 44100;
using Samples = std::vector<float>;

// The five notes that all effects and all tunes share, C D E G A, as MIDI numbers: step 0 is C4, 5 is C5, -5 is C3.
int ScalePitch(int step);

struct Note {
    std::string voice;
    double pitch = 60;   // MIDI number; the middle of a noise
    double length = 0.2; // seconds until a held voice is let go; struck ones ring out by themselves
    double ring = 1;     // times the voice's own ringing
    double slide = 0;    // semitones that it moves by
};
// Throws invalid_argument when there is no such voice.
Samples Play(const Note& note);

// The same seed gives the same sound on every machine, which the library's distributions don't promise.
class Dice {
public:
    explicit Dice(unsigned seed) : random(seed) {}
    float Roll() { return float(random() >> 7) / float(1 << 24); } // 0 to 1
    float Around(float spread) { return (Roll() * 2 - 1) * spread; }

private:
    std::minstd_rand random;
};

// What notes are mixed on, in a small room with wooden walls. Long music is taken from it piece by piece.
class Tape {
public:
    // So long the room takes to fall silent.
    explicit Tape(double seconds);
    ~Tape();
    Tape(const Tape&) = delete;

    // Pan: -1 left, 1 right. Room: how much of it the walls hear.
    void Add(const Samples& note, double at, double gain, double pan, double room);
    // What is heard from the last piece on until then. No note may begin before that any more.
    struct Piece {
        Samples left, right;
    };
    Piece Take(double until);
    // All that is left, until it has rung out.
    Piece TakeRest() { return Take(double(taken + left.size()) / Rate); }

private:
    struct Room;
    std::unique_ptr<Room> walls;
    Samples left, right, send;
    std::size_t taken = 0; // samples
};

// Decibels, weighted like the ear: of the loudest sixteenth of a second, or of the whole.
class Meter {
public:
    explicit Meter(bool whole) : whole(whole), past(whole ? 0 : Rate / 16) {}
    void Hear(const Samples& samples);
    double Loudness() const;

private:
    bool whole;
    std::vector<double> past; // the latest sixteenth
    std::size_t count = 0;
    double a = 0, b = 0, c = 0, d = 0, sum = 0, loudest = 0;
};
double Loudness(const Samples& samples, bool whole);
// What brings samples that measure `loudness` to `wanted`.
float Gain(double loudness, double wanted);
// What is too loud bends softly, and never passes 0.8.
inline float Bent(float sample) {
    constexpr float Straight = 0.55f, Room = 0.25f;
    const float size = std::abs(sample);
    return size <= Straight ? sample : std::copysign(Straight + Room * std::tanh((size - Straight) / Room), sample);
}
// As a sound card takes it, from -1 to 1.
inline std::int16_t Packed(float sample) {
    return std::int16_t(std::floor(sample * 32767 + 0.5f));
}
} // namespace Synth
