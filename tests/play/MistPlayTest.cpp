/*
 * Plays the way from a sold building to opened land: Sell puts up a balloon, a tap turns it into
 * dew, and dew pays for the next land, by UnlockOne or by the button over the mist. Kill and
 * Restart stand between these steps, so that what was saved is checked as well as what is running.
 * The second test is about the moment at which a land is offered.
 */
#include "board/Board.h"
#include "board/DrawnObject.h"
#include "fog/MistLandManager.h"
#include "objects/MistBalloon.h"
#include "play/driver/GamePlay.h"
#include "Purse.h"

namespace {
// The wait comes before the tap because callers sell a building right before this. With no balloon
// on the board it does nothing, so it may also be called when an earlier tap has already counted.
void TapBalloon(GamePlay& play) {
    play.Wait(4);
    for (const Ref<DrawnObject>& balloon : DrawnObject::GetDefObject("Mist_Balloon"))
        if (balloon) balloon->Tapped();
    play.Wait(0.1f);
}

// A building of the season is sold for dew, and dew lifts the mist: one land after the other, each paid for once.
TEST(MistPlay, DewOpensOneLandAfterTheOther) {
    GamePlay play;
    play.Boot();
    EXPECT_EQ(play.Value("mist.next"), "1");
    EXPECT_TRUE(Board::IsMistLand(20, 28));
    MistBalloon::Sell(*DrawnObject::CreateInFreeCell("SN_A8", {}));
    TapBalloon(play);
    const int dew = MistLandManager::GetMistManaCount();
    EXPECT_GT(dew, 0);
    play.Kill(); // while it flies: the balloon and the dew are never there at the same time
    EXPECT_EQ(DrawnObject::GetDefObject("Mist_Balloon").size(), MistLandManager::GetMistManaCount() == 0 ? 1u : 0u);
    TapBalloon(play);
    play.Restart();
    EXPECT_EQ(MistLandManager::GetMistManaCount(), dew);

    // Setting dew adds to what is there. If the sale brought 4, this adds 5 and makes 9, and the
    // single drop added later makes the 10 that the land costs. It holds while a sale brings less
    // than ten.
    play.Set("dew", std::to_string(9 - dew % 10));
    EXPECT_FALSE(MistLandManager::UnlockOne()) << "one drop is missing";
    play.TapCell(20, 28);
    play.Wait(1);
    EXPECT_EQ(play.Value("panels[0]"), "UIPanel_Tip_Mist");
    play.Press(Input::Key::Back);
    play.Wait(1);
    play.Set("dew", "1");
    play.TapCell(20, 28);
    play.Wait(1);
    play.Tap("WorldUI_ClearMistFog/clearButton");
    play.Kill();
    EXPECT_EQ(play.Value("mist.next"), "2");
    EXPECT_EQ(MistLandManager::GetMistManaCount(), 0);
    EXPECT_FALSE(Board::IsMistLand(20, 28));
    EXPECT_TRUE(Board::IsMistLand(18, 27));
    EXPECT_EQ(play.At(20, 28), "Hard2");
    EXPECT_TRUE(Board::Current()->GetCell(20, 28)->Alive());

    play.Set("dew", "10000");
    // This balloon goes up while there is still mist, and the loop then opens all that is left
    // before it is tapped. Its dew has no use by then, so coins must come instead.
    MistBalloon::Sell(*DrawnObject::CreateInFreeCell("SN_A8", {}));
    while (MistLandManager::UnlockOne()) play.Wait(0.5f);
    const int coins = Coins();
    TapBalloon(play);
    EXPECT_GT(Coins(), coins) << "a balloon that comes too late brings something, too";
    play.Restart();
    EXPECT_EQ(play.Value("mist.next"), "0");
    EXPECT_EQ(Board::Current()->GetCell(18, 33)->Alive(), true);
    const int left = MistLandManager::GetMistManaCount();
    MistLandManager::Income(5);
    EXPECT_EQ(MistLandManager::GetMistManaCount(), left) << "there is nothing left to lift";

    // So it buys nothing, and is paid for nothing.
    play.ClosePanels();
    play.Set("SN_A12", "28,5");
    play.Wait(1);
    play.TapCell(28, 5);
    play.Wait(0.5f);
    play.Tap("WorldUI_SpawnResource/button");
    play.Wait(1);
    EXPECT_EQ(play.At(28, 5), "Soft5");
    EXPECT_TRUE(DrawnObject::GetDefObject("Mist_Balloon").empty());
    EXPECT_EQ(GameRun::Current().errors.Count(), 0);
}

// Not under his finger, nor lost because he travels before it comes.
TEST(MistPlay, AnIsletIsOfferedWhenThePlayerRestsAtHome) {
    GamePlay play;
    play.Boot();
    play.Set("dew", "10");
    ASSERT_TRUE(MistLandManager::UnlockOne());
    // The touch comes just before there is dew enough, so a second later nothing may be offered
    // yet. The offer must then outlast the trip to the other area.
    play.Drag({{640, 300}});
    play.Set("dew", "20");
    play.Wait(1);
    EXPECT_FALSE(WidgetRoot::Find("WorldUI_ClearMistFog"));
    play.Set("area", "Level_Zoo");
    play.Wait(10);
    play.Set("area", "Level_Home");
    play.Wait(10);
    EXPECT_TRUE(WidgetRoot::Find("WorldUI_ClearMistFog"));
}
} // namespace
