#pragma once
#include "engine/Object.h"
#include "foundation/TimeStamp.h"

class Clip;
class Voice;

// On which side something is heard: -1 left, 1 right.
float SideOf(WorldPoint at);

// On a button that has a sound of its own, in place of the one that its look has. Nothing uses it yet.
struct AudioButtonComponent : Component {
    std::string soundName;
    explicit AudioButtonComponent(std::string soundName) : soundName(std::move(soundName)) {}
};

// A sound that goes on until it is stopped, and can be faded meanwhile: the music, or what an object hums. It ends with
// its object. While nothing is played, pausing and fading change nothing.
class Component_PlayingAudio : public Component {
public:
    enum class AudioStateID : std::int32_t { NotStarted, PlayingNormally, Paused, FadingIn, FadingOut, Finished };

    // The volume becomes the baseline, to which fades return. Seconds of silence come first.
    void Init(std::shared_ptr<Clip> clip, float volume, float delay = 0);
    AudioStateID AudioState() const { return state; }
    const std::shared_ptr<Clip>& PlayedClip() const { return clip; }

    float CurrentVolume() const { return volume; }
    float BaselineVolume() const { return baseline; }
    void SetCurrentVolume(float to, bool makeThisNewBaselineVolume = false);
    void SetBaseVolume(float to) { baseline = std::max(0.f, to); }
    // Goes on unheard.
    void SetMuted(bool on);
    // Where it is heard, see SideOf.
    void SetPan(float side);

    void FadeIn(float seconds, bool forceToNoVolumeFirst = false);
    // To a share of the baseline. Asked for while it fades out already, or can't be heard, the last fade is over at
    // once.
    void FadeOut(float seconds, float percentOfBaseline = 0, bool pauseAfterFade = false);
    void FadeToSoft(float seconds) { FadeOut(seconds, 0.25f); }
    void Pause(bool fadeOut = false);
    void UnPause(bool fadeIn = false);
    void KillAudioManually();
    Signal<> OnFadeComplete; // of a fade out

    void Update() override;
    void OnDestroy() override { KillAudioManually(); }

private:
    void StartFade(AudioStateID to, float seconds, float goal);
    void CompleteFade();
    void SetPaused(bool on);
    std::shared_ptr<Clip> clip;
    std::shared_ptr<Voice> voice; // as the speaker plays it
    AudioStateID state = AudioStateID::NotStarted;
    Timer fade;
    float volume = 0, baseline = 0, fadeFrom = 0, fadeTo = 0;
    bool fadeToPause = false, muted = false;
};
