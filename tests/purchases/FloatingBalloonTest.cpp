/*
 * Plays the balloons that offer a gift bag: when one comes, which product it carries, how it
 * shares the finger with the land, and how often a day it may come. Each test starts from a game
 * booted and set to level 9 by the fixture. Balloons are brought by the manager's TryCreate
 * methods or by events of the game, and are told apart by the text from Offered. As only one hangs
 * there at a time, a test has to buy it or let it go before it can expect the next.
 */
#include "board/Board.h"
#include "board/DrawnObject.h"
#include "definitions/GoalManager.h"
#include "engine/Screen.h"
#include "fog/Component_FogArea.h"
#include "levels/WindLoot.h"
#include "objects/Worker.h"
#include "play/driver/GamePlay.h"
#include "purchases/offers/FloatingBalloonManager.h"
#include "purchases/offers/UIPanel_GiftBag.h"
#include "Purse.h"
#include "ui/UIManager.h"

namespace {
using Manager = FloatingBalloonManager;

class FloatingBalloons : public testing::Test {
protected:
    GamePlay play;
    void SetUp() override {
        play.Boot();
        play.Set("level", "9");
        Settle();
    }
    void Settle() {
        // Closing a panel may let another one come, so it waits again each time and ends only when
        // four seconds have passed and nothing is open.
        for (play.Wait(4); UIManager::HasUI(); play.Wait(4)) play.ClosePanels();
    }
    // The balloon's SaveID and its product with a blank between them, or an empty text while none
    // is there.
    static std::string Offered() {
        const Ref<FloatingBalloon> balloon = FloatingBalloon::Current();
        return balloon ? balloon->Pack().SaveID + " " + balloon->Pack().OrvelID : "";
    }
    void DriftAway() {
        FloatingBalloon::Current()->Thing().DestroyDrawnObject(DeathReasonID::LifeTimedOut);
        play.Frames(2);
    }
    void Buy() {
        // Taps the balloon itself and not a place on the screen, so it doesn't matter where it has
        // drifted to.
        FloatingBalloon::Current()->Thing().Tapped();
        play.Wait(1);
        play.Tap("UIPanel_GiftBag/btn_Buy");
    }
};

// Who has cleared until his energy is gone is helped on; and who hasn't bought it that day no more.
TEST_F(FloatingBalloons, ComeWhenEnergyRunsDry) {
    Worker::AddExtraWorkersHasName(1);
    play.Set("OB1_A", "26,5");
    play.Set("Energy", "10");
    play.TapCell(26, 5);
    play.Wait(1);
    play.Tap("WorldUI_ObstacleClear/FreeButton");
    play.Wait(1);
    ASSERT_EQ(Offered(), "FloatingBalloon_EnergyBalloon_Garden 32");
    EXPECT_FALSE(Manager::TryCreateSeeds({})) << "one at a time";
    play.Restart();
    Settle();
    EXPECT_EQ(Offered(), "") << "it isn't saved";
    // The first balloon was lost with the restart and didn't count for the day, or this one would
    // be refused.
    ASSERT_TRUE(Manager::TryCreateEnergy({}));
    FloatingBalloon::Current()->Thing().Tapped();
    play.Wait(1);
    play.Tap("UIPanel_GiftBag/btn_Close");
    play.Wait(1);
    ASSERT_NE(Offered(), "") << "he may think about it";
    // This one was looked at and not bought, so the day is used up. That holds over a restart too,
    // and ends after 24 hours.
    DriftAway();
    EXPECT_FALSE(Manager::TryCreateEnergy({}));
    play.Restart();
    Settle();
    EXPECT_FALSE(Manager::TryCreateEnergy({}));
    play.StayAway(24);
    Settle();
    EXPECT_TRUE(Manager::TryCreateEnergy({}));
}

// While he is busy a finger means the land, and the balloon makes room. Then it means the balloon.
TEST_F(FloatingBalloons, KeepOutOfTheHandsWay) {
    ASSERT_TRUE(Manager::TryCreateEnergy(View::Instance().centre + Vec2{0, -3}));
    play.Wait(1);
    // Puts a finger at the middle of the balloon's picture, moved by so many units of the world,
    // and tells whether the gift bag has opened.
    const auto tap = [this](Vec2 beside) {
        const WorldPoint balloon(FloatingBalloon::Current()->Thing().GetPicture()->WorldBounds().centre);
        play.Drag({View::ToPixels(balloon + beside)});
        play.Wait(0.3f);
        return bool(UIManager::TryGetUI<UIPanel_GiftBag>());
    };
    const WorldPoint before = FloatingBalloon::Current()->Thing().Position2D();
    tap({-2.5f, 0});
    play.ClosePanels();
    DrawnObject& balloon = FloatingBalloon::Current()->Thing();
    const WorldPoint middle(balloon.GetPicture()->WorldBounds().centre);
    const Ref<Cell> below = Board::Current()->GetEmptyMetaCellNear(middle, 1, 1).Anchor();
    ASSERT_TRUE(below);
    play.Set("PR_C5", std::to_string(below->XIndex()) + "," + std::to_string(below->YIndex()));
    const Ref<DrawnObject> basket = below->Occupant();
    // The root of the balloon isn't the middle of its picture. So it is moved by the distance from
    // that middle to the cell, and then the picture hangs right over the basket.
    balloon.SetRootPosition(balloon.Position2D() + (below->Center() - middle));
    EXPECT_FALSE(tap({}));
    EXPECT_TRUE(basket) << "nobody meant it";
    play.Drag({View::ToPixels(below->Center()), View::ToPixels(WorldPoint(below->Center() + Vec2{2, 0}))});
    play.Wait(0.3f);
    ASSERT_TRUE(basket);
    EXPECT_NE(basket->GetMetaCell().Anchor(), below) << "but a drag does";
    play.Wait(3);
    // It has moved on by more than one unit since the first touch, and three seconds without a
    // finger make it answer again.
    EXPECT_GT((FloatingBalloon::Current()->Thing().Position2D() - before).Length(), 1);
    EXPECT_TRUE(tap({}));
    play.Tap("UIPanel_GiftBag/btn_Close");
    play.Wait(0.5f);
    EXPECT_FALSE(tap({})) << "he has seen it, and means what lies below";
    play.Wait(2);
    EXPECT_TRUE(tap({}));
}

// As much as is missing there; where none of them has that much, one after the other.
TEST_F(FloatingBalloons, BringTheLightThatIsMissing) {
    const auto area = [] { return Component_FogArea::Of(ToFogGroupID("O4")); };
    ASSERT_TRUE(area());
    const int price = GoalManager::OfFog(area()->Group())->TimesToComplete;
    // Each row has the light that is missing and the products that have to come for it, in this
    // order. The numbers lie on both sides of a border: 430 still gets 35 and 431 gets 36; 950 is
    // covered by one balloon and 951 needs two.
    const std::pair<int, std::vector<std::string>> cases[] = {
        {1500, {"34", "35", "36"}}, {951, {"34", "36"}}, {950, {"36"}}, {431, {"36"}}, {430, {"35"}}, {10, {"34"}}};
    for (const auto& [missing, products] : cases) {
        // More than the whole price can't be missing, as the wand would have to be set below 0.
        if (price < missing) continue;
        SCOPED_TRACE(missing);
        play.StayAway(24); // one a day for each land
        Settle();
        play.Set("MagicWand", std::to_string(price - missing));
        // Lacking light twice in a row may bring no more balloons than the row names; the last
        // check of the loop would find one.
        for (int i = 0; i < 2; ++i) Component_FogArea::OnLacksLight->Raise(*area());
        for (const std::string& product : products) {
            ASSERT_EQ(Offered(), "FloatingBalloon_ManaBalloon " + product);
            Buy();
            Settle();
        }
        EXPECT_GE(Light(), price);
        EXPECT_EQ(Offered(), "");
    }
}

// Clara has to live there first.
TEST_F(FloatingBalloons, BringNoLightForLandThatStaysShutAllTheSame) {
    for (const char* land : {"A4", "B4", "C4", "D4", "E4", "F4"}) play.Set("fog", land);
    Settle();
    play.Set("MagicWand", "0");
    const auto touch = [this] {
        // Any cell under the fog will do for the finger, so the first one is taken.
        const auto [x, y] = Component_FogArea::Of(ToFogGroupID("G4"))->Covered().front();
        play.TapCell(x, y);
        play.Wait(1);
        return Offered();
    };
    EXPECT_EQ(touch(), "");
    play.Set("NPC_C", "26,5");
    Settle();
    EXPECT_EQ(touch(), "FloatingBalloon_ManaBalloon 34");
}

// It has drifted away, and another hangs there, when the store says yes.
TEST_F(FloatingBalloons, DeliverWhatWasPaid) {
    ASSERT_TRUE(Manager::TryCreateEnergy({}));
    play.Set("Energy", "200");
    // The store gives no answer yet, so the purchase is still open when the game is killed.
    play.Service("payments", "hold");
    Buy();
    play.Frames(1);
    play.Kill();
    ASSERT_TRUE(Manager::TryCreateGems());
    const int gems = Gems();
    Settle();
    // At least 280 have been added to the 200 from above. The gems are as before and their balloon
    // still hangs there, so the goods went by what was paid and not by what is on offer.
    EXPECT_GE(Energy(), 480);
    EXPECT_EQ(Gems(), gems);
    EXPECT_EQ(Offered(), "FloatingBalloon_GemsBalloon_Garden 31");
}

TEST_F(FloatingBalloons, GreetNobodyWithAPrice) {
    const auto blow = [] {
        for (int wave = 0; wave < 40; ++wave) WindLoot::OnWaveEnds->Raise();
    };
    play.Restart();
    blow();
    EXPECT_EQ(Offered(), "") << "he has only looked at his garden";
    // The same forty waves brought nothing before; this setting is all that has changed.
    play.Set("peace", "0");
    blow();
    EXPECT_EQ(Offered(), "FloatingBalloon_GemsBalloon_Garden 31");
}

TEST_F(FloatingBalloons, BringGemsThreeTimesADay) {
    for (int day = 0; day < 2; ++day) {
        for (int i = 0; i < 5; ++i) {
            EXPECT_EQ(Manager::TryCreateGems(), i < 3);
            // Removed at once, so that the fourth and fifth are refused for their number and not
            // because one still hangs there. The second day shows that the count begins anew.
            if (FloatingBalloon::Current()) FloatingBalloon::Current()->Thing().DestroyDrawnObject_Immediate();
            play.Frames(2);
        }
        play.StayAway(24);
        Settle();
    }
}
} // namespace
