/*
 * Plays the offer of a second copy in a glass case from end to end: how a case comes, how it is
 * touched and bought, what it may hold and how a paid one breaks. The fixture boots the "home"
 * state anew for each test, and HangOver makes a case straight from the thing on a cell, so only
 * the tests about merging and building depend on luck. Cases() asks the board at each call, which
 * lets a test find the case again after a restart.
 */
#include "board/Board.h"
#include "board/DrawnObject.h"
#include "definitions/MatchObjectDefinition.h"
#include "engine/Screen.h"
#include "objects/BuildObject.h"
#include "objects/CastleObject.h"
#include "objects/LootBundle.h"
#include "objects/QZProgressionDupeController.h"
#include "OnBoard.h"
#include "play/driver/GamePlay.h"
#include "Purse.h"
#include "ui/UIManager.h"

namespace {
struct GlassCase : testing::Test {
    GamePlay play{"home"};
    GlassCase() {
        play.Boot();
        play.Wait(1);
    }
    std::vector<Ref<DrawnObject>> Cases() { return DrawnObject::GetDefObject("BalloonCase"); }
    // With another one of what stands there, and come down.
    DrawnObject& HangOver(int x, int y) {
        // The result is dereferenced at once, so a thing has to stand on x, y and a case has to
        // come of it.
        DrawnObject& made = *QZProgressionDupeController::CreateCase(ThingOn(x, y));
        play.Wait(6);
        return made;
    }
};

TEST_F(GlassCase, IsBoughtOnceAndOutlivesARestart) {
    play.Set("Gems", "100");
    play.Set("A5", "28,5");
    HangOver(28, 5);
    play.Restart();
    play.Wait(1);
    ASSERT_EQ(Cases().size(), 1u);
    EXPECT_EQ(QZProgressionDupeController::GetLoot(*Cases()[0]), "A5");
    // The finger aims at the middle of the picture as it hangs now. With a single point the drag
    // has nowhere to go and serves as a tap.
    play.Drag({View::ToPixels(WorldPoint(Cases()[0]->GetPicture()->WorldBounds().centre))});
    play.Wait(1);
    play.Tap("UIPanel_Bag/btn_Buy");
    play.Wait(1);
    const int left = 100 - MatchObjectDefinition::GetDefinition("A5")->GetDupeCostGems();
    EXPECT_EQ(Gems(), left);
    EXPECT_EQ(play.Says("UIPanel_Bag/label_Dis"), "On its way to you");
    // One A5 stands on 28,5 and the bought one counts while it is still on its way, which makes
    // two.
    EXPECT_EQ(OnBoardOrComing("A5"), 2);
    EXPECT_TRUE(Cases().empty());
    play.Kill(); // it was saved at once
    EXPECT_EQ(OnBoardOrComing("A5"), 2);
    EXPECT_EQ(Gems(), left);
}

TEST_F(GlassCase, IsTouchedBeforeWhatATreeBelowItBears) {
    play.Set("PR_B4", "28,5");
    ThingOn(28, 5).Add<LootBundle>().AddPrefabLoot("PR_B5");
    for (const float off : {-0.3f, 0.f, 0.3f}) {
        DrawnObject& glassCase = HangOver(28, 5);
        const WorldPoint middle(glassCase.GetPicture()->WorldBounds().centre);
        play.Drag({View::ToPixels(middle + Vec2{0, off})});
        play.Wait(1);
        EXPECT_EQ(play.Value("panels[0]"), "UIPanel_Bag") << off;
        UIManager::CloseUIPanel("UIPanel_Bag");
        play.Wait(1);
        ASSERT_EQ(Cases().size(), 1u) << "he may earn the gems first";
        // Closing the panel leaves the case hanging, so it has to go before the next height is
        // tried, or the count of one would fail there.
        glassCase.DestroyDrawnObject(DeathReasonID::Clear);
    }
}

TEST_F(GlassCase, KeepsOutOfTheWayOfABusyHand) {
    play.Set("A5", "28,5");
    const DrawnObject& glassCase = HangOver(28, 5);
    // Worked out at each call, because the case moves between the touches.
    const auto touched = [&] { return View::ToPixels(WorldPoint(glassCase.GetPicture()->WorldBounds().centre)); };
    const PixelPoint before = touched();
    play.Drag({View::ToPixels(glassCase.Position2D() + Vec2{0, -2})});
    play.Drag({touched()});
    play.Wait(0.5f);
    EXPECT_EQ(play.Value("panels"), "[]");
    EXPECT_GT((touched() - before).Length(), 10);
    play.Wait(2);
    play.Drag({touched()});
    play.Wait(1);
    EXPECT_EQ(play.Value("panels[0]"), "UIPanel_Bag");
}

// Five are merged again and again, until luck brings one. Of three there never is one, nor of what isn't for sale.
TEST_F(GlassCase, ComesWithSomeMergesOfFive) {
    // Lays the group in rows of three from 26,4 and drags one more onto the first. A group of 4
    // fills 26,4 to 28,4 and 26,5, which makes five with the dragged one; a group of 2 makes
    // three.
    const auto merge = [&](const std::string& kind, int group) {
        play.ClosePanels(); // a new level
        for (const auto& thing : DrawnObject::GetCellObjectList())
            if (!thing->InFog()) thing->DestroyDrawnObject(DeathReasonID::Clear);
        play.Frames(1);
        for (int i = 0; i < group; ++i) play.Set(kind, std::to_string(26 + i % 3) + "," + std::to_string(4 + i / 3));
        play.Set(kind, "30,7");
        play.Frames(3);
        play.DragCell(30, 7, 26, 4);
        play.Wait(1.5f);
    };
    for (int i = 0; i < 4; ++i) merge("PR_C3", 2);
    for (int i = 0; i < 4; ++i) merge("PR_C1", 4);
    EXPECT_TRUE(Cases().empty());
    for (int i = 0; i < 60 && Cases().empty(); ++i) merge("PR_C3", 4);
    ASSERT_EQ(Cases().size(), 1u);
    EXPECT_EQ(QZProgressionDupeController::GetLoot(*Cases()[0]), "PR_C4");
}

// Nobody is asked to pay for a house that his castle no longer takes.
TEST_F(GlassCase, HoldsNoHouseThatNobodyCanUse) {
    play.Set("AM", "26,5");
    play.Set("A7", "29,5");
    play.Wait(1);
    const auto build = [&] {
        // Stops at the first case. When none may come, all hundred tries are made, so a zero is
        // hardly bad luck.
        for (int i = 0; i < 100 && Cases().empty(); ++i) {
            BuildObject::OnBuilt->Raise({*MatchObjectDefinition::GetDefinition("A7Fake"), ThingOn(29, 5)});
            play.Frames(1);
        }
        return Cases().size();
    };
    ASSERT_EQ(build(), 1u);
    // A case left hanging would end the next build() before its first try.
    Cases()[0]->DestroyDrawnObject(DeathReasonID::Clear);
    DrawnObject::GetAllParts<CastleObject>().front()->AddExp(1000000);
    EXPECT_EQ(build(), 0u) << "the castle is full";
}

// One that is paid for breaks, also when the tap comes twice, and is whole after an end in the middle.
TEST_F(GlassCase, BreaksWhenItIsPaidFor) {
    LootBundle::CreateAndSwoopAndSetCustomLootBundle("BalloonCase_Purchased",
                                                     Board::Current()->GetCell(28, 5)->Center(),
                                                     "AM"); // which covers four cells
    play.Wait(6);
    const auto tap = [] {
        // at(0) throws when there is none, so the first tap must not remove the case at once.
        for (int i = 0; i < 2; ++i) DrawnObject::GetDefObject("BalloonCase_Purchased").at(0)->Tapped();
    };
    tap();
    play.Wait(1.2f);
    play.Restart();
    play.Wait(3);
    EXPECT_TRUE(DrawnObject::GetDefObject("AM").empty());
    tap();
    play.Wait(3);
    EXPECT_EQ(DrawnObject::GetDefObject("AM").size(), 1u);
    EXPECT_TRUE(DrawnObject::GetDefObject("BalloonCase_Purchased").empty());
}
} // namespace
