#pragma once
#include "engine/Run.h"
#include <atomic>
#include <future>
#include <map>
#include <mutex>
#include <span>
#include <string>

// A sound that can be played. It is made when it is first heard, beside the game, and begins as soon as it is there.
class Clip {
public:
    using Samples = std::vector<std::int16_t>; // left, right, left ...
    using Make = std::function<Samples()>;
    Clip(std::string name, Make make) : name(std::move(name)), make(std::move(make)) {}
    // Music, which is large, is made piece by piece: the next one while the last is heard. An empty one is its end.
    // After so many seconds of silence, or up to twice as many, it goes on with the next piece.
    Clip(std::string name, std::function<Make()> begin, float rest)
        : name(std::move(name)), begin(std::move(begin)), rest(rest) {}
    const std::string name;

private:
    friend class Mixer;
    friend class Voice;
    const Make make;
    const std::function<Make()> begin; // for each voice
    const float rest = 0;
    std::shared_future<Samples> made; // what isn't music: all voices share it
};

// A clip as it is played: once, or again and again.
class Voice {
public:
    struct How {
        float volume = 1, pan = 0; // -1 left, 1 right
        bool loops = false;
        float delay = 0; // seconds
    };
    Voice(std::shared_ptr<Clip> clip, How how)
        : clip(std::move(clip)), volume(how.volume), pan(how.pan), loops(how.loops), delay(how.delay) {}
    const std::shared_ptr<Clip> clip;
    std::atomic<float> volume, pan;
    std::atomic<bool> paused = false, stopped = false;

private:
    friend class Mixer;
    void Begin();
    bool GoOn();
    bool IsBeingMade() const;
    const bool loops;
    float delay;
    // What the mixer knows of it: what it plays, where it is, and how loud each side was a moment ago.
    std::shared_future<Clip::Samples> piece, next;
    Clip::Make more; // makes the next piece of music
    unsigned rests = 0;
    std::size_t at = 0;
    float waited = 0, left = 0, right = 0;
};

// Lays all voices on top of each other. However suddenly one changes, stops or goes on: it never clicks. Music makes
// room for what is worth hearing, and many sounds at once are as loud as a few.
class Mixer {
public:
    static constexpr int Rate = 44100;
    static constexpr float Loud = 2.8f; // times what the voices ask for
    void Add(std::shared_ptr<Voice> voice);
    // The next piece of what is heard, for both sides. Called by the thread of the sound card.
    void Fill(std::span<std::int16_t> out);
    // For who takes it faster than it is heard.
    void WaitForClips();
    std::atomic<bool> asleep = false; // nothing goes on
    // Whether the last piece ended in the middle of a sound.
    bool IsHeard() const { return isHeard; }
    // Music pauses while another card takes over.
    void HoldMusic(float seconds) { held = seconds; }
    // Of all that doesn't go on by itself.
    std::atomic<float> soundVolume = 1;
    void StopSounds();
    bool IsPlaying(const std::string& name);

private:
    // False when it is over.
    bool Lay(Voice& voice, std::vector<float>& onto);
    float Yield();
    std::atomic<float> held = 0;
    std::atomic<bool> isHeard = false;
    std::mutex mutex; // guards what follows, and what clips are made of
    std::vector<std::shared_ptr<Voice>> voices;
    std::vector<float> music, effects;
    float busy = 0, room = 1, limit = 1; // how loud the effects were lately; what they leave to music; what fits
};

// Where the game is heard. Without a sound card, or without a player, it is silent and no sound is made; it still knows
// what was played.
class Speaker : public Singleton<Speaker> {
public:
    Speaker();
    ~Speaker();
    // By itself it is where there is a player.
    static void Open();
    // Who listens. A player hears at once what his finger does. When nobody waits for a sound, the card gets longer
    // pieces, and wakes the machine less often. When the game is away, it has none.
    enum class Listener : std::uint8_t { Player, Bystander, None };
    static void SetListener(Listener who);
    // Whoever opens or closes one.
    static inline std::mutex cards;
    static std::shared_ptr<Voice> Play(std::shared_ptr<Clip> clip, Voice::How how = {});
    // How often a sound has begun in this run.
    static int Count(const std::string& name);
    static const std::map<std::string, int>& Counts() { return Instance().counts; }
    // While the game is in the background.
    static void SetAsleep(bool on) { Instance().mixer.asleep = on; }
    // Without a sound card somebody may listen all the same, piece by piece, as fast as he likes.
    static void Listen(std::span<std::int16_t> out);

    // ---- Nothing uses these yet
    // All short sounds, at once.
    static void StopSound() { Instance().mixer.StopSounds(); }
    static void SetSoundVolume(float value) { Instance().mixer.soundVolume = std::max(0.f, value); }
    // One of that name is heard now.
    static bool IsPlaying(const std::string& name) { return Instance().mixer.IsPlaying(name); }

private:
    void AddWhatGoesOn();
    void OpenDevice();
    Mixer mixer;
    std::shared_future<std::uint32_t> device; // 0: none
    std::map<std::string, int> counts;
    std::map<std::string, double> begun;    // when each did so last
    std::vector<std::weak_ptr<Voice>> goOn; // who begins to listen hears them
    Listener listener = Listener::Player;
    bool open = false;
};
