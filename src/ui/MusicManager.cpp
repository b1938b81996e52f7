/*
 * Plays one track at a time on an object of its own. A request waits in next while the current
 * track fades out, and the handler of the fade's end then starts it or, after StopTrack, ends
 * playback. The name of a track comes from instead if that is set, else from the area. The switch
 * only mutes, so states and fades go on while it is off.
 */
#include "ui/MusicManager.h"
#include "definitions/Remote.h"
#include "definitions/Season.h"
#include "engine/Moments.h"
#include "engine/Sounds.h"
#include "foundation/Game.h"
#include "persistence/SavedModules.h"

namespace {
float Volume() {
    // A setting below 0.2 counts as 0.2: silence comes from SetMuted, not from here.
    return std::max(0.2f, GameNetConfig::ConfigSetting().GetFloat("music_volume"));
}
} // namespace

MusicManager::MusicManager() {
    Object& object = Scene::Instance().Create("MusicManager");
    object.Keep();
    player = object.Add<Component_PlayingAudio>();
    player->OnFadeComplete.Connect([this] {
        // A waiting track wins over a stop. The stop mark is taken back as it is read, so one stop
        // ends playback once.
        if (next.clip)
            BeginNextTrack();
        else if (std::exchange(stopping, false))
            player->KillAudioManually();
    });
}

std::string MusicManager::TrackHere() const {
    if (!instead.empty()) return instead;
    if (Game::InAHomeArea()) return GetSeason() == Season::WINTER ? "Background_Winter" : "Background_Garden";
    if (Game::InAnZooArea()) return "AnimalZoo";
    if (Game::InAnNpcEventArea()) return "Background_Camp";
    return Game::InAwayLevel() ? "Background_Level" : "";
}
void MusicManager::StartTrack() {
    AudioPlayer().KillAudioManually();
    // Emptied before the name is looked up, so an area without music leaves no older request
    // waiting for a fade.
    Instance().next = {};
    const std::string name = Instance().TrackHere();
    if (name.empty()) return Log::Error("Trying to start a music track from an unhandled scene in MusicManager.");
    RequestTrack({.clip = Sounds::Track(name), .volume = Volume(), .pauseBefore = 3}, 1);
}
void MusicManager::PlayInstead(std::string track) {
    MusicManager& self = Instance();
    // exchange hands back the old name, so this compares old with new. The new name is kept even
    // while nothing is played, and the next StartTrack takes it up.
    if (std::exchange(self.instead, std::move(track)) == self.instead || !AudioPlayer().PlayedClip()) return;
    RequestTrack({.clip = Sounds::Track(self.TrackHere()), .volume = Volume(), .pauseBefore = 1}, 1);
}
void MusicManager::TryStartOrContinueTrack() {
    Component_PlayingAudio& player = AudioPlayer();
    // Without this, a stop that FadeIn has turned round could still end the music when a fade is
    // complete.
    Instance().stopping = false;
    switch (player.AudioState()) {
    case AudioStateID::Paused:
        return player.UnPause(true);
    case AudioStateID::NotStarted:
    case AudioStateID::Finished:
        return StartTrack();
    case AudioStateID::FadingOut:
        return player.FadeIn(1);
    case AudioStateID::PlayingNormally:
        return player.BaselineVolume() == 0 ? StartTrack() : player.FadeIn(1);
    default:
        return;
    }
}
void MusicManager::StopTrack() {
    MusicManager& self = Instance();
    self.next = {};
    // Marked before the fade begins, since the handler of its end reads the mark.
    self.stopping = bool(self.player->PlayedClip());
    self.player->FadeOut(1);
}

void MusicManager::RequestTrack(Track track, float fadeOutSeconds) {
    MusicManager& self = Instance();
    const std::shared_ptr<Clip>& now = self.player->PlayedClip();
    // The clip already played is left alone at the same volume, but begun anew at another one.
    if (!track.clip || (track.clip == now && track.volume == self.player->BaselineVolume())) return;
    self.next = std::move(track);
    if (now && fadeOutSeconds > 0)
        self.player->FadeOut(fadeOutSeconds);
    else
        self.BeginNextTrack();
}
void MusicManager::BeginNextTrack() {
    // Emptied before Init and FadeIn, so that the end of a later fade doesn't find this track
    // still waiting and begin it again.
    const Track track = std::exchange(next, {});
    stopping = false;
    player->Init(track.clip, track.volume, track.pauseBefore);
    if (track.fadeIn > 0) player->FadeIn(track.fadeIn, true);
}

void MusicManager::MusicToggled(bool on) {
    Instance().isMusicOn = on;
    AudioPlayer().SetMuted(!on);
}
void MusicManager::Install() {
    SavedModules::Add({.key = "f_music",
                       .saveValues = [] { PlayerDataPrefs::Instance().SetBool("f_music", !IsMusicOff()); },
                       .loadValues =
                           [] {
                               PlayerDataPrefs& prefs = PlayerDataPrefs::Instance();
                               // A save without the key leaves the switch as it is, which is on at
                               // the start.
                               if (prefs.IsExistKey("f_music")) MusicToggled(prefs.GetBool("f_music"));
                           }});
    Moments::Enter("level ready", "music", StartTrack);
}
