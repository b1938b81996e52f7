#pragma once
#include "ui/PlayingAudio.h"

// The music behind the game: one track at a time, chosen by the area. The player may switch it off; then it goes on
// unheard.
class MusicManager : public Singleton<MusicManager> {
public:
    using AudioStateID = Component_PlayingAudio::AudioStateID;
    MusicManager();

    // What plays it: others pause, resume and fade it while they need silence.
    static Component_PlayingAudio& AudioPlayer() { return *Instance().player; }
    static bool Is(AudioStateID state) { return AudioPlayer().AudioState() == state; }

    // The track of this area, after a pause; once in each visit.
    static void StartTrack();
    // Brings the music back, wherever it has got to.
    static void TryStartOrContinueTrack();
    // Another track than the area's, for as long as something else fills the screen; none: the area's again.
    static void PlayInstead(std::string track);

    struct Track {
        std::shared_ptr<Clip> clip;
        float volume = 0.5f, pauseBefore = 0; // seconds
        float fadeIn = 0;                     // seconds; 0: it begins at its volume
    };
    // Takes the place of what is played: once that has faded out, or at once.
    static void RequestTrack(Track track, float fadeOutSeconds = 0);

    static bool IsMusicOff() { return !Instance().isMusicOn; }
    static void MusicToggled(bool on);

    // The switch that lasts, and music in every area.
    static void Install();

    // ---- Nothing uses these yet
    // It fades out and is over, so that the same track can begin anew.
    static void StopTrack();

private:
    void BeginNextTrack();
    std::string TrackHere() const;
    Ref<Component_PlayingAudio> player;
    Track next;
    std::string instead;
    bool isMusicOn = true, stopping = false;
};
