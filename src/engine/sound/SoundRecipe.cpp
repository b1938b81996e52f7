/*
 * Turns written recipes into samples. An effect is made in one go: its layers go onto a tape,
 * which is then brought to its loudness and trimmed. For music, a Band lays the whole form out as
 * a Score, then for each bar lets all Players add their notes to one shared tape before that
 * stretch is taken off. Performance measures a full run before the first bar is handed out, then
 * plays the same seed again with the gains found. One Dice serves both the variations and the
 * playing, so the order of rolls is part of the result.
 */
#include "engine/sound/SoundRecipe.h"
#include <algorithm>
#include <cmath>
#include <sstream>
#include <stdexcept>

namespace {
using Synth::Dice, Synth::Samples;

// Takes either case and gives the place in the list; the exception is a logic_error, as the header
// promises.
int Find(std::string_view letters, char letter) {
    const std::size_t found = letters.find(char(std::toupper(letter)));
    if (found == letters.npos) throw std::invalid_argument(std::string("there is no note ") + letter);
    return int(found);
}

// Every second white key from the root on.
class Chord {
public:
    explicit Chord(const std::string& name) {
        constexpr int Keys[] = {0, 2, 4, 5, 7, 9, 11};
        const int root = Find("CDEFGAB", name.at(0));
        // Stacking white keys makes a chord major or minor by its root alone, so the "m" in a name
        // is ignored. "Am7" starts at index 5 and gives 9, 0, 4, 7: A, C, E, G.
        const auto add = [&](int key) { notes.push_back(Keys[(root + key) % 7]); };
        for (const int key : {0, 2, 4}) add(key);
        for (const auto& [sign, key] : {std::pair{'6', 5}, {'7', 6}, {'9', 8}})
            if (name.find(sign) != name.npos) add(key);
    }
    int Size() const { return int(notes.size()); }
    // The lowest root at or above from: for C from 52 it is 60. Adding 12 keeps the remainder from
    // going negative.
    int Root(int from) const { return from + (notes[0] - from % 12 + 12) % 12; }
    // The chord's notes from `from` upwards, whichever comes first: so voices move little from chord to chord.
    int Above(int from, int index) const {
        // The index counts down only on notes of the chord and may run past its size into the next
        // octave: for C from 48, index 3 is 60.
        for (int pitch = from;; ++pitch)
            if (std::ranges::count(notes, pitch % 12) && index-- == 0) return pitch;
    }

private:
    std::vector<int> notes; // semitones above C
};

struct Sung {
    int at, length, note; // steps of time, scale steps
};
using Tune = std::vector<Sung>;

// Spaces and bar lines take no time. "C-d'." gives note 0 at step 0 with length 2, then note 11 at
// step 2, and a rest. A hold or an apostrophe before the first note throws, as size() - 1 wraps
// round and at() refuses it.
Tune ReadTune(const std::string& text) {
    Tune tune;
    int at = 0;
    for (const char sign : text) {
        if (sign == ' ' || sign == '|') continue;
        if (sign == '\'')
            tune.at(tune.size() - 1).note += 5;
        else if (sign == '-') {
            ++tune.at(tune.size() - 1).length;
            ++at;
        } else if (sign == '.')
            ++at;
        else
            tune.push_back({at++, 1, Find("CDEGA", sign) + (std::islower(sign) ? 5 : 0)});
    }
    return tune;
}

// Says a tune again in other words: what is on the beat stays, the rest may be left out, move, or get a step between.
Tune Vary(const Tune& tune, float freely, Dice& dice) {
    Tune out;
    for (std::size_t i = 0; i < tune.size(); ++i) {
        Sung sung = tune[i];
        // Even steps count as the beat; only notes on odd ones are dropped or moved.
        if (sung.at % 2 == 1) {
            if (dice.Roll() < 0.15f * freely) continue;
            if (dice.Roll() < 0.25f * freely) sung.note += dice.Roll() < 0.5f ? 1 : -1;
        }
        out.push_back(sung);
        // A step between needs a held note that runs right up to the next one, since it takes over
        // the last step of that note.
        if (i + 1 == tune.size() || sung.length < 2 || tune[i + 1].at > sung.at + sung.length) continue;
        const int leap = tune[i + 1].note - sung.note;
        if (std::abs(leap) < 2 || dice.Roll() > 0.5f * freely) continue;
        --out.back().length;
        // Comes one scale step short of the next note, from the side of the last: note 0 held for
        // two steps before note 4 becomes 0, then 3.
        out.push_back({tune[i + 1].at - 1, 1, tune[i + 1].note - leap / std::abs(leap)});
    }
    return out;
}

// A track laid out: two chords a bar, and the tune of each section, the freer the more often it has been heard.
struct Score {
    std::vector<Chord> chords;
    std::vector<Tune> tunes;
    std::vector<int> starts = {0}; // of the sections, in bars, and the end

    Score(const TrackRecipe& track, Dice& dice) {
        std::map<char, int> heard;
        for (const char name : track.form) {
            const TrackRecipe::Section& section = track.sections.at(std::string(1, name));
            std::vector<Chord> bar;
            // The added bar line closes the last bar. Bar lines must stand apart by spaces, and a
            // bar without a chord throws at bar.at(0).
            std::istringstream in(section.chords + " |");
            for (std::string word; in >> word;) {
                if (word != "|") {
                    bar.emplace_back(word);
                    continue;
                }
                // A single chord fills both halves of its bar, while of three or more only the
                // first and last are kept.
                chords.push_back(bar.at(0));
                chords.push_back(bar.back());
                bar.clear();
            }
            starts.push_back(int(chords.size()) / 2);
            // The first hearing of a letter gets 0, the second 0.5 and later ones 1.
            tunes.push_back(Vary(ReadTune(section.tune), std::min(1.f, 0.5f * float(heard[name]++)), dice));
        }
    }
};

// One part of a track, played onto the tape.
class Player {
public:
    // One step lasts a bar's seconds divided by its steps: at tempo 84 with 4 beats and 8 steps,
    // about 0.357.
    Player(const TrackRecipe& track, const TrackRecipe::Part& part, const Score& score, Synth::Tape& tape, Dice& dice)
        : track(track),
          part(part),
          score(score),
          tape(tape),
          dice(dice),
          step(60 / track.tempo * track.beats / track.steps) {}

    void PlayBar(std::size_t section, int bar) {
        // The digit is looked up by place in the form, not by section letter: for "abac" four are
        // needed, and a shorter string throws.
        const double strength = part.when.empty() ? 1 : (part.when.at(section) - '0') / 9.0;
        if (strength == 0) return;
        const int inSection = bar - score.starts[section], start = bar * track.steps;
        if (part.plays == "tune") {
            for (const auto& [at, length, note] : score.tunes[section])
                if (at / track.steps == inSection)
                    Play(Synth::ScalePitch(note) + part.up, start + at % track.steps, length, strength);
        } else
            for (int at = start; at < start + track.steps; ++at)
                PlaySign(part.bars.at(std::size_t(inSection) % part.bars.size()), at, strength);
    }

private:
    void PlaySign(const std::string& bar, int at, double strength) {
        const auto place = std::size_t(at % track.steps);
        const char sign = bar.at(place);
        if (sign == '.' || sign == '-') return;
        // Counts the holds after the sign: "0--." gives length 3. A hold ends with the bar's
        // string at the latest.
        const std::size_t end = std::min(bar.find_first_not_of('-', place + 1), bar.size());
        const int length = int(end - place), number = sign - '0';
        // Two chords a bar: with 8 steps, step 12 falls to chord 3, the second half of the second
        // bar.
        const Chord& chord = score.chords[std::size_t(at * 2 / track.steps)];
        if (part.plays == "beat")
            Play(part.from, at, length, strength * number / 9);
        else if (part.plays == "bass")
            Play(chord.Above(chord.Root(part.from), number), at, length, strength);
        else if (sign != 'x')
            Play(chord.Above(part.from, number), at, length, strength);
        else
            for (int k = 0; k < chord.Size(); ++k) Play(chord.Above(part.from, k), at, length, strength);
    }
    // Nobody plays like a clock.
    void Play(int pitch, int at, int length, double strength) {
        constexpr std::size_t Most = 5;
        // Clearing has to come before the lookup, or the reference to the note would be left
        // dangling.
        if (made.size() > Most) made.clear();
        Samples& note = made[{pitch, length}];
        if (note.empty()) note = Synth::Play({part.voice, double(pitch), length * step * 0.92, part.ring});
        // Odd steps are softer and come later by the swing; the first of a bar is the loudest.
        // None of this is in the key of the stored notes, as it is applied only when they go onto
        // the tape.
        const double accent = at % track.steps == 0 ? 1.1 : at % 2 ? 0.85 : 1, swing = at % 2 ? track.swing : 0;
        const double when = (at + part.late + swing) * step + dice.Around(0.005f);
        tape.Add(note, when, part.gain * strength * accent * (1 + dice.Around(0.12f)), part.pan, part.room);
    }
    const TrackRecipe& track;
    const TrackRecipe::Part& part;
    const Score& score;
    Synth::Tape& tape;
    Dice& dice;
    double step;                                 // seconds
    std::map<std::pair<int, int>, Samples> made; // a part says the same few notes again and again
};
} // namespace

Synth::Samples EffectRecipe::Make(int level, std::size_t variant, int climb) const {
    // Pitch stops rising at the highest level, yet layers are chosen by the level as given: with 3
    // levels, level 5 lifts by 2 steps and still brings in a layer since 5.
    const int lift = std::clamp(level, 1, levels) - 1 + vary.at(variant) + climb;
    Synth::Tape tape(0.45);
    for (const Layer& layer : play) {
        if (level < layer.since) continue;
        double at = layer.at;
        for (const int step : layer.notes) {
            // The slide's goal is looked up on the scale, so the same number of steps may be a
            // different number of semitones from another note.
            const int pitch = Synth::ScalePitch(step + lift), goal = Synth::ScalePitch(step + lift + layer.slide);
            const Synth::Note note{layer.voice, double(pitch), layer.length, layer.ring, double(goal - pitch)};
            tape.Add(Synth::Play(note), at, layer.gain, 0, room);
            at += layer.every;
        }
    }
    Samples out = tape.TakeRest().left;
    const float gain = Synth::Gain(Synth::Loudness(out, false), -15 + loud);
    for (float& x : out) x = Synth::Bent(x * gain);
    const auto heard = [](float x) { return std::abs(x) > 0.0006f; };
    // Cuts the quiet end, after the gain so that the limit applies to the final volume. If nothing
    // is loud enough, all of it goes.
    out.erase(std::find_if(out.rbegin(), out.rend(), heard).base(), out.end());
    return out;
}

// All players of a track, on one tape.
struct Performance::Band {
    // Order matters here: the score rolls the dice while it is built, and the players keep
    // references to dice, score and tape. A Band must therefore stay where it was made.
    Dice dice;
    const Score score;
    Synth::Tape tape{1.1};
    std::vector<Player> players;
    const double seconds; // of a bar
    std::size_t section = 0;
    int bar = 0;

    Band(const TrackRecipe& track, unsigned seed)
        : dice(seed), score(track, dice), seconds(60 / track.tempo * track.beats) {
        for (const TrackRecipe::Part& part : track.parts) players.emplace_back(track, part, score, tape, dice);
    }
    Synth::Tape::Piece Next() {
        // Twice the 0.005 that Play gives to dice.Around, so a note of the next bar that comes
        // early still finds its place on the tape.
        constexpr double Hasty = 0.01; // seconds by which a note may come too early
        while (bar < score.starts.back()) {
            while (bar == score.starts[section + 1]) ++section;
            for (Player& player : players) player.PlayBar(section, bar);
            Synth::Tape::Piece piece = tape.Take(++bar * seconds - Hasty);
            // An empty piece means the end to the callers, so a bar that yields nothing is passed
            // over.
            if (!piece.left.empty()) return piece;
        }
        return tape.TakeRest();
    }
};

Performance::Performance(TrackRecipe recipe, unsigned seed) : track(std::move(recipe)), seed(seed) {}
// Defined here because unique_ptr needs the complete Band to delete it.
Performance::~Performance() = default;

// How loud it is one knows when it was heard once. In other words it is as loud.
void Performance::Rehearse() {
    std::array meters{Synth::Meter(true), Synth::Meter(true)};
    // Uses the seed without raising it, so the first band in Next plays exactly what was measured.
    Band all(track, seed);
    for (auto piece = all.Next(); !piece.left.empty(); piece = all.Next()) {
        meters[0].Hear(piece.left);
        meters[1].Hear(piece.right);
    }
    for (const std::size_t side : {0u, 1u}) gains[side] = Synth::Gain(meters[side].Loudness(), -20);
}

std::vector<std::int16_t> Performance::Next() {
    // Gains of zero mean not yet measured. The first call therefore plays the whole track through
    // before it returns a bar; later rounds keep the same gains.
    if (gains[0] == 0) Rehearse();
    if (!band) band = std::make_unique<Band>(track, seed++);
    const auto [left, right] = band->Next();
    // The empty result is returned once as the sign of the end, and the next call builds a band
    // with the next seed.
    if (left.empty()) band = nullptr;
    std::vector<std::int16_t> both;
    both.reserve(left.size() * 2);
    for (std::size_t i = 0; i < left.size(); ++i)
        for (const float sample : {left[i] * gains[0], right[i] * gains[1]})
            both.push_back(Synth::Packed(Synth::Bent(sample)));
    return both;
}
