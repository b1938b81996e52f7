/*
 * Listens to sound at three levels: the samples that recipes make, what Mixer adds together, and
 * what Speaker gives to the SDL audio device. Loudness and sharp corners are measured on the
 * recipes. The mixer is fed clips of one constant height and pulled by hand, piece by piece, so a
 * step in the output can be told from the sound itself. Clips are made in the background, so tests
 * poll for them, and the use count of a shared Voice tells whether the mixer or speaker still
 * holds it.
 */
#include "engine/Sounds.h"
#include "FreshFolder.h"
#include "QuietRun.h"
#include <fstream>
#include <SDL2/SDL.h>
#include <thread>

namespace {
// The sharpest corner, as a share of the highest peak: what clicks has one of more than 0.4.
float SharpestCorner(const Synth::Samples& samples) {
    // Needs at least one sample, and one that is not zero, as the result is divided by the peak.
    const std::size_t size = samples.size();
    // Silence follows the last sample, so a sound that breaks off at full height counts as a
    // corner too.
    const auto at = [&](std::size_t i) { return i < size ? samples[i] : 0; };
    // Begins with the first sample, which is the jump out of the silence before the sound.
    float sharpest = std::abs(samples[0]), peak = 0;
    for (std::size_t i = 0; i < size; ++i) {
        peak = std::max(peak, std::abs(samples[i]));
        // The change of slope: 0 on a straight line, however steep. For 0, 1, 0 it is |0 - 2 + 0|
        // = 2, twice the peak.
        sharpest = std::max(sharpest, std::abs(at(i) - 2 * at(i + 1) + at(i + 2)));
    }
    return sharpest / peak;
}
// Sees no further than length samples. For taps, the peak of the first Rate / 100 samples must be
// more than half that of the first Rate / 16, so a slow swell fails.
float Peak(const Synth::Samples& samples, std::size_t length) {
    float peak = 0;
    for (std::size_t i = 0; i < std::min(length, samples.size()); ++i) peak = std::max(peak, std::abs(samples[i]));
    return peak;
}

// Whatever somebody writes into content/sound.
TEST(Sounds, AreEquallyLoudAndNeverClick) {
    const GameRun run;
    for (const EffectRecipe& effect : Sounds::Effects())
        for (int level = 1; level <= effect.levels; ++level)
            for (std::size_t way = 0; way < effect.vary.size(); ++way) {
                SCOPED_TRACE(effect.name + " " + std::to_string(level) + " " + std::to_string(way));
                const Synth::Samples samples = effect.Make(level, way);
                EXPECT_NEAR(Synth::Loudness(samples, false), -15 + effect.loud, 0.5);
                EXPECT_LT(samples.size(), 3 * Synth::Rate);
                EXPECT_LT(SharpestCorner(samples), 0.2f);
                // What a finger does is heard at once.
                if (effect.name.starts_with("SelectObject") || effect.name.ends_with("Tap"))
                    EXPECT_GT(Peak(samples, Synth::Rate / 100), Peak(samples, Synth::Rate / 16) / 2);
            }
    for (const TrackRecipe& track : Sounds::Tracks()) {
        SCOPED_TRACE(track.name);
        std::vector<std::int16_t> both;
        // Gives the track in pieces until an empty one. They are joined before measuring, so that
        // the seams between pieces are judged as well.
        Performance playing(track);
        for (auto piece = playing.Next(); !piece.empty(); piece = playing.Next())
            both.insert(both.end(), piece.begin(), piece.end());
        for (const std::size_t side : {0u, 1u}) {
            Synth::Samples samples;
            samples.reserve(both.size() / 2);
            // Left and right alternate, so every second value from side on is one channel, scaled
            // to -1 to 1.
            for (std::size_t i = side; i < both.size(); i += 2) samples.push_back(float(both[i]) / 32767);
            EXPECT_NEAR(Synth::Loudness(samples, true), -20, 1);
            EXPECT_LT(SharpestCorner(samples), 0.2f);
        }
    }
}

// Sounds that are one height throughout: any jump in what comes out is the mixer's.
struct MixerTest : testing::Test {
    Mixer mixer;
    std::vector<std::int16_t> last;

    std::shared_ptr<Voice> Play(Voice::How how, std::size_t length = 4000) {
        // Length counts moments, and each has a left and a right value, hence twice as many
        // samples.
        const auto make = [=] { return Clip::Samples(length * 2, 10000); };
        auto voice = std::make_shared<Voice>(std::make_shared<Clip>("flat", make), how);
        // The mixer and the caller now share the voice, so a test can change its volume, pause or
        // stop it while it plays.
        mixer.Add(voice);
        return voice;
    }
    // The left side of the next piece.
    std::vector<int> Next(std::size_t length = 500) {
        // Both sides stay in last after the left one is returned, for tests that look at the
        // right.
        last.assign(length * 2, 0);
        mixer.Fill(last);
        std::vector<int> left;
        for (std::size_t i = 0; i < last.size(); i += 2) left.push_back(last[i]);
        return left;
    }
    // What is asked for comes when it is made.
    std::vector<int> First() {
        // Pulls silent pieces until the clip has been made, and returns the first piece that ends
        // in sound. Gives an empty vector after 5000 tries, so callers check its size or use it at
        // the risk of failing there.
        for (int tries = 0; tries < 5000; ++tries) {
            const std::vector<int> piece = Next();
            if (piece.back() != 0) return piece;
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return {};
    }
    static int Jump(const std::vector<int>& piece, int before) {
        int most = 0;
        // The exchange gives the sample before and keeps this one for the next step. Passing the
        // last sample of the previous piece as before includes the seam between the two.
        for (const int sample : piece) most = std::max(most, std::abs(sample - std::exchange(before, sample)));
        return most;
    }
};

TEST_F(MixerTest, AnEffectBeginsAtItsHeightAndEnds) {
    // 700 moments fill one piece of 500 and 200 of the next, so rest[199] is the last that sounds.
    // The height is 10000 times 0.5, times Loud.
    Play({.volume = 0.5f, .pan = -1}, 700);
    const std::vector<int> first = First();
    ASSERT_EQ(first.size(), 500u);
    constexpr float Height = 5000 * Mixer::Loud;
    EXPECT_NEAR(first[0], Height, 1);
    EXPECT_EQ(last[1], 0) << "all of it is on the left";
    const std::vector<int> rest = Next();
    EXPECT_NEAR(rest[199], Height, 1);
    EXPECT_EQ(rest[200], 0);
}

TEST_F(MixerTest, ShortSoundsHaveOneVolumeAndStopTogether) {
    const auto music = Play({.volume = 0, .loops = true});
    // Multiplies with the voice's own volume for short sounds: 10000 * 0.5 * 0.5 = 2500. The music
    // at volume 0 adds nothing to it.
    mixer.soundVolume = 0.5f;
    Play({.volume = 0.5f});
    EXPECT_NEAR(First()[0], 2500 * Mixer::Loud, 1);
    EXPECT_TRUE(mixer.IsPlaying("flat"));
    EXPECT_FALSE(mixer.IsPlaying("round"));
    mixer.StopSounds();
    // One piece in which the stopped sound may fade; the one after must be silent from its first
    // sample.
    Next();
    EXPECT_EQ(Next().front(), 0);
    music->volume = 0.5f;
    First();
    // 5000 * 0.55 is 2750, above the 2500 that music would have if the volume of short sounds
    // applied to it.
    constexpr float Softest = 0.55f; // while the sound still rings
    EXPECT_GT(Next().back(), 5000 * Softest * Mixer::Loud) << "music goes on as loud as it was";
    music->stopped = true;
    // True at once, without another piece being pulled: a stopped voice no longer counts as
    // playing, even while it fades.
    EXPECT_FALSE(mixer.IsPlaying("flat"));
}

TEST_F(MixerTest, WhatGoesOnNeverJumps) {
    // Only 300 moments long, so each piece of 500 contains a place where the loop begins again.
    const auto music = Play({.volume = 0.5f, .loops = true}, 300);
    std::vector<int> piece = First();
    constexpr int Small = 150;
    EXPECT_LT(Jump(piece, 0), Small);
    // A change must be complete by the end of the next piece, to within 3, and yet take no single
    // step of 150 or more.
    const auto expect = [&](int height, const char* when) {
        const int before = piece.back();
        piece = Next();
        EXPECT_LT(Jump(piece, before), Small) << when;
        EXPECT_NEAR(piece.back(), float(height) * Mixer::Loud, 3) << when;
    };
    expect(5000, "it begins again and again");
    music->volume = 0.1f;
    expect(1000, "it got softer");
    music->paused = true;
    expect(0, "it paused");
    music->paused = false;
    mixer.asleep = true;
    expect(0, "the game is away");
    mixer.asleep = false;
    expect(1000, "it goes on");
    // The hold ends by itself: silent by the end of one piece, back at its height by the end of
    // the next.
    mixer.HoldMusic(0.01f);
    expect(0, "the card changes");
    expect(1000, "another one goes on");
    music->stopped = true;
    for (int i = 0; i < Mixer::Rate / 500; ++i) {
        const int before = piece.back();
        piece = Next();
        EXPECT_LT(Jump(piece, before), Small) << "it stopped";
    }
    EXPECT_EQ(piece.front(), 0);
}

TEST_F(MixerTest, MusicGoesOnFromPieceToPieceAndBeginsAnewAfterARest) {
    int made = 0;
    // Returns a maker, which gives one piece per call. Each fourth is empty and ends the tune, so
    // a tune is three pieces of 700 moments, 2100 in all, and then comes the rest.
    const auto begin = [&made] { return [&made] { return Clip::Samples(++made % 4 == 0 ? 0 : 700 * 2, 10000); }; };
    constexpr float Rest = 0.1f;
    mixer.Add(std::make_shared<Voice>(std::make_shared<Clip>("pieces", begin, Rest), Voice::How{.loops = true}));
    std::vector<int> heard;
    while (heard.size() < Mixer::Rate) {
        const std::vector<int> piece = Next();
        heard.insert(heard.end(), piece.begin(), piece.end());
        // Waits for the making of clips, so that a slow machine does not put silence into the
        // middle of a tune.
        mixer.WaitForClips();
    }
    std::vector<std::size_t> tunes, rests; // how long each was
    // Finds the places where sound turns to silence or back, and notes the length of the stretch
    // that ends there. The stretch still going on at the end is not counted.
    for (std::size_t i = 0, from = 0; i + 1 < heard.size(); ++i)
        if ((heard[i] == 0) != (heard[i + 1] == 0))
            (heard[i] ? tunes : rests).push_back(i + 1 - std::exchange(from, i + 1));
    ASSERT_GT(tunes.size(), 2u);
    for (const std::size_t length : tunes) EXPECT_NEAR(double(length), 3 * 700, 1);
    // The first silence is the wait until the first piece was made, not a rest between tunes.
    for (const std::size_t length : std::span(rests).subspan(1)) {
        EXPECT_GT(length, Mixer::Rate * Rest);
        EXPECT_LT(length, Mixer::Rate * Rest * 2 + 1500);
    }
}

// It is made beside the game, and takes room there.
TEST_F(MixerTest, TheNextMusicIsMadeWhenTheLastHasRungOut) {
    const auto last = Play({.volume = 0.5f, .loops = true});
    First();
    last->stopped = true;
    // Atomic because the clip is made on another thread than the one that reads this.
    std::atomic<bool> isMade = false;
    const auto make = [&] {
        isMade = true;
        return Clip::Samples(8000, 10000);
    };
    mixer.Add(std::make_shared<Voice>(std::make_shared<Clip>("next", make), Voice::How{.loops = true}));
    // The stopped music is still fading during these pieces, and the pause after them gives a
    // maker that began too early time to show itself.
    for (int i = 0; i < 20; ++i) Next();
    std::this_thread::sleep_for(std::chrono::milliseconds(20));
    EXPECT_FALSE(isMade);
    while (last.use_count() > 1) Next();
    EXPECT_FALSE(First().empty());
}

TEST(Speaker, IsHeardWhoeverWaitsForIt) {
    using namespace std::chrono_literals;
    // SDL reads this when its audio starts, so it must be set before Speaker::Open. The dummy
    // driver plays without a sound card.
    SDL_setenv("SDL_AUDIODRIVER", "dummy", 1);
    const GameRun run;
    Speaker::Open();
    using Listener = Speaker::Listener;
    int count = 0; // no two of a kind at once
    for (const auto who : {Listener::Player, Listener::Bystander, Listener::Player, Listener::None, Listener::Player,
                           Listener::None, Listener::Bystander}) {
        const auto make = [] { return Clip::Samples(2000, 100); };
        const std::shared_ptr<Voice> voice = Speaker::Play(std::make_shared<Clip>(std::to_string(++count), make));
        const bool isHeard = who != Listener::None;
        // A count of 1 means the speaker has let go of the voice, so it has ended. That may take
        // 500 tries of 10 ms; with no listener nothing is expected, and the loop moves on after 20
        // at most.
        for (int tries = 0; tries < (isHeard ? 500 : 20) && voice.use_count() > 1; ++tries) {
            Speaker::SetListener(who);
            std::this_thread::sleep_for(10ms);
        }
        if (isHeard) EXPECT_EQ(voice.use_count(), 1) << int(who) << " it never ended";
    }
}

// The card that has long pieces gets one more, in which the music fades.
TEST(Speaker, MusicDoesNotBreakOffWhenThePlayerLeaves) {
    using namespace std::chrono_literals;
    // SDL counts how often a subsystem was started, so one quit may not be enough. Only when audio
    // is fully off does the next start read the driver's name again.
    const auto forgetCards = [] {
        while (SDL_WasInit(SDL_INIT_AUDIO)) SDL_QuitSubSystem(SDL_INIT_AUDIO);
    };
    const auto listen = [](Speaker::Listener who, std::chrono::milliseconds time) {
        // Says who listens anew every 10 ms for the whole time, instead of once.
        for (; time > 0ms; time -= 10ms) {
            Speaker::SetListener(who);
            std::this_thread::sleep_for(10ms);
        }
    };
    const FreshFolder folder;
    const std::string file = folder.path / "heard";
    forgetCards();
    // SDL's disk driver writes the raw samples to a file instead of playing them, so they can be
    // read back afterwards.
    SDL_setenv("SDL_AUDIODRIVER", "disk", 1);
    SDL_setenv("SDL_DISKAUDIOFILE", file.c_str(), 1);
    int highest = 0;
    for (int leaves = 0; leaves < 4; ++leaves) {
        {
            const GameRun run;
            Speaker::Open();
            const auto make = [] { return Clip::Samples(8000, 10000); };
            Speaker::Play(std::make_shared<Clip>("flat", make), {.volume = 0.5f, .loops = true});
            // 600, 620, 640 and 660 ms: the player leaves at a different point of a piece each
            // time.
            listen(Speaker::Listener::Bystander, 600ms + leaves * 20ms);
            Speaker::SetAsleep(true);
            listen(Speaker::Listener::None, 100ms);
        } // waits until the card is closed
        std::ifstream heard(file, std::ios::binary);
        int last = 0;
        // Reads left and right together and keeps the left. After the loop last is the final
        // sample written, which must be near zero if the music faded out.
        for (std::int16_t sides[2]; heard.read(reinterpret_cast<char*>(sides), sizeof sides); last = sides[0])
            highest = std::max<int>(highest, sides[0]);
        EXPECT_LT(last, 200);
    }
    // Shows that music was there at all; a silent recording would pass the check above.
    EXPECT_GT(highest, 5000);
    forgetCards();
    SDL_setenv("SDL_AUDIODRIVER", "dummy", 1);
}
} // namespace
