#include "engine/Speaker.h"
#include "foundation/Game.h"
#include "play/driver/GamePlay.h"
#include "ui/AudioManager.h"
#include "ui/MusicManager.h"

namespace {
std::string Track() {
    const auto& clip = MusicManager::AudioPlayer().PlayedClip();
    return clip ? clip->name : "";
}

TEST(MusicPlay, FollowsTheAreaAndStaysSwitchedOff) {
    GamePlay play;
    play.Boot();
    using enum MusicManager::AudioStateID;
    Component_PlayingAudio& player = MusicManager::AudioPlayer();
    EXPECT_EQ(Track(), "Background_Garden");
    EXPECT_EQ(player.CurrentVolume(), 0.2f);

    player.FadeOut(1);
    play.Wait(0.5f);
    EXPECT_NEAR(player.CurrentVolume(), 0.1f, 0.01f);
    play.Wait(0.6f);
    EXPECT_EQ(player.CurrentVolume(), 0);
    MusicManager::TryStartOrContinueTrack();
    play.Wait(1.1f);
    EXPECT_EQ(player.CurrentVolume(), 0.2f);
    player.Pause(true);
    play.Wait(1.1f);
    EXPECT_TRUE(MusicManager::Is(Paused));
    MusicManager::TryStartOrContinueTrack();
    play.Wait(1.1f);
    EXPECT_TRUE(MusicManager::Is(PlayingNormally));

    Game::LoadLevel("Level_Zoo");
    play.Wait(1);
    EXPECT_EQ(Track(), "AnimalZoo");
    player.Pause(); // as for a film
    player.UnPause();
    player.FadeOut(1);
    play.Wait(1.1f);
    MusicManager::TryStartOrContinueTrack();
    EXPECT_EQ(Track(), "AnimalZoo");

    MusicManager::MusicToggled(false);
    play.Restart();
    EXPECT_TRUE(MusicManager::IsMusicOff());
    EXPECT_EQ(Track(), "AnimalZoo") << "it goes on unheard";
}

TEST(SoundPlay, WhatTheHandDoesIsHeard) {
    GamePlay play;
    play.Boot();
    const auto merge = [&] {
        for (const char* cell : {"26,5", "27,5", "31,5"}) play.Set("PR_A1", cell);
        play.DragCell(31, 5, 26, 5);
        play.Wait(3);
        play.DragCell(26, 5, 30, 3);
        play.Wait(1);
    };
    merge();
    EXPECT_EQ(Speaker::Count("SelectObject1"), 2);
    EXPECT_EQ(Speaker::Count("ObjectRelease"), 2);
    EXPECT_EQ(Speaker::Count("GetAdvance"), 1);
    AudioManager::SoundToggled(false);
    play.Restart();
    merge();
    EXPECT_EQ(Speaker::Count("GetAdvance"), 0);
}
} // namespace
