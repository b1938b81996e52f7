/*
 * Plays one looping clip through a voice of the speaker and moves its volume over time. Init
 * starts the voice; a fade notes its start, goal and length, and Update then carries the volume
 * there step by step. The wanted volume is kept apart from what the voice gets, so muting doesn't
 * lose it. Until Init has set a clip, fades and pauses return at once.
 */
#include "ui/PlayingAudio.h"
#include "engine/Screen.h"
#include "engine/Speaker.h"
#include "engine/Time.h"

using enum Component_PlayingAudio::AudioStateID;

float SideOf(WorldPoint at) {
    constexpr float Width = 0.5f; // at the edge of the screen the other ear still hears half of it
    // The middle of the screen gives 0, three quarters of the width 0.25; past the edges it stays
    // at -0.5 or 0.5.
    const float side = View::ToPixels(at).x / float(Screen::Instance().width) * 2 - 1;
    return std::clamp(side, -1.f, 1.f) * Width;
}

void Component_PlayingAudio::Init(std::shared_ptr<Clip> played, float to, float delay) {
    KillAudioManually();
    clip = std::move(played);
    // The old voice is gone and the new one not there yet, so this only sets the numbers that Play
    // gets below.
    SetCurrentVolume(to, true);
    voice = Speaker::Play(clip, {.volume = muted ? 0 : volume, .loops = true, .delay = delay});
    state = PlayingNormally;
}

void Component_PlayingAudio::SetCurrentVolume(float to, bool makeThisNewBaselineVolume) {
    volume = to;
    if (makeThisNewBaselineVolume) SetBaseVolume(to);
    if (voice) voice->volume = muted ? 0 : volume;
}
void Component_PlayingAudio::SetMuted(bool on) {
    muted = on;
    SetCurrentVolume(volume);
}
void Component_PlayingAudio::SetPan(float side) {
    if (voice) voice->pan = side;
}
void Component_PlayingAudio::SetPaused(bool on) {
    if (voice) voice->paused = on;
}

void Component_PlayingAudio::StartFade(AudioStateID to, float seconds, float goal) {
    state = to;
    fade.Set(seconds);
    fadeFrom = volume;
    fadeTo = goal;
}
void Component_PlayingAudio::FadeIn(float seconds, bool forceToNoVolumeFirst) {
    if (!clip || state == FadingIn) return;
    if (forceToNoVolumeFirst)
        SetCurrentVolume(0);
    else if (volume == baseline)
        return;
    if (state == Paused) {
        SetCurrentVolume(0);
        SetPaused(false);
    }
    // Sinking to the baseline counts as a fade out, so it raises OnFadeComplete, which a rising
    // fade doesn't.
    if (volume > baseline)
        FadeOut(seconds, 1);
    else
        StartFade(FadingIn, seconds, baseline);
}
void Component_PlayingAudio::FadeOut(float seconds, float percentOfBaseline, bool pauseAfterFade) {
    if (!clip) return;
    if (state == Paused || state == FadingOut || volume <= 0) return CompleteFade();
    fadeToPause = pauseAfterFade;
    StartFade(FadingOut, seconds, baseline * percentOfBaseline);
}
void Component_PlayingAudio::CompleteFade() {
    SetCurrentVolume(fadeTo);
    SetPaused(fadeToPause);
    // Settled before the signal, so that a listener finds the new state and may start another
    // fade.
    state = fadeToPause ? Paused : PlayingNormally;
    OnFadeComplete.Raise();
}

void Component_PlayingAudio::Pause(bool fadeOut) {
    if (!clip) return;
    if (fadeOut) return FadeOut(1, 0, true);
    SetPaused(true);
    state = Paused;
}
void Component_PlayingAudio::UnPause(bool fadeIn) {
    if (!clip) return;
    // A sound paused without a fade still stands at its baseline, where FadeIn would return early;
    // from a pause it is therefore silenced first.
    if (fadeIn)
        FadeIn(1, state == Paused);
    else
        state = PlayingNormally;
    SetPaused(false);
}
void Component_PlayingAudio::KillAudioManually() {
    if (voice) voice->stopped = true;
    voice = nullptr;
    clip = nullptr;
    state = Finished;
}

void Component_PlayingAudio::Update() {
    if (state != FadingOut && state != FadingIn) return;
    fade.Update(Time::UnscaledDelta());
    const float share = fade.Done() ? 1 : fade.PercentElapsed();
    // From 0.8 down to 0.2, half of the time gives 0.5; a share of exactly 1 lands on the goal.
    SetCurrentVolume(fadeFrom + (fadeTo - fadeFrom) * share);
    if (share < 1) return;
    if (state == FadingOut)
        CompleteFade();
    else
        state = PlayingNormally;
}
