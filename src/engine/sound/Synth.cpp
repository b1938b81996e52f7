#include "engine/sound/Synth.h"
#include <algorithm>
#include <array>
#include <cmath>
#include <complex>
#include <numbers>
#include <stdexcept>
#include <utility>

namespace {
using Synth::Rate, Synth::Samples;
constexpr double Turn = 2 * std::numbers::pi;

struct Partial {
    double ratio, gain; // of the note's frequency, and how loud
    double share;       // of the voice's ringing
};
struct Voice {
    std::string name;
    double ring;         // seconds in which C5 dies away, lower notes longer; after letting go, when held
    double attack;       // seconds
    bool held;           // sounds until it is let go
    double bend, settle; // semitones beside its pitch at the start, and the seconds in which that goes
    double touch;        // noise of mallet, finger or breath
    std::vector<Partial> partials;
};
const std::vector<Voice> Voices = {
    // Bars of wood and metal, a skin: the lowest partial rings, the others are the knock at the start.
    {"marimba", 0.95, 0.002, false, 0, 0, 0.20, {{1, 0.74, 1}, {3.98, 0.22, 0.3}, {9.2, 0.10, 0.12}}},
    {"wood", 0.16, 0.001, false, 0, 0, 0.40, {{1, 0.60, 1}, {2, 0.10, 0.6}, {2.76, 0.24, 0.5}, {5.4, 0.18, 0.35}}},
    {"bell",
     1.50,
     0.002,
     false,
     0,
     0,
     0.06,
     {{0.5, 0.10, 0.8}, {1, 0.60, 1}, {2, 0.18, 0.6}, {3, 0.09, 0.4}, {4.2, 0.12, 0.25}}},
    {"drum", 0.32, 0.003, false, 3, 0.008, 0.12, {{1, 0.80, 1}, {2, 0.20, 0.5}, {3, 0.10, 0.35}}},
    // Strings, a little sharp under the finger.
    {"pluck",
     1.10,
     0.002,
     false,
     0.15,
     0.03,
     0.12,
     {{1, 0.5, 1}, {2, 0.28, 0.7}, {3, 0.17, 0.5}, {4, 0.1, 0.4}, {5, 0.1, 0.3}}},
    {"bass", 0.55, 0.006, false, 0.2, 0.03, 0.03, {{1, 0.62, 1}, {2, 0.34, 0.8}, {3, 0.16, 0.6}, {4, 0.06, 0.4}}},
    // Breath.
    {"flute", 0.14, 0.035, true, -0.4, 0.05, 0.05, {{1, 0.66, 0}, {2, 0.14, 0}, {3, 0.09, 0}, {4, 0.03, 0}}},
    {"pad",
     0.90,
     0.45,
     true,
     0,
     0,
     0,
     {{1, 0.42, 0}, {1.0035, 0.13, 0}, {1.9975, 0.13, 0}, {3.004, 0.05, 0}, {4, 0.02, 0}}},
    {"puff", 0.22, 0.006, false, 0, 0, 1, {}},
    // A bubble gets smaller on its way up: its tone rises.
    {"drop", 0.32, 0.014, false, -9, 0.007, 0, {{1, 0.85, 1}, {2, 0.05, 0.5}}},
};

// How the frequency of a note moves: a factor for each block of samples; the last one stays.
constexpr std::size_t Block = 64;
using Bends = std::vector<double>;

double Fall(double ring) {
    return std::pow(0.001, 1 / (ring * Rate)); // from one sample to the next
}

void AddSine(Samples& out, double hz, double gain, double ring, const Bends& bends) {
    constexpr std::size_t Lanes = 8; // neighbouring samples that run side by side, each turning by eight steps at once
    const double fall = Fall(ring);
    double phase = 0;
    for (std::size_t from = 0, length = 0; from < out.size(); from += length) {
        const std::size_t bend = std::min(from / Block, bends.size() - 1);
        length = bend + 1 < bends.size() ? Block : out.size() - from;
        const double turn = Turn * hz * bends[bend] / Rate;
        const double level = gain * std::pow(fall, double(from));
        const std::complex step = std::polar(fall, turn);
        std::complex now = std::polar(level, phase), all{1.0, 0.0};
        std::array<float, Lanes> sine, cosine;
        for (std::size_t k = 0; k < Lanes; ++k) {
            sine[k] = float(now.imag());
            cosine[k] = float(now.real());
            now *= step;
            all *= step;
        }
        const float c = float(all.real()), s = float(all.imag());
        for (std::size_t i = from; i < from + length; i += Lanes)
            for (std::size_t k = 0; k < Lanes; ++k) {
                out[i + k] += sine[k];
                const float next = sine[k] * c + cosine[k] * s;
                cosine[k] = cosine[k] * c - sine[k] * s;
                sine[k] = next;
            }
        phase = std::fmod(phase + turn * double(length), Turn);
    }
}

// Noise from around one frequency, through two band filters in a row: after one, the hiss above would win.
void AddNoise(Samples& out, double hz, double gain, double ring, const Bends& bends) {
    constexpr double Damping = 0.9;
    Synth::Dice dice(unsigned(hz * 10));
    const double fall = Fall(ring);
    double low[2] = {}, band[2] = {}, g = 0;
    for (std::size_t i = 0; i < out.size() && gain > 1e-5; ++i, gain *= fall) {
        if (i % Block == 0)
            g = std::tan(Turn / 2 * std::min(hz * bends[std::min(i / Block, bends.size() - 1)], 5000.0) / Rate);
        double x = dice.Around(2.2f);
        for (int k = 0; k < 2; ++k) {
            const double high = (x - low[k] - (g + Damping) * band[k]) / (1 + g * (g + Damping));
            const double middle = g * high + band[k];
            low[k] += 2 * g * middle;
            band[k] = g * high + middle;
            x = Damping * middle;
        }
        out[i] += float(x * gain);
    }
}

// In or out softly, or it clicks.
template <class Sample> void Ease(Sample sample, double seconds) {
    const double length = seconds * Rate, step = std::cos(Turn / 2 / length);
    double before = step, now = 1; // two neighbours of a cosine give the next
    for (double i = 0; i < length; ++i) {
        *sample++ *= float(0.5 - 0.5 * now);
        before = std::exchange(now, 2 * step * now - before);
    }
}

// Samples that come back after a while.
struct Echo {
    Samples past;
    std::size_t at = 0;
    explicit Echo(std::size_t length = 1) : past(length) {}
    float& Next() { return past[at = at + 1 < past.size() ? at + 1 : 0]; }
};
} // namespace

int Synth::ScalePitch(int step) {
    constexpr int Semitones[] = {0, 2, 4, 7, 9};
    const int octave = (step + 500) / 5 - 100;
    return 60 + 12 * octave + Semitones[step - 5 * octave];
}

Synth::Samples Synth::Play(const Note& note) {
    const auto found = std::ranges::find(Voices, note.voice, &Voice::name);
    if (found == Voices.end()) throw std::invalid_argument("there is no voice \"" + note.voice + "\"");
    const Voice& voice = *found;
    const bool noise = voice.partials.empty(), breath = voice.name == "flute";
    const double hz = 440 * std::exp2((note.pitch - 69) / 12);
    const double longer = voice.held || noise ? 1 : std::clamp(std::sqrt(523 / hz), 0.6, 1.6);
    const double ring = voice.ring * note.ring * longer, seconds = voice.held ? note.length + ring : ring;
    Samples out((std::size_t(seconds * Rate) / Block + 1) * Block);

    Bends bends;
    const double moving = note.slide != 0 || breath ? seconds : voice.settle * 8;
    for (double t = 0; t <= moving; t += double(Block) / Rate) {
        double semitones = note.slide * std::min(1.0, t / seconds * 2.5);
        if (voice.settle > 0) semitones += voice.bend * std::exp(-t / voice.settle);
        if (breath) semitones += 0.18 * std::min(1.0, t * 2) * std::sin(Turn * 4.8 * t);
        bends.push_back(std::exp2(semitones / 12));
    }
    constexpr double Endless = 1e9;
    for (const Partial& partial : voice.partials) {
        const double own = hz * partial.ratio, soft = 1 / (1 + std::pow(own / 5000, 4)); // nothing is ever shrill
        AddSine(out, own, partial.gain * soft, voice.held ? Endless : partial.share * ring, bends);
    }
    if (noise)
        AddNoise(out, hz, voice.touch, ring, bends);
    else if (voice.touch > 0)
        AddNoise(out, std::clamp(hz * 4, 1200.0, 3200.0), voice.touch, voice.held ? Endless : 0.03, {1});
    Ease(out.begin(), std::min(seconds, voice.attack));
    Ease(out.rbegin(), voice.held ? ring : std::min(0.03, ring / 4));
    return out;
}

// A knock comes back from eight walls, and from one wall goes on to all others.
struct Synth::Tape::Room {
    static constexpr std::size_t Walls = 8, Distance[Walls] = {887, 1031, 1163, 1301, 1447, 1601, 1789, 1999},
                                 Longest = 2048;
    std::array<Echo, 3> blurs = {Echo(241), Echo(157), Echo(89)}; // or it would come back as a rattle
    std::array<std::array<float, Longest>, Walls> walls{};        // what went to each of them, in a ring
    std::size_t at = 0;
    std::array<float, Walls> keep, back{};

    explicit Room(double seconds) {
        for (std::size_t k = 0; k < Walls; ++k)
            keep[k] = float(std::pow(0.001, double(Distance[k]) / (seconds * Rate)));
    }
    void Answer(float in, float& left, float& right) {
        in /= 2;
        for (Echo& echo : blurs) {
            float& old = echo.Next();
            const float next = old - 0.6f * in;
            old = in + 0.6f * next;
            in = next;
        }
        at = (at + 1) % Longest;
        float sum = 0;
        for (std::size_t k = 0; k < Walls; ++k) // wood swallows the highs
            sum += back[k] += 0.55f * (walls[k][(at - Distance[k]) % Longest] - back[k]);
        for (std::size_t k = 0; k < Walls; ++k)
            walls[k][at] = (k & 2 ? -in : in) + keep[k] * (back[k] - sum * 2 / Walls);
        left += back[0] - back[2] + back[4] - back[6];
        right += back[1] - back[3] + back[5] - back[7];
    }
};
Synth::Tape::Tape(double seconds) : walls(std::make_unique<Room>(seconds)) {}
Synth::Tape::~Tape() = default;

void Synth::Tape::Add(const Samples& note, double at, double gain, double pan, double room) {
    auto to = std::size_t(std::max(0ll, std::llround(at * Rate) - std::int64_t(taken)));
    if (const std::size_t end = to + note.size() + Rate / 2; end > left.size()) // with time for the room
        for (Samples* track : {&left, &right, &send}) track->resize(end);
    const float toLeft = float(gain * std::sqrt((1 - pan) / 2)), toRight = float(gain * std::sqrt((1 + pan) / 2));
    const float toRoom = float(gain * room);
    for (const float x : note) {
        left[to] += x * toLeft;
        right[to] += x * toRight;
        send[to++] += x * toRoom;
    }
}

Synth::Tape::Piece Synth::Tape::Take(double until) {
    const std::size_t count = std::min(std::size_t(std::llround(until * Rate)) - taken, left.size());
    for (std::size_t i = 0; i < count; ++i) walls->Answer(send[i], left[i], right[i]);
    taken += count;
    const auto cut = [count](Samples& track) {
        const auto end = track.begin() + std::ptrdiff_t(count);
        Samples piece(track.begin(), end);
        track.erase(track.begin(), end); // its room stays for the next notes
        return piece;
    };
    cut(send);
    return {cut(left), cut(right)};
}

void Synth::Meter::Hear(const Samples& samples) {
    // The two filters of loudness meters, for this rate: we hear little of the depths and more around 3 kHz.
    for (const double x : samples) {
        const double y = 1.5308412300 * x + a, z = y + c;
        a = -2.6509799952 * x + 1.6636551133 * y + b;
        b = 1.1690790799 * x - 0.7125954281 * y;
        c = -2 * y + 1.9891696736 * z + d;
        d = y - 0.9891990358 * z;
        sum += z * z;
        if (!whole) sum -= std::exchange(past[count % past.size()], z * z);
        ++count;
        loudest = std::max(loudest, sum);
    }
}
double Synth::Meter::Loudness() const {
    return 10 * std::log10(loudest / double(whole ? std::max<std::size_t>(1, count) : past.size()) + 1e-12);
}
double Synth::Loudness(const Samples& samples, bool whole) {
    Meter meter(whole);
    meter.Hear(samples);
    return meter.Loudness();
}

float Synth::Gain(double loudness, double wanted) {
    return float(std::pow(10, (wanted - loudness) / 20));
}
