/*
 * Buys the chests that stand on the board through their panels, as a player does, and compares
 * what arrives with what was shown. A chest is set on a cell and tapped; one kind opens a panel
 * that can pay at once, the other wants gifts chosen first. The tests then disturb that path:
 * contents from the server, a kill or a trip between price and goods, goods for another area, and
 * a chest whose hour runs out.
 */
#include "definitions/BringSceneRewards.h"
#include "definitions/Season.h"
#include "engine/widgets/Widget.h"
#include "OnBoard.h"
#include "play/driver/GamePlay.h"
#include "purchases/MapChestManager.h"
#include "purchases/UserDayAction.h"
#include "Purse.h"

namespace {
// The buyer gets what he has seen, with the gifts that he chose, and once.
TEST(MapChests, HoldWhatTheyShow) {
    GamePlay play;
    play.Boot();
    play.Set("CH_EnergyPlot_1", "26,5");
    play.Set("CH_EnergyPlot_2", "28,5");
    play.Wait(1);
    play.TapCell(28, 5);
    play.Wait(1);
    EXPECT_EQ(play.Says("UIPanel_CountDownChest/label_DescUp"), "With 300 energy inside");
    int before = Energy();
    play.Tap("UIPanel_CountDownChest/btn_Pay");
    play.Wait(2);
    EXPECT_EQ(Energy(), before + 300);
    EXPECT_EQ(play.At(28, 5), "");
    play.ClosePanels();
    play.Wait(1);

    const auto canPay = [] { return bool(WidgetRoot::Find("UIPanel_ChooseChest/btn_Pay")); };
    play.TapCell(26, 5);
    play.Wait(1);
    EXPECT_FALSE(canPay());
    play.Tap("UIPanel_ChooseChest/btn_Choose");
    play.Wait(1);
    // Three gifts fit. 0, 3 and 4 take the places and 5 is refused; the second tap on 0 frees its
    // place, so the last tap gets 5 in. Bought are 3, 4 and 5.
    for (const char* gift : {"gift_0", "gift_3", "gift_4", "gift_5", "gift_0", "gift_5"}) // the fourth is one too many
        play.Tap(std::string("UIPanel_Choose/") + gift);
    play.Tap("UIPanel_Choose/btn_OK");
    play.Wait(1);
    ASSERT_TRUE(canPay());
    before = Energy();
    const int trunks = OnBoard("CH_NPC"), chests = OnBoard("CH1_A"), coins = OnBoard("Soft4");
    play.Tap("UIPanel_ChooseChest/btn_Pay");
    play.Wait(2);
    EXPECT_EQ(Energy(), before + 200);
    EXPECT_EQ(OnBoard("CH_NPC"), trunks + 2);
    EXPECT_EQ(OnBoard("CH1_A"), chests + 5);
    EXPECT_EQ(OnBoard("Soft4"), coins + 10);
    EXPECT_EQ(OnBoard("CH_EnergyPlot_1"), 0);
}

// The server may name fewer gifts than can be chosen, and one that nobody knows.
TEST(MapChests, AreSoldWithAsManyGiftsAsThereAre) {
    GamePlay play;
    play.Service("remote.chest_energyplot", R"({"optionalpack": {"one": {"PayID": 41, "price": 0.99,
        "items": {"a": "energy,200"}, "optional_items": {"a": "gems,30", "b": "NobodyKnowsThis,2"}}}})");
    play.Boot();
    play.Set("CH_EnergyPlot_1", "26,5");
    play.Wait(1);
    play.TapCell(26, 5);
    play.Wait(1);
    play.Tap("UIPanel_ChooseChest/btn_Choose");
    play.Wait(1);
    for (const char* widget : {"gift_0", "gift_1", "btn_OK"}) play.Tap(std::string("UIPanel_Choose/") + widget);
    play.Wait(1);
    const int before = Gems();
    const int coins = OnBoard("Soft5");
    play.Tap("UIPanel_ChooseChest/btn_Pay");
    play.Wait(2);
    EXPECT_EQ(Gems(), before + 30);
    // The unknown thing keeps its number, 2, but comes as Soft5.
    EXPECT_EQ(OnBoard("Soft5"), coins + 2);
}

TEST(MapChests, HoldWhatBelongsToTheSeason) {
    GamePlay play;
    play.Service("remote.chest_energyplot",
                 R"({"valuepack": {"one": {"PayID": 41, "price": 0.99, "items": {"a": "SN_CH3,1"}}}})");
    play.Boot();
    play.Set("CH_EnergyPlot_2", "26,5");
    play.Wait(1);
    const ChestInfo* chest = MapChestManager::Instance().ClickMapChest(ThingOn(26, 5));
    ASSERT_TRUE(chest);
    // The season's value picks the letter, so 0 makes SN_CH3_A; this needs the seasons to count
    // from 0 to 3.
    EXPECT_EQ(chest->regularRewardItems.at(0).PrefabName, std::string("SN_CH3_") + "ABCD"[int(GetSeason())]);
}

// Whatever happens between the price and the goods: they come once, and the right chest goes.
TEST(MapChests, ArePaidInAnotherRunOrWhileHeIsAway) {
    for (const bool isAway : {false, true}) {
        SCOPED_TRACE(isAway);
        GamePlay play;
        play.Boot();
        // Three chests alike: a count of two would also fit if the wrong one went, so the cell
        // that was tapped is looked at as well.
        for (const char* cell : {"26,5", "28,5", "24,5"}) play.Set("CH_EnergyPlot_2", cell);
        play.Wait(1);
        play.Service("payments", "hold");
        play.TapCell(28, 5);
        play.Wait(1);
        const int before = Energy();
        play.Tap("UIPanel_CountDownChest/btn_Pay");
        // One frame sends the order off, and the store holds it, so the kill or the trip comes
        // before the goods.
        play.Frames(1);
        if (isAway) {
            play.Set("area", "Level_Zoo");
            play.Wait(3);
            EXPECT_EQ(Energy(), before + 300);
        }
        play.Kill();
        if (isAway) play.Set("area", "Level_Home");
        play.Wait(2);
        EXPECT_EQ(play.At(28, 5), "") << "nobody pays for it twice";
        EXPECT_EQ(OnBoard("CH_EnergyPlot_2"), 2);
        play.Restart();
        play.Wait(2);
        // A pack given again at the next start would show here as before + 600.
        EXPECT_EQ(Energy(), before + 300);
    }
}

// The zoo's crates are sold at home, also after a restart.
TEST(MapChests, SendAnimalsToTheZoo) {
    GamePlay play;
    play.Boot();
    play.Set("level", "12");
    UserDayAction::Instance().OnPurchaseSuccess({.SaveID = "Gems5"}, 5);
    play.Set("CH_EnergyPlot_2", "26,5");
    play.Wait(3);
    play.Restart();
    play.Wait(3);
    play.ClosePanels();
    play.TapCell(26, 5);
    play.Wait(1);
    play.Tap("UIPanel_CountDownChest/btn_Pay");
    play.Wait(2);
    // The crate must not land on the home board, even though it was paid for there; it waits among
    // the zoo's rewards.
    EXPECT_EQ(OnBoard("BOX_B2"), 0);
    EXPECT_THAT(BringSceneRewards::Instance().GetRewardsByTarget(RewardTargetType::Zoo),
                testing::Contains(RewardItem("BOX_B2", 1, RewardTargetType::Zoo)));
}

// Its hour goes on wherever the player is, and nobody is asked for money for what is gone.
TEST(MapChests, StayForAnHour) {
    GamePlay play;
    play.Boot();
    play.Set("CH_EnergyPlot_1", "26,5");
    play.Wait(1);
    play.MoveClock(50 * 60);
    play.Restart();
    play.Wait(1);
    EXPECT_EQ(play.At(26, 5), "CH_EnergyPlot_1");
    play.TapCell(26, 5);
    play.Wait(1);
    EXPECT_EQ(play.Value("panels[0]"), "UIPanel_ChooseChest");
    play.Tap("btn_Choose");
    play.Wait(1);
    // 50 minutes have gone already, so 11 more make 61 and end the hour while the panels are open;
    // they have to close by themselves.
    play.Sleep(11 * 60);
    play.Wait(2);
    EXPECT_EQ(play.Value("panels"), "[]");
    EXPECT_EQ(play.At(26, 5), "");
    play.Set("CH_EnergyPlot_1", "26,5");
    play.Wait(1);
    // This time the whole hour passes across a restart, with no panel open to notice it.
    play.MoveClock(61 * 60);
    play.Restart();
    play.Wait(1);
    EXPECT_EQ(play.At(26, 5), "");
}
} // namespace
