#include "engine/Speaker.h"
#include "engine/Arrivals.h"
#include "engine/RunSettings.h"
#include "engine/sound/Synth.h"
#include "engine/Time.h"
#include <SDL2/SDL.h>
#include <SDL2/SDL_mixer.h>

static_assert(Mixer::Rate == Synth::Rate);

void Mixer::Add(std::shared_ptr<Voice> voice) {
    constexpr std::size_t Most = 32; // more at once are only noise
    Clip& clip = *voice->clip;
    if (!clip.made.valid()) clip.made = std::async(std::launch::async, clip.make).share();
    const std::lock_guard lock(mutex);
    if (voices.size() < Most || voice->loops) voices.push_back(std::move(voice));
}

void Mixer::Fill(std::span<std::int16_t> out) {
    sum.assign(out.size(), 0);
    {
        const std::lock_guard lock(mutex);
        std::erase_if(voices, [&](auto& voice) { return !Lay(*voice); });
    }
    for (std::size_t i = 0; i < out.size(); ++i) out[i] = std::int16_t(std::lround(Synth::Bent(sum[i]) * 32767));
}

bool Mixer::Lay(Voice& voice) {
    using namespace std::chrono_literals;
    const bool stopped = voice.stopped, silent = stopped || voice.paused || asleep;
    const auto frames = float(sum.size() / 2);
    const float volume = silent ? 0 : voice.volume.load(), pan = voice.pan;
    float left = volume * std::min(1.f, 1 - pan), right = volume * std::min(1.f, 1 + pan);
    if (silent && voice.left == 0 && voice.right == 0) return !stopped;
    if (voice.clip->made.wait_for(0s) != std::future_status::ready) return true;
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
    const Clip::Samples& samples = voice.clip->made.get();
    for (std::size_t i = 0; i < sum.size(); i += 2, voice.at += 2) {
        if (voice.at >= samples.size()) {
            if (!voice.loops || samples.empty()) return false;
            voice.at = 0;
        }
        voice.left += stepLeft;
        voice.right += stepRight;
        sum[i] += float(samples[voice.at]) / 32768 * voice.left;
        sum[i + 1] += float(samples[voice.at + 1]) / 32768 * voice.right;
    }
    voice.left = left;
    voice.right = right;
    return !stopped || left + right > 0.001f;
}

Speaker::Speaker() {
    Arrivals::Instance(); // outlives the clips: one that is being made may still have to say something
    if (RunSettings::Instance().headless) return;
    // Asked first: the system's own library complains when it opens what isn't there.
    const bool any = SDL_InitSubSystem(SDL_INIT_AUDIO) == 0 && SDL_GetNumAudioDevices(0) != 0;
    open = any && Mix_OpenAudioDevice(Mixer::Rate, AUDIO_S16SYS, 2, 512, nullptr, 0) == 0;
    const auto fill = [](void* mixer, std::uint8_t* out, int bytes) {
        static_cast<Mixer*>(mixer)->Fill({reinterpret_cast<std::int16_t*>(out), std::size_t(bytes) / 2});
    };
    if (open) Mix_HookMusic(fill, &mixer);
}
Speaker::~Speaker() {
    if (open) Mix_CloseAudio();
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
    if (self.open && isHeard) self.mixer.Add(voice);
    return voice;
}
int Speaker::Count(const std::string& name) {
    const auto found = Instance().counts.find(name);
    return found == Instance().counts.end() ? 0 : found->second;
}
