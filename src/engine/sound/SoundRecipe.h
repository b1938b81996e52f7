#pragma once
#include "engine/sound/Synth.h"
#include <array>
#include <map>

// What content writes down: effects as a few notes, music as a page of them. Neither can be out of tune with the other.
// What can't be played throws logic_error.

struct EffectRecipe {
    // One voice.
    struct Layer {
        std::string voice;
        std::vector<int> notes;      // scale steps
        double at = 0, every = 0.07; // seconds: the first note, and from one to the next (0: a chord)
        double gain = 1, ring = 1, length = 0.15;
        int slide = 0; // scale steps
        int since = 1; // joins in from this level on
    };
    std::string name;
    double room = 0.2;           // how much of it answers
    double loud = 0;             // decibels beside the others: what is heard all the time stays below what is earned
    int levels = 1;              // each one a scale step higher
    std::vector<int> vary = {0}; // one way to play it for each, moved by so many steps
    std::vector<Layer> play;

    // But for that, effects come out equally loud. Climb: so many steps of the scale higher.
    Synth::Samples Make(int level, std::size_t variant, int climb = 0) const;
};

struct TrackRecipe {
    struct Section {
        std::string chords; // "C | Am7 | F G | C": white keys only; 6, 7 and 9 add a colour
        std::string tune;   // one letter a step: C is C4, c is C5, c' is C6; "-" holds, "." rests
    };
    // One player.
    struct Part {
        std::string voice;
        std::string plays; // "tune", "chord", "bass" or "beat"
        std::vector<std::string>
            bars;             // one sign a step: notes of the chord from below (0 1 2 ...), x all; or the strength
        std::string when;     // strength in each section, 0 to 9; empty: always 9
        int from = 48;        // lowest pitch of chords and bass; pitch of a beat
        int up = 0, late = 0; // semitones and steps by which a tune is moved: a late one is its echo
        double gain = 0.5, pan = 0, room = 0.25, ring = 1;
    };
    std::string name;
    double tempo = 84, swing = 0; // beats a minute; share of a step by which every second one is late
    int beats = 4, steps = 8;     // in a bar
    std::string form;             // "abac": sections in their order
    std::map<std::string, Section> sections;
    std::vector<Part> parts;
};

// A track as it is played, bar by bar: whole minutes of it are large.
class Performance {
public:
    // Another seed says the tune in other words.
    explicit Performance(TrackRecipe track, unsigned seed = 1);
    ~Performance();
    // The next bar: left, right, left ... None when the last has rung out; then it begins anew, in other words again.
    std::vector<std::int16_t> Next();

private:
    struct Band;
    void Rehearse();
    const TrackRecipe track;
    unsigned seed;
    std::unique_ptr<Band> band;
    std::array<float, 2> gains{}; // of the two sides: each track is as loud as the others
};
