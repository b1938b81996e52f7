/*
 * Checks how rewards travel from where they are gained to the counters on the screen. The purse is
 * credited at once, while the number shown waits for the icons, so most tests compare Shown() with
 * the coins before and after certain times. Others look at the flying objects themselves, at what
 * happens when a panel opens or the area is left meanwhile, and at the popup for a new level,
 * which must pay exactly once. The waits add up within a test, so changing the timing of the
 * motion means going through them again.
 */
#include "definitions/Currencies.h"
#include "definitions/EconTypes.h"
#include "definitions/LvDefinition.h"
#include "definitions/Rewards.h"
#include "engine/Screen.h"
#include "events/passes/ScorePassManager.h"
#include "motion/EffectManager.h"
#include "motion/FlyTargets.h"
#include "persistence/Commit.h"
#include "play/driver/GamePlay.h"
#include "Purse.h"
#include "ui/Messages.h"
#include "ui/Toast.h"

namespace {
struct Flying : testing::Test {
    GamePlay play;
    Flying() {
        play.Boot();
        play.Wait(5);
    }
    // The number on the counter, which can lag behind Coins() while icons are in the air.
    static int Shown() { return Currencies::GetShownAmount(CurrencyID::Emblems); }
    // The item "coins" is the currency Emblems, so this raises what Shown() reads.
    static void Gain(int coins) { Rewards::Grant({{"coins", coins}}, EnumEconEarnType::MAIL); }
};

// At 0.9 seconds nothing has arrived, at 1.3 the number is on its way, and after 6.3 it is
// complete.
TEST_F(Flying, TheCounterWaitsForTheFirstIconAndThenRunsUp) {
    const int before = Shown();
    Gain(300);
    play.Wait(0.9f);
    EXPECT_EQ(Shown(), before);
    play.Wait(0.4f);
    EXPECT_GT(Shown(), before);
    EXPECT_LT(Shown(), before + 300);
    play.Wait(5);
    EXPECT_EQ(Shown(), before + 300);
}

// One coin makes one icon, which can be followed alone. It has fallen by 0.43 seconds, still lies
// there at 0.48, has less than half its way left at 0.88 and is gone at 1.28.
TEST_F(Flying, AGiftFallsRestsAndFliesHome) {
    Gain(1);
    play.Wait(0.1f);
    const Ref<Object> layer = UIManager::GetUIParent(UILayer::MostTop).Find("RewardAnimVisual");
    ASSERT_TRUE(layer);
    ASSERT_EQ(layer->Children().size(), 1u);
    // The Ref turns false once the object is destroyed, which is how its end is noticed below.
    const Ref<Object> coin = layer->Children().front();
    const auto place = [&] { return coin->World().position.XY(); };
    const float high = place().y;
    play.Wait(0.33f);
    const Vec2 rest = place();
    EXPECT_LT(rest.y, high);
    play.Wait(0.05f);
    EXPECT_EQ(place(), rest);
    const Vec2 counter = FlyTargets::Find("icon_Coins")->GetObject().World().position.XY();
    play.Wait(0.4f);
    EXPECT_LT((place() - counter).Length(), (rest - counter).Length() / 2);
    play.Wait(0.4f);
    EXPECT_FALSE(coin);
    EXPECT_EQ(Shown(), 1);
}

// The expected sum is worked out from the steps marked as taken, so a prize that is paid twice or
// not at all shows up in the purse.
TEST_F(Flying, AFastFingerTakesEachPrizeOnce) {
    play.Set("level", "9");
    play.Wait(3);
    play.ClosePanels();
    const int before = Coins();
    const RewardTrack& track = ScorePassManager::Instance().track;
    UIManager::OpenUIPanel("UIPanel_ScorePass");
    play.Wait(0.5f);
    // Taps without a pause for as long as there is a button. The panel is asked for too, since a
    // prize may close it.
    while (UIManager::GetUIByPrefabName("UIPanel_ScorePass") && WidgetRoot::Find("scrollView/free/btn"))
        play.Tap("scrollView/free/btn");
    int taken = 0, coins = 0;
    for (int i = 0; i < int(track.steps.size()); ++i) {
        const RewardItem& gift = track.steps[std::size_t(i)].gifts[RewardTrack::Free];
        if (!track.IsTaken(i, RewardTrack::Free)) continue;
        ++taken;
        if (UIHelper::GetCurrencyIDByString(gift.PrefabName) == CurrencyID::Emblems) coins += gift.Num;
    }
    // Without these two checks the test would also pass if nothing had been taken, or no coins.
    EXPECT_GT(taken, 3);
    EXPECT_GT(coins, 0);
    EXPECT_EQ(Coins(), before + coins);
    play.ClosePanels();
    play.Wait(6);
    EXPECT_EQ(Shown(), before + coins);
    EXPECT_FALSE(FlyTargets::IsHeld("icon_Coins"));
}

// 20 gains of 10 come within 8 seconds. More than half of the 200 must be shown by then; a counter
// that waited for the last icon would still stand at its old number.
TEST_F(Flying, TheCounterRunsAlsoWhileThePlayerGoesOnEarning) {
    const int before = Shown();
    for (int i = 0; i < 20; ++i) {
        Gain(10);
        play.Wait(0.4f);
    }
    EXPECT_GT(Shown(), before + 100);
}

TEST_F(Flying, WhatIsGainedAtOnePlaceCanAllBeRead) {
    Rewards::Grant({{"coins", 5}, {"gems", 5}, {"Experience", 5}}, EnumEconEarnType::MATCH, View::Instance().centre);
    play.Wait(1.9f);
    std::vector<float> heights;
    for (const Object* tip : Toast::WorldTips().Children()) heights.push_back(tip->World().position.y);
    std::ranges::sort(heights);
    ASSERT_THAT(heights, testing::SizeIs(3));
    // Sorted by height, each text must keep its distance from the one below, or they would cover
    // each other.
    for (std::size_t i = 1; i < heights.size(); ++i) EXPECT_GT(heights[i] - heights[i - 1], 0.4f);
}

// After half a second no icon has arrived and the counter is held. Those icons won't come home any
// more, so leaving must let go of the counter, which then shows the true sum.
TEST_F(Flying, ACounterIsFreeAgainWhenTheAreaIsLeftMeanwhile) {
    Gain(300);
    Gain(20);
    play.Wait(0.5f);
    EXPECT_TRUE(FlyTargets::IsHeld("icon_Coins"));
    play.Set("area", "Level_Zoo");
    play.Wait(0.1f);
    EXPECT_FALSE(FlyTargets::IsHeld("icon_Coins"));
    play.Wait(5);
    EXPECT_EQ(Shown(), Coins());
}

TEST_F(Flying, OverAPanelTheCounterIsLiftedForAWhile) {
    // Looks through all the parents, as the counter may be lifted together with what it sits in.
    const auto isLifted = [] {
        for (const Object* object = &FlyTargets::Find("icon_Coins")->GetObject(); object; object = object->Parent())
            if (object->Name() == "Lifted") return true;
        return false;
    };
    UIPanel_EasyPopup::Open({.title = "Prize", .content = "For you"});
    play.Wait(1);
    Gain(5);
    play.Wait(2);
    EXPECT_TRUE(isLifted());
    play.Wait(2);
    EXPECT_FALSE(isLifted());
}

// After 1.2 seconds half of the eight have arrived and the end isn't told yet; after 1.7 all have,
// and it is told once.
TEST_F(Flying, EachIconTellsWhenItArrivesAndTheLastOneThatAllHave) {
    int hits = 0, ends = 0;
    const EffectManager::Flight flight{.icon = "PR_A1",
                                       .to = "icon_Experience",
                                       .count = 8,
                                       .way = EffectManager::Way::Leap,
                                       .onHit = [&] { ++hits; },
                                       .onEnd = [&] { ++ends; }};
    EXPECT_EQ(EffectManager::Fly(flight), 8);
    play.Wait(1.2f);
    EXPECT_EQ(std::pair(hits, ends), std::pair(4, 0)) << "a little after each other";
    play.Wait(0.5f);
    EXPECT_EQ(std::pair(hits, ends), std::pair(8, 1));
    // Without a target nothing flies, and the result says so.
    EffectManager::Flight nowhere = flight;
    nowhere.to = "nobody";
    EXPECT_EQ(EffectManager::Fly(nowhere), 0);
}

// Also when the game ends while the popup still waits, or just came.
TEST_F(Flying, ANewLevelIsCelebratedAndPaidOnce) {
    const auto gems = [] { return Gems(); };
    const int before = gems();
    // The reward stands with the level that is reached, the experience with the one that is left:
    // going from 1 to 2 needs RequireExperience of 1 and pays RewardCrystals of 2.
    const int brings = LvDefinition::GetDefinition(2)->RewardCrystals;
    ASSERT_GT(brings, 0);
    Rewards::Grant({{"experience", LvDefinition::GetDefinition(1)->RequireExperience}}, EnumEconEarnType::MATCH);
    play.Wait(1.5f);
    EXPECT_EQ(play.Value("panels[0]"), "UIPanel_LevelUP");
    EXPECT_EQ(gems(), before) << "it is shown first";
    // Saved while the popup is open and not yet paid. The next start must make up for it, and the
    // one after that must not pay again.
    Commit();
    play.Kill();
    play.Wait(1);
    EXPECT_EQ(gems(), before + brings);
    play.Restart();
    play.Wait(2);
    EXPECT_EQ(gems(), before + brings);

    Rewards::Grant({{"experience", LvDefinition::GetDefinition(2)->RequireExperience}}, EnumEconEarnType::MATCH);
    play.Wait(1.5f);
    // Pressed early, Back doesn't close the popup, but by the next check the gems are paid. Only
    // the second press closes it, and it adds nothing.
    play.Press(Input::Key::Back);
    play.Wait(1.5f);
    EXPECT_EQ(play.Value("panels[0]"), "UIPanel_LevelUP") << "nobody misses it";
    const int all = before + brings + LvDefinition::GetDefinition(3)->RewardCrystals;
    EXPECT_EQ(gems(), all);
    play.Press(Input::Key::Back);
    play.Wait(1);
    EXPECT_FALSE(UIManager::GetUIByPrefabName("UIPanel_LevelUP"));
    EXPECT_EQ(gems(), all);
    play.ClosePanels(); // what the level brings besides
    play.Wait(5);       // he is shown the next land

    int both = 0; // levels of one moment share a page
    // Leaving 3 and 4 brings the rewards of 4 and 5. A single Back must be enough for both.
    for (const int level : {3, 4}) {
        Rewards::Grant({{"experience", LvDefinition::GetDefinition(level)->RequireExperience}},
                       EnumEconEarnType::MATCH);
        both += LvDefinition::GetDefinition(level + 1)->RewardCrystals;
    }
    play.Wait(3);
    EXPECT_EQ(gems(), all + both);
    play.Press(Input::Key::Back);
    play.Wait(3);
    EXPECT_FALSE(UIManager::GetUIByPrefabName("UIPanel_LevelUP"));
    EXPECT_EQ(gems(), all + both);
}

// Up to 3 each piece has its own icon, then the number grows slowly up to 6. The steps aren't
// alike: 10 and 100 still belong to the lower count, while 1000 already gets the higher one.
// Nothing flies for zero or a loss.
TEST(Flights, AFewIconsStandForAnyGain) {
    constexpr std::pair<int, int> icons[] = {{-1, 0}, {0, 0},   {1, 1},   {2, 2},   {3, 3},    {10, 3},
                                             {11, 4}, {100, 4}, {101, 5}, {999, 5}, {1000, 6}, {1 << 30, 6}};
    for (const auto& [gain, count] : icons) EXPECT_EQ(EffectManager::IconsFor(gain), count) << gain;
}
} // namespace
