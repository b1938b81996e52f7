#include "play/driver/Mishaps.h"
#include "board/DrawnObject.h"
#include "definitions/Currencies.h"
#include "definitions/Rewards.h"
#include "persistence/Commit.h"
#include "persistence/Player.h"
#include "play/driver/Gardener.h"
#include "play/driver/Ledger.h"
#include "purchases/InnerMetrics.h"
#include "Purse.h"

namespace {
// From now on every so many seconds something happens that the player didn't ask for, and all that he has is counted.
std::shared_ptr<Mishaps> Endanger(GamePlay& play, std::uint64_t seed, float every) {
    play.Watch(std::make_shared<Ledger>(play));
    const auto mishaps = std::make_shared<Mishaps>(play, seed);
    mishaps->every = every;
    play.Watch(mishaps);
    return mishaps;
}
void ExpectAllIsWell(const Gardener& player) {
    for (const std::string& error : player.diary.errors) ADD_FAILURE() << error;
    for (const auto& [what, times] : player.diary.stuckIn) ADD_FAILURE() << what;
}

// New players and later ones, and each few seconds something happens that they didn't ask for.
TEST(Mishaps, LoseNothingAndDoubleNothing) {
    for (const char* place : {"first", "home"}) {
        SCOPED_TRACE(place);
        GamePlay play(place, 4);
        play.Boot();
        if (place == std::string("home")) play.Set("level", "9");
        const auto mishaps = Endanger(play, 4, 8);
        Gardener player(play);
        player.isHasty = true;
        player.Play(2.5f);
        ExpectAllIsWell(player);
        EXPECT_GT(mishaps->happened["killed"], 3);
        EXPECT_GT(mishaps->happened.size(), 3u);
        EXPECT_GT(player.diary.acts.size(), 8u) << player.Sum();
    }
}

// Events, passes, sales and a new season, and somebody who buys whatever he is offered.
TEST(Mishaps, LoseNothingOfALiveWeek) {
    GamePlay play("home", 9);
    for (const char* service : {"ads", "payments"}) play.Service(service, "succeed");
    play.BeginOn(DateTime(2026, 11, 29, 12));
    play.Boot();
    play.Set("level", "12");
    Endanger(play, 6, 25);
    Gardener player(play);
    player.isHasty = true;
    player.buys = Gardener::Buys::Everything;
    for (int visit = 0; visit < 6; ++visit) player.Visit(30, 1);
    ExpectAllIsWell(player);
    EXPECT_GE(InnerMetrics::Instance().NumPurchasesMade, 2) << player.Sum();
}

// Otherwise nobody would hear of it.
TEST(Mishaps, AreNoticedWhenTheyLoseOrDoubleSomething) {
    GamePlay play;
    play.Boot();
    play.Watch(std::make_shared<Ledger>(play));
    const auto told = [&] {
        play.Wait(12);
        std::string text;
        for (const auto& error : GameRun::Current().errors.Entries()) text += error.text + ";";
        GameRun::Current().errors.Clear();
        return text;
    };
    EXPECT_EQ(told(), "");
    const auto crop = [] { return DrawnObject::CreateInFreeCell("PR_A1", {}); };
    Rewards::Grant({{"Coins", 5}, {"PR_A1", 1}, {"Experience", 1}}, EnumEconEarnType{});
    EXPECT_EQ(told(), "") << "as it should be";

    Currencies::SetCurrencyAmount(CurrencyID::Emblems, Coins() + 7);
    EXPECT_THAT(told(), testing::HasSubstr("without cause: coins"));
    ++QZUserModel::Player::Instance().curentExperience;
    EXPECT_THAT(told(), testing::HasSubstr("without cause: experience"));
    crop();
    EXPECT_THAT(told(), testing::HasSubstr("out of nothing: 1 PR_A1"));
    DrawnObject::GetDefObject("PR_A1").front()->DestroyDrawnObject_Immediate();
    EXPECT_THAT(told(), testing::HasSubstr("lost: 1 PR_A1"));

    // What isn't saved yet is gone with all that was paid with it.
    const int coins = Coins();
    Commit();
    Currencies::Credit(CurrencyID::Emblems, 100, true, EnumEconEarnType{});
    play.Frames(60);
    play.Kill();
    EXPECT_EQ(Coins(), coins);
    EXPECT_EQ(told(), "");
}
} // namespace
