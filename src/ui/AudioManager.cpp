/*
 * Plays short sounds by name, softer and higher the more often one repeats in quick succession.
 * The Play overloads turn an id into its name and a place into a pan, and end in PlaySound, where
 * Repeats counts the run of that name. Install ties this to the rest: the switch to the save, the
 * speaker to pause and resume, and clicks on touch areas to sounds.
 */
#include "ui/AudioManager.h"
#include "engine/Moments.h"
#include "engine/Screen.h"
#include "engine/Sounds.h"
#include "engine/Time.h"
#include "engine/widgets/Controls.h"
#include "foundation/EnumNames.h"
#include "persistence/SavedModules.h"
#include "ui/Parts.h"
#include "ui/PlayingAudio.h"

int AudioManager::Repeats(const std::string& name) {
    constexpr double Together = 0.5; // seconds
    Run& run = runs[name];
    // last starts at -1, so even at time 0 a first call is 1 s away and counts 0. Each call moves
    // last, so a run goes on while its gaps stay under 0.5 s.
    run.count = Time::UnscaledNow() - std::exchange(run.last, Time::UnscaledNow()) < Together ? run.count + 1 : 0;
    return run.count;
}
bool AudioManager::PlaySound(const std::string& name, float percent, int level, float pan) {
    // Two octaves up, then the upper one again: a long run never gets shrill.
    constexpr int Octave = 5, Top = 2 * Octave;
    constexpr float Softer = 0.88f, Least = 0.45f;
    const int repeats = Instance().Repeats(name);
    // Repeats 0 to 9 climb as they are; 10 gives 5, 14 gives 9, and 15 gives 5 again.
    const int climb = repeats < Top ? repeats : Octave + repeats % Octave;
    auto clip = Sounds::Effect(name, level, climb);
    if (!clip) return false;
    const float volume = k_MASTER_BASELINE_VOLUME * percent * std::max(Least, std::pow(Softer, float(repeats)));
    // Checked this late so that the result still tells whether the sound exists while sounds are
    // switched off.
    if (!IsSoundOff()) Speaker::Play(std::move(clip), {.volume = volume, .pan = pan});
    return true;
}
void AudioManager::Play(AudioPlayID id, float percent, int level) {
    PlaySound(std::string(EnumNames<AudioPlayID>::Of(id)), percent, level);
}
void AudioManager::Play(AudioPlayID id, WorldPoint at, float percent, int level) {
    Play(std::string(EnumNames<AudioPlayID>::Of(id)), at, percent, level);
}
void AudioManager::Play(const std::string& name, WorldPoint at, float percent, int level) {
    PlaySound(name, percent, level, SideOf(at));
}

void AudioManager::Install() {
    SavedModules::Add({.key = "f_audio",
                       .saveValues = [] { PlayerDataPrefs::Instance().SetBool("f_audio", !IsSoundOff()); },
                       .loadValues =
                           [] {
                               PlayerDataPrefs& prefs = PlayerDataPrefs::Instance();
                               if (prefs.IsExistKey("f_audio")) SoundToggled(prefs.GetBool("f_audio"));
                           }});
    Moments::Enter("pause", "sound", [] { Speaker::SetAsleep(true); });
    Moments::Enter("resume", "sound", [] { Speaker::SetAsleep(false); });
    TouchArea::OnClicked->Connect([](TouchArea& area) {
        const auto* button = dynamic_cast<PushButton*>(&area);
        // The first that fits wins, so a button's own sound is played even when it looks Off. What
        // fits nothing stays silent.
        if (const Ref<AudioButtonComponent> own = area.GetObject().Get<AudioButtonComponent>())
            PlaySound(own->soundName);
        else if (dynamic_cast<Tab*>(&area))
            PlaySound("UI_Tab");
        else if (button && button->ItsLook() == Look::Off)
            PlaySound("UI_Refuse");
        else if (dynamic_cast<Button*>(&area) || dynamic_cast<Toggle*>(&area))
            Play(AudioPlayID::CommonTap);
    });
}
