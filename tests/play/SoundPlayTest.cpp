/*
 * Checks what a player would hear, without anybody listening. The music tests read the clip,
 * volume and state of the music player after waits that are a little longer than a fade. The other
 * tests count how often a sound was started, or take the mixed samples themselves and compare how
 * loud both sides are.
 */
#include "engine/Screen.h"
#include "engine/Speaker.h"
#include "foundation/Game.h"
#include "play/driver/GamePlay.h"
#include "ui/AudioManager.h"
#include "ui/MusicManager.h"
#include "ui/Parts.h"
#include "ui/UIManager.h"
#include "waiting/ui/WorldSounds.h"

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

    // Fades from 0.2 to nothing within a second, so half a second later it is near 0.1 and after
    // 1.1 seconds exactly 0. The clip stays loaded meanwhile.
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

    // Other than a fade, this lets go of the clip, but only after its second has passed. Starting
    // again loads it at once, so no wait follows.
    MusicManager::StopTrack();
    play.Wait(1.1f);
    EXPECT_EQ(Track(), "");
    MusicManager::TryStartOrContinueTrack();
    EXPECT_EQ(Track(), "AnimalZoo") << "from its beginning";

    MusicManager::MusicToggled(false);
    play.Restart();
    EXPECT_TRUE(MusicManager::IsMusicOff());
    EXPECT_EQ(Track(), "AnimalZoo") << "it goes on unheard";
}

TEST(SoundPlay, WhatTheHandDoesIsHeard) {
    GamePlay play;
    play.Boot();
    // Two alike lie side by side, and the third is dropped on the first, which merges them. The
    // second drag just moves what lies there. That makes two grips, two releases and one merge.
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
    // Counts start from nothing with the new run, and the switch is remembered, so the same merge
    // now leaves the count at 0.
    play.Restart();
    merge();
    EXPECT_EQ(Speaker::Count("GetAdvance"), 0);
}

TEST(SoundPlay, AButtonMayHaveASoundOfItsOwn) {
    GamePlay play;
    play.Boot();
    auto& button =
        Widget::Make<PushButton>(UIManager::GetUIParent(UILayer::Popup), "btn_Own", {200, 80}, Look::Leaf, "OK");
    // Booting may have played some already, so the differences are compared.
    const int taps = Speaker::Count("CommonTap"), chests = Speaker::Count("ChestOpen");
    button.GetObject().Add<AudioButtonComponent>("ChestOpen");
    play.Tap("btn_Own");
    EXPECT_EQ(Speaker::Count("ChestOpen"), chests + 1);
    EXPECT_EQ(Speaker::Count("CommonTap"), taps);
}

// How loud it is on the left, and on the right.
TEST(SoundPlay, SoundsOfTheWorldHaveTheirPlace) {
    GamePlay play;
    play.Boot();
    const auto hear = [&] {
        std::array<double, 2> loud{};
        // Left and right take turns in it, so the 8820 values are 4410 for each side, or 735 a
        // frame.
        std::vector<std::int16_t> piece(8820); // as long as the six frames
        for (int i = 0; i < 4; ++i) {
            play.Frames(6);
            Speaker::Listen(piece);
            for (std::size_t k = 0; k < piece.size(); ++k) loud[k % 2] += std::abs(double(piece[k]));
        }
        return loud;
    };
    MusicManager::AudioPlayer().KillAudioManually();
    play.Wait(1);
    for (int i = 0; i < 10; ++i) hear();
    Object& gull = Scene::Instance().Create("gull");
    const auto fly = [&](float to) {
        gull.SetPosition(Vec3(View::Instance().centre + Vec2{to * View::Instance().size, 0}));
    };
    fly(-1);
    const int song = WorldSounds::InitLoop("ChestOpen", gull);
    ASSERT_GT(song, 0);
    const auto [left, right] = hear();
    EXPECT_GT(left, right * 1.2);
    fly(1);
    // Thrown away, as this piece may still hold sound from before the gull moved.
    hear();
    const auto [after, now] = hear();
    EXPECT_GT(now, after * 1.2);
    WorldSounds::StopLoop(song);
    for (int i = 0; i < 10; ++i) hear();
    EXPECT_EQ(hear()[0], 0);

    WorldSounds::InitLoop("ChestOpen", gull);
    WorldSounds::PlayAt("ChestOpen", gull);
    EXPECT_GT(hear()[0], 0);
    Scene::Instance().Destroy(gull);
    for (int i = 0; i < 30; ++i) hear();
    EXPECT_EQ(hear()[0], 0) << "it ends with the gull";
    EXPECT_EQ(WorldSounds::InitLoop("Nobody made it", WorldPoint()), 0);
}
} // namespace
