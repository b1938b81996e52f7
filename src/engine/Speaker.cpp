#include "engine/Speaker.h"
#include "engine/Arrivals.h"
#include "engine/RunSettings.h"
#include "engine/sound/Synth.h"
#include "engine/Time.h"
#include <SDL2/SDL.h>

static_assert(Mixer::Rate == Synth::Rate);

namespace {
using Coming = std::shared_future<Clip::Samples>;

bool IsThere(const Coming& samples) {
    return samples.valid() && samples.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
}
// Where there is no memory for it, it is empty, and made anew when it is played again.
Coming Begin(const Clip::Make& make) {
    const auto orNone = [make] {
        try {
            return make();
        } catch (const std::bad_alloc&) {
            return Clip::Samples();
        }
    };
    try {
        return std::async(std::launch::async, orNone).share();
    } catch (const std::system_error&) { // no thread is to be had
        std::promise<Clip::Samples> none;
        none.set_value({});
        return none.get_future().share();
    }
}
} // namespace

void Voice::Begin() {
    if (clip->begin) {
        more = clip->begin();
        piece = ::Begin(more);
        return;
    }
    if (!clip->made.valid()) clip->made = ::Begin(clip->make);
    piece = clip->made;
}
// What follows the end of its piece. False: nothing does; if it is music, not yet.
bool Voice::GoOn() {
    if (!more) {
        const bool isNone = piece.get().empty();
        if (isNone) clip->made = {};
        return loops && !isNone;
    }
    if (!IsThere(next)) return false; // the machine is slow
    piece = std::exchange(next, {});
    next = ::Begin(more);
    if (!piece.get().empty()) return true;
    waited = 0;
    delay = clip->rest * (1 + Synth::Dice(++rests * 9176263).Roll());
    return false;
}
// Whoever lets go of it then has to wait.
bool Voice::IsBeingMade() const {
    return (piece.valid() && !IsThere(piece)) || (next.valid() && !IsThere(next));
}

void Mixer::Add(std::shared_ptr<Voice> voice) {
    constexpr std::size_t Most = 32; // more at once are only noise
    const std::lock_guard lock(mutex);
    if (voices.size() >= Most && !voice->loops) return;
    if (!voice->loops) voice->Begin();
    voices.push_back(std::move(voice));
}

void Mixer::Fill(std::span<std::int16_t> out) {
    const std::lock_guard lock(mutex);
    music.assign(out.size(), 0);
    effects.assign(out.size(), 0);
    std::erase_if(voices, [&](auto& voice) { return !Lay(*voice, voice->loops ? music : effects); });
    isHeard = std::ranges::any_of(voices, [](const auto& voice) { return voice->left + voice->right > 0; });
    // Music takes some room and time: the next is made when the last has rung out.
    if (std::ranges::none_of(voices, [](const auto& voice) { return voice->loops && voice->stopped; }))
        for (const auto& voice : voices)
            if (!voice->piece.valid()) voice->Begin();
    // Both move over the whole piece, too.
    const float seconds = float(out.size() / 2) / Rate, size = float(out.size());
    held = std::max(0.f, held - seconds);
    const float roomBefore = std::exchange(room, Yield()), roomStep = (room - roomBefore) / size;
    float peak = 0;
    for (std::size_t i = 0; i < out.size(); ++i) {
        effects[i] = (effects[i] + music[i] * (roomBefore + roomStep * float(int(i)))) * Loud;
        peak = std::max(peak, std::abs(effects[i]));
    }
    constexpr float Fits = 0.7f, Recovers = 0.4f; // seconds
    const float limitBefore = limit, wanted = std::min(1.f, Fits / std::max(peak, 0.001f));
    limit = wanted < limit ? wanted : std::min(wanted, limit + seconds / Recovers);
    const float limitStep = (limit - limitBefore) / size;
    for (std::size_t i = 0; i < out.size(); ++i)
        out[i] = Synth::Packed(Synth::Bent(effects[i] * (limitBefore + limitStep * float(int(i)))));
}

// Five decibels softer while a reward sounds, or many small things; back within two seconds.
float Mixer::Yield() {
    constexpr float Quiet = 0.02f, Busy = 0.06f, Least = 0.56f, Comes = 0.1f, Goes = 1.5f;
    float sum = 0;
    for (const float sample : effects) sum += sample * sample;
    const float seconds = float(effects.size() / 2) / Rate;
    busy = std::max(std::sqrt(sum / float(std::max<std::size_t>(1, effects.size()))), busy * std::exp(-seconds / 0.3f));
    const float wanted = 1 - (1 - Least) * std::clamp((busy - Quiet) / (Busy - Quiet), 0.f, 1.f);
    const float step = (1 - Least) * seconds / (wanted < room ? Comes : Goes);
    return std::clamp(wanted, room - step, room + step);
}

void Mixer::StopSounds() {
    const std::lock_guard lock(mutex);
    for (const auto& voice : voices)
        if (!voice->loops) voice->stopped = true;
}
bool Mixer::IsPlaying(const std::string& name) {
    const std::lock_guard lock(mutex);
    return std::ranges::any_of(
        voices, [&](const auto& voice) { return voice->clip->name == name && !voice->stopped && !voice->paused; });
}
void Mixer::WaitForClips() {
    const std::lock_guard lock(mutex);
    for (const auto& voice : voices)
        for (const Coming& samples : {voice->piece, voice->next})
            if (samples.valid()) samples.wait();
}

bool Mixer::Lay(Voice& voice, std::vector<float>& sum) {
    const bool stopped = voice.stopped, silent = stopped || voice.paused || asleep || (voice.loops && held > 0);
    const auto frames = float(sum.size() / 2);
    const float share = voice.loops ? 1 : soundVolume.load();
    const float volume = silent ? 0 : voice.volume * share, pan = voice.pan;
    float left = volume * std::min(1.f, 1 - pan), right = volume * std::min(1.f, 1 + pan);
    if (silent && voice.left == 0 && voice.right == 0) return !stopped || voice.IsBeingMade();
    if (!IsThere(voice.piece)) return !stopped || voice.IsBeingMade();
    if (voice.more && !voice.next.valid()) voice.next = Begin(voice.more);
    if (voice.waited < voice.delay) {
        voice.waited += frames / Rate;
        return true;
    }
    // Music that is stopped rings out in half a second.
    if (stopped && voice.loops) {
        const float rest = std::pow(0.001f, frames / Rate * 2);
        left = voice.left * rest;
        right = voice.right * rest;
    }
    // Volumes move over the whole piece. An effect begins with its first knock at full height; a loop is cut anywhere.
    if (voice.at == 0 && !voice.loops) {
        voice.left = left;
        voice.right = right;
    }
    const float stepLeft = (left - voice.left) / frames, stepRight = (right - voice.right) / frames;
    const Clip::Samples* samples = &voice.piece.get();
    float nowLeft = voice.left, nowRight = voice.right;
    std::size_t at = voice.at;
    for (std::size_t i = 0; i < sum.size(); i += 2, at += 2) {
        if (at >= samples->size()) {
            if (!voice.GoOn()) {
                if (!voice.more) return false;
                left = right = 0; // it comes in again softly
                break;
            }
            samples = &voice.piece.get();
            at = 0;
        }
        nowLeft += stepLeft;
        nowRight += stepRight;
        sum[i] += float((*samples)[at]) / 32768 * nowLeft;
        sum[i + 1] += float((*samples)[at + 1]) / 32768 * nowRight;
    }
    voice.at = at;
    voice.left = left;
    voice.right = right;
    return !stopped || left + right > 0.001f;
}

Speaker::Speaker() {
    Arrivals::Instance(); // outlives the clips: one that is being made may still have to say something
    if (!RunSettings::Instance().headless) OpenDevice();
}
void Speaker::AddWhatGoesOn() {
    for (const auto& one : goOn)
        if (const std::shared_ptr<Voice> voice = one.lock()) mixer.Add(voice);
}
void Speaker::Open() {
    Speaker& self = Instance();
    if (!self.open) self.AddWhatGoesOn();
    self.OpenDevice();
}
namespace {
// It takes a while, and is done beside the game. What the old one has got already it plays to its end, which a touch
// doesn't wait for. Some cards can only be opened once.
SDL_AudioDeviceID ExchangeDevice(Mixer& mixer, SDL_AudioDeviceID before, Speaker::Listener who) {
    constexpr std::uint16_t Quick = 1024, Patient = 4096; // of each side in a piece
    SDL_AudioSpec wanted{};
    wanted.freq = Mixer::Rate;
    wanted.format = AUDIO_S16SYS;
    wanted.channels = 2;
    wanted.samples = who == Speaker::Listener::Player ? Quick : Patient;
    wanted.userdata = &mixer;
    wanted.callback = [](void* mixer, std::uint8_t* out, int bytes) {
        static_cast<Mixer*>(mixer)->Fill({reinterpret_cast<std::int16_t*>(out), std::size_t(bytes) / 2});
    };
    const auto open = [&] { return SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0); };
    const std::lock_guard lock(Speaker::cards);
    if (before && who != Speaker::Listener::Player) // all fades first, within the next piece
        for (int tries = 0; tries < 20 && mixer.IsHeard(); ++tries) SDL_Delay(10);
    SDL_PauseAudioDevice(before, 1);
    if (who == Speaker::Listener::None) {
        SDL_CloseAudioDevice(before);
        return 0;
    }
    SDL_AudioDeviceID device = open();
    SDL_PauseAudioDevice(device, 0);
    if (!before) return device;
    SDL_CloseAudioDevice(before);
    if (device) return device;
    device = open();
    SDL_PauseAudioDevice(device, 0);
    return device;
}
} // namespace
void Speaker::OpenDevice() {
    // Asked first: the system's own library complains when it opens what isn't there.
    open = SDL_InitSubSystem(SDL_INIT_AUDIO) == 0 && SDL_GetNumAudioDevices(0) != 0;
    if (!open) return SDL_QuitSubSystem(SDL_INIT_AUDIO); // or it would look for one all the time
    const SDL_AudioDeviceID before = device.valid() ? device.get() : 0;
    if (before) mixer.HoldMusic(0.1f);
    const auto exchange = [this, before, who = listener] {
        const SDL_AudioDeviceID now = ExchangeDevice(mixer, before, who);
        SDL_TLSCleanup(); // what the library keeps for each thread; it knows only when its own ones end
        return now;
    };
    try {
        device = std::async(std::launch::async, exchange).share();
    } catch (const std::system_error&) { // no thread is to be had
        std::promise<std::uint32_t> same;
        same.set_value(before);
        device = same.get_future().share();
    }
}
void Speaker::SetListener(Listener who) {
    using namespace std::chrono_literals;
    Speaker& self = Instance();
    if (!self.device.valid() || self.device.wait_for(0s) != std::future_status::ready) return;
    if (self.listener != Listener::None) self.open = self.device.get() != 0;
    if (std::exchange(self.listener, who) != who) self.OpenDevice();
}
Speaker::~Speaker() {
    if (device.valid()) SDL_CloseAudioDevice(device.get());
}

void Speaker::Listen(std::span<std::int16_t> out) {
    Speaker& self = Instance();
    if (!std::exchange(self.open, true)) self.AddWhatGoesOn();
    self.mixer.WaitForClips();
    self.mixer.Fill(out);
}

std::shared_ptr<Voice> Speaker::Play(std::shared_ptr<Clip> clip, Voice::How how) {
    constexpr double Apart = 0.04; // seconds; closer together, two of a kind are only louder
    Speaker& self = Instance();
    double& last = self.begun.try_emplace(clip->name, -1).first->second;
    const bool isHeard = how.loops || Time::UnscaledNow() - last > Apart;
    if (isHeard) {
        last = Time::UnscaledNow();
        ++self.counts[clip->name];
    }
    auto voice = std::make_shared<Voice>(std::move(clip), how);
    if (how.loops) {
        std::erase_if(self.goOn, [](const auto& one) { return one.expired(); });
        self.goOn.push_back(voice);
    }
    if (self.open && isHeard) self.mixer.Add(voice);
    return voice;
}
int Speaker::Count(const std::string& name) {
    const auto found = Instance().counts.find(name);
    return found == Instance().counts.end() ? 0 : found->second;
}
