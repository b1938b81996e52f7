/*
 * Lets the game run for minutes and hours and checks what drifts through the air or ashore: how
 * often it comes, when it rests, how it flies and what a touch brings. Waves and things are
 * counted through signals connected after Boot, while single things are sent with Set and found
 * again through InTheWind. Settings such as stories and content are made before Boot. Time without
 * touches lets the land come to rest, so the long counts break the quiet or close panels every so
 * often.
 */
#include "board/Board.h"
#include "board/CameraManager.h"
#include "board/DrawnObject.h"
#include "energy_ads/ADBottle.h"
#include "engine/Quiet.h"
#include "engine/RunSettings.h"
#include "engine/Screen.h"
#include "engine/widgets/Widget.h"
#include "levels/WindLoot.h"
#include "objects/WindCarried.h"
#include "OnBoard.h"
#include "play/driver/ChangedContent.h"
#include "play/driver/GamePlay.h"
#include "purchases/InnerMetrics.h"
#include "Purse.h"
#include "ui/UIManager.h"

namespace {
// May be empty. The tests take the last entry for the thing they have just sent, so they call this
// straight after sending it.
std::vector<Ref<DrawnObject>> InTheWind() {
    std::vector<Ref<DrawnObject>> things;
    for (const auto& wind : DrawnObject::GetAllParts<Component_WindCarried>()) things.push_back(wind->Thing());
    return things;
}
void Touch(GamePlay& play, WorldPoint at) {
    CameraManager::SetPosition(at); // no button lies over it there
    // Pixels depend on the camera, so they are worked out only after it has moved. A drag that
    // ends where it begins is a tap.
    const PixelPoint finger = View::ToPixels(at);
    play.Drag({finger, finger});
}

// Nothing blows behind a panel. Who doesn't hear a talk to its end is told again.
void EndTheStory(GamePlay& play, float seconds = 36) {
    // Switched off first, so that no further story begins while this one is tapped away. There are
    // 36 rounds whatever the time: by default one a second, with 4 seconds one every ninth of a
    // second. A tap is made only where the mask of a talk is found.
    RunSettings::Instance().stories = false;
    for (int i = 0; i < 36; ++i, play.Wait(seconds / 36))
        if (WidgetRoot::Find("UIPanel_DialogAbout/BgMask")) play.Tap("UIPanel_DialogAbout/BgMask");
    play.ClosePanels();
}

TEST(WindPlay, BringsSoManyWavesAnHour) {
    GamePlay play;
    play.stories = true;
    play.Boot();
    EndTheStory(play);
    play.Hurry(300);
    EXPECT_TRUE(InTheWind().empty()) << "a new player has enough to look at";
    play.Set("level", "7");
    play.Wait(2);
    play.ClosePanels();
    int waves = 0;
    WindLoot::OnWaveEnds->Connect([&] { ++waves; });
    // Gives the sum since the signal was connected and not the waves of this call alone. Each
    // minute starts with a touch, without which the land would come to rest.
    const auto watch = [&](int minutes) { // he touches something now and then
        for (; minutes > 0; --minutes, play.Hurry(60)) Quiet::Break();
        return waves;
    };
    EXPECT_GE(watch(5), 2);
    // Ten in all after 5 + 45 minutes: the hour has its fill. The 20 minutes that follow reach
    // into the next hour, so the count must rise again.
    EXPECT_EQ(watch(45), 10);
    const int more = watch(20);
    EXPECT_GT(more, 10) << "the next hour has begun";
    UIManager::OpenUIPanel("UIPanel_Settings");
    // The quiet is still broken each minute, so it is the open panel alone that holds the waves
    // back.
    EXPECT_EQ(watch(10), more) << "nobody would see it";
}

// Where nothing else flies each balloon with films is a wave of its own.
TEST(WindPlay, MayBringFilmsAlone) {
    // Puts the balloon in place of the first Wind_Home, whose name has 9 letters. If the file no
    // longer held that name, replace would throw and the test would fail here. Declared before the
    // game, so that the folder outlives it.
    const ChangedContent films("home/Levels.json",
                               [](std::string text) { return text.replace(text.find("Wind_Home"), 9, "FlyAD_Root"); });
    GamePlay play;
    play.content = films.folder.path;
    play.stories = true;
    play.Boot();
    EndTheStory(play);
    play.Set("level", "9");
    int waves = 0, others = 0;
    bool came = false;
    WindLoot::OnWaveEnds->Connect([&] { ++waves; });
    WindLoot::OnThing->Connect([&] { ++others; });
    // Ten minutes in steps of ten seconds. A balloon may be gone again by the end, so each step
    // looks for one and came keeps what was seen.
    for (int i = 0; i < 60; ++i, play.Hurry(10)) {
        Quiet::Break();
        came |= !DrawnObject::GetDefObject("FlyAD_Root").empty();
    }
    EXPECT_GE(waves, 4);
    EXPECT_TRUE(came);
    EXPECT_EQ(others, 0);
}

// To and fro, or always anew: it brings no more to him than to who stays.
TEST(WindPlay, WaitsForNobodyWhoComesBack) {
    GamePlay play;
    play.stories = true;
    play.Boot();
    play.Set("level", "12");
    play.Wait(2);
    EndTheStory(play);
    int things = 0;
    // Called again after each Restart below, so that the newly started game is counted too.
    const auto count = [&] { WindLoot::OnThing->Connect([&] { ++things; }); };
    count();
    for (int i = 0; i < 12; ++i)
        for (const char* area : {"Level_Zoo", "Level_Home"}) {
            // EndTheStory has switched stories off, so they are switched on again before he enters
            // the next area. One visit takes 1 + 4 + 7 = 12 seconds, and 24 visits take 288, just
            // under five minutes.
            RunSettings::Instance().stories = true;
            play.Set("area", area);
            play.Wait(1);
            EndTheStory(play, 4);
            play.Wait(7);
        }
    EXPECT_GT(things, 3);
    EXPECT_LE(things, 16) << "in less than five minutes: three waves at home, two in the zoo";
    things = 0;
    // Twelve starts of 11 seconds each make little more than two minutes, hence the lower limit.
    for (int i = 0; i < 12; ++i) {
        play.Restart();
        count();
        play.Wait(11);
    }
    EXPECT_LE(things, 9);
}

TEST(WindPlay, BringsSacksOfSeedsWhileTheirBuffLasts) {
    GamePlay play;
    play.stories = true;
    play.Boot();
    play.Set("level", "12");
    play.Set("NPC_A", "26,5");
    play.Set("NPC_B", "28,5"); // no buff comes before the second neighbour
    play.Wait(2);
    play.StayAway(24 * 5); // until his first event is over
    // Set only after the five days away, so that the minutes watched below fall within the buff.
    play.Set("buff", "product");
    EndTheStory(play);
    int sacks = 0;
    DrawnObject::OnObjectSpawn->Connect(
        [&](DrawnObject& thing) { sacks += thing.GetPrefabName() == "Fly_Product_Root"; });
    const auto watch = [&](int minutes) { // nothing blows behind a panel
        for (; minutes > 0; --minutes, play.Hurry(60)) play.ClosePanels();
        // Hands over the count and sets it back to 0, so each call tells only of its own minutes.
        return std::exchange(sacks, 0);
    };
    const int came = watch(50);
    EXPECT_GE(came, 3);
    EXPECT_LE(came, 12) << "a day";
    // The buff runs out somewhere in this quarter of an hour, so its sacks are counted by neither
    // check. After it there must be none at all.
    watch(15);
    EXPECT_EQ(watch(30), 0);
}

// Who looks away finds it where he saw it last, and in the air no more than was there.
TEST(WindPlay, HoldsItsBreathWhileTheLandRests) {
    GamePlay play;
    play.Boot();
    play.ClosePanels();
    // Stops ten seconds before the land comes to rest. The butterfly then flies for a while, and
    // the 11 seconds after it is sent lead just past that moment.
    play.Wait(float(Quiet::Resting - Quiet::Seconds()) - 10);
    play.Set("wind", "Fly_Butterfly");
    const Ref<DrawnObject> butterfly = InTheWind().back();
    play.Wait(11);
    const WorldPoint at = butterfly->Position2D();
    play.Wait(300);
    // Resting must not remove it either, and its position can be read only while it exists.
    ASSERT_TRUE(butterfly);
    EXPECT_EQ(butterfly->Position2D(), at);
    Quiet::Break();
    play.Wait(1);
    EXPECT_NE(butterfly->Position2D(), at);
}

// Wherever he looks, and however large the land is.
TEST(WindPlay, BlowsPastThePlayerAtOnce) {
    GamePlay play;
    play.Boot();
    for (const char* cell : {"26,5", "20,20"}) {
        play.Set("look", cell);
        play.Wait(2);
        // What the screen shows, from corner to corner: upwards the points run from -1 to 1,
        // sideways by the ratio of width to height. Worked out after the camera has had time to
        // arrive, as it holds for that view only.
        const Bounds seen = Bounds::Between(View::ToWorld(UIPoint(-Screen::UIWidth() / Screen::UIHeight, -1)),
                                            View::ToWorld(UIPoint(Screen::UIWidth() / Screen::UIHeight, 1)));
        play.Set("wind", "Fly_Butterfly");
        const DrawnObject& butterfly = *InTheWind().back();
        EXPECT_FALSE(seen.Contains(butterfly.Position2D())) << "nobody sees where it comes from";
        play.Wait(5);
        EXPECT_TRUE(seen.Contains(butterfly.Position2D())) << cell;
    }
}

// It is small, it moves, and a finger is wide.
TEST(WindPlay, AFingerBesideItCatchesItOnce) {
    GamePlay play;
    play.Boot();
    play.Set("level", "7");
    play.Set("wind", "FlyEnergy_Root");
    const Ref<DrawnObject> flying = InTheWind().back();
    const Ref<Cell> free = Board::Current()->GetCell(30, 5);
    // Something standing here could take the touches meant for what flies above.
    ASSERT_FALSE(free->Occupied());
    flying->SetRootPosition(free->Center());
    play.Frames(2);
    const int before = Energy();
    // The first touch misses the middle by 0.4 and must still catch it. The second goes to where
    // it hung and must bring nothing more.
    Touch(play, flying->Position2D() + Vec2{-0.4f, 0});
    Touch(play, free->Center());
    play.Wait(3);
    const int gained = Energy() - before;
    // One catch brings 2 or 3, so two catches would bring at least 4.
    EXPECT_TRUE(gained == 2 || gained == 3) << gained;
    EXPECT_FALSE(flying);
}

// On islands it carries the beginnings of what grows there.
TEST(WindPlay, WhatBelongsOnTheLandComesDownWhenItIsCaught) {
    GamePlay play;
    play.Boot();
    const Ref<Cell> free = Board::Current()->GetCell(30, 5);
    for (const bool isDragged : {false, true}) {
        play.Set("wind", "A1");
        const Ref<DrawnObject> flying = InTheWind().back();
        flying->SetRootPosition(free->Center());
        play.Frames(2);
        // Aims at the middle of the picture, where there is something to grip, and not at the
        // position of the thing. With from given twice the drag is a mere tap, and both ways must
        // bring it down.
        const PixelPoint from = View::ToPixels(WorldPoint(flying->GetPicture()->WorldBounds().centre)),
                         to = View::ToPixels(Board::Current()->GetCell(29, 5)->Center());
        play.Drag({from, isDragged ? to : from});
        play.Wait(3);
        ASSERT_TRUE(flying);
        EXPECT_TRUE(flying->GetMetaCell()) << isDragged;
        EXPECT_TRUE(flying->OnLivingLand());
        EXPECT_EQ(flying->GetPicture()->layer, SortingLayer::Default);
        // Once it has landed the wind may not carry it on, so it has to lie still for three
        // seconds.
        const WorldPoint at = flying->Position2D();
        play.Wait(3);
        EXPECT_EQ(flying->Position2D(), at);
    }
    // The two caught above lie on the land and are kept. This third one is still in the air at the
    // restart and must be missing afterwards.
    play.Set("wind", "A1");
    play.Restart();
    EXPECT_EQ(DrawnObject::GetDefObject("A1").size(), 2u) << "whoever leaves lets it go";
}

TEST(WindPlay, FliesBehindWhatThePlayerHolds) {
    GamePlay play;
    play.Boot();
    play.Set("wind", "Fly_Butterfly");
    const Picture& butterfly = *InTheWind().back()->GetPicture();
    EXPECT_GT(butterfly.layer, SortingLayer::Default);
    play.Set("PR_A1", "26,5");
    play.HoldCell(26, 5);
    const DrawnObject& held = ThingOn(26, 5);
    // HoldCell has put this finger down. Its number is needed to move the same touch on, so that
    // the thing stays held.
    const int finger = Input::Instance().touches.front().finger;
    play.MoveFinger(finger, View::ToPixels(held.Position2D() + Vec2{1.5f, 0}), 0.5f);
    play.Frames(3);
    // Both share a layer while he holds something, so depth decides: the greater z lies farther
    // back. When he lifts the finger, the butterfly returns to its higher layer.
    EXPECT_EQ(butterfly.layer, held.GetPicture()->layer);
    EXPECT_GT(butterfly.GetObject().World().position.z, held.GetPicture()->GetObject().World().position.z);
    play.Lift();
    play.Frames(3);
    EXPECT_GT(butterfly.layer, SortingLayer::Default);
}

// Null if none is there, so the tests can ask for it as a yes or no.
Ref<DrawnObject> Bottle() {
    const auto& all = DrawnObject::GetDefObject("SceneWorld_Driftingbottle");
    return all.empty() ? nullptr : all.front();
}
TEST(WindPlay, ABottleDriftsAshoreAndPaysOnce) {
    GamePlay play;
    play.stories = true;
    play.Boot();
    play.Set("level", "5");
    play.Wait(70);
    EXPECT_FALSE(Bottle());
    play.Set("level", "6");
    play.Wait(70);
    ASSERT_TRUE(Bottle());
    // The bottle that already lies there must go too, not only the next one stay away.
    play.Service("ads", "none");
    play.Wait(70);
    EXPECT_FALSE(Bottle()) << "there is no film for it";
    play.Service("ads", "succeed");
    play.Wait(70);
    ASSERT_TRUE(Bottle());

    // Counts what is still on its way as well, so the result doesn't hang on whether the reward
    // has landed yet.
    const int lights = OnBoardOrComing("Mana2");
    play.ClosePanels();
    Touch(play, WorldPoint(Bottle()->GetPicture()->WorldBounds().centre));
    play.Tap("UIPanel_ADBottle/btn_WatchAD");
    play.Wait(5);
    EXPECT_FALSE(Bottle());
    EXPECT_FALSE(UIManager::TryGetUI<UIPanel_ADBottle>());
    EXPECT_EQ(OnBoardOrComing("Mana2"), lights + 1);
    // The bottle is gone by now, so taking it again must add nothing to the one already paid.
    ADBottle::Take(); // a film that was asked for twice
    EXPECT_EQ(OnBoardOrComing("Mana2"), lights + 1);
    play.Restart();
    play.Wait(70);
    EXPECT_FALSE(Bottle());
    // A restart alone didn't bring the next bottle, but four hours away must.
    play.StayAway(4);
    play.Wait(70);
    EXPECT_TRUE(Bottle());
    // One that was taken while the clock was far ahead keeps no other away.
    InnerMetrics::Instance().TimeStamp_BottleExpireEnd = TimeStamp(300 * 86400);
    // With that stamp the bottle goes at first, but the same four hours must bring another,
    // however far ahead the stamp lies.
    play.Wait(70);
    EXPECT_FALSE(Bottle());
    play.StayAway(4);
    play.Wait(70);
    EXPECT_TRUE(Bottle());
}
} // namespace
