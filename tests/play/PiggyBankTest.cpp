/*
 * Plays the whole game through GamePlay to check a bank that grows with the energy that is spent,
 * can be bought and comes back in the next turn. The fixture brings a player with two neighbours
 * to a day within a turn; the tests then spend, buy, hold payments back, kill the game and let
 * days pass. Energy is read straight from the player's balance, the filling from the bar on the
 * panel. The last test fills and pays out an event's bank directly, without its panel.
 */
#include "definitions/Currencies.h"
#include "definitions/EconTypes.h"
#include "events/PiggyBankEventActivity.h"
#include "game/GameLoop.h"
#include "hud/MainScreen.h"
#include "motion/FlyTargets.h"
#include "persistence/Commit.h"
#include "persistence/Prefs.h"
#include "play/driver/GamePlay.h"
#include "Purse.h"
#include "ui/Parts.h"
#include "ui/UIManager.h"

namespace {
constexpr const char* Panel = "UIPanel_PiggyBank";
// The full bank: what the bar is measured against and the least that a purchase must pay out.
constexpr int Whole = 1500;

struct PiggyBanks : testing::Test {
    GamePlay play;
    PiggyBanks() {
        play.Boot();
        play.Set("level", "8");
        play.Set("NPC_A", "26,5");
        play.Set("NPC_B", "28,5"); // neither comes before the second neighbour
        play.Wait(2);
        EXPECT_FALSE(HasIcon()) << "his own first event comes before";
        StayAway(605); // the tenth day of thirty
    }
    // Closes what opened by itself after a start or a return, so that it can't lie over the next
    // tap.
    void Settle() {
        play.Wait(3);
        play.ClosePanels();
        play.Wait(1);
    }
    void StayAway(int days) {
        play.StayAway(24 * float(days));
        Settle();
    }
    static bool HasIcon() {
        const auto icons = MainScreen::IconsOf(MainScreen::Place::Right);
        return MainScreen::IsOpen(**std::ranges::find(icons, "btn_PiggyBank", [](auto* icon) { return icon->name; }));
    }
    // Sets the balance to just what is charged, so nothing older is left over and energy found
    // later came from elsewhere.
    static void Spend(int energy) {
        Currencies::SetCurrencyAmount(CurrencyID::Energy, energy);
        Currencies::Charge(CurrencyID::Energy, energy, EnumEconSpendType::BUY_ITEM);
        Commit();
    }
    // Leaves the panel open, and Buy taps its button there. Close it before going on with the
    // board.
    float Share() {
        const Ref<PopupUIBase> panel = UIManager::OpenUIPanel(Panel);
        play.Wait(1);
        return panel->GetObject().GetInChildren<ProgressBar>()->Value();
    }
    void Buy() {
        Share();
        play.Tap(std::string(Panel) + "/btn_Buy");
        play.Wait(1);
    }
};

// In his first event, without neighbours, and on a server that has switched them off.
TEST(PiggyBank, TestersHaveOneOfTheirOwn) {
    GamePlay play;
    play.Boot();
    play.Set("piggybank", "700");
    const Ref<PopupUIBase> panel = UIManager::OpenUIPanel(Panel);
    play.Wait(1);
    EXPECT_NEAR(panel->GetObject().GetInChildren<ProgressBar>()->Value(), 700.f / Whole, 0.01f);
}

TEST_F(PiggyBanks, AreFilledByWhatIsSpentAndBoughtOnceInEachTurn) {
    EXPECT_TRUE(HasIcon());
    Spend(250);
    EXPECT_TRUE(FlyTargets::Find("btn_PiggyBank")) << "one sees where it goes, also when the icon has no room";
    // 250 spent fill about 750 of 1500, so each one counts about three times.
    EXPECT_NEAR(Share(), 0.5, 0.051);
    play.Kill();
    Settle();
    EXPECT_NEAR(Share(), 0.5, 0.051);
    Buy();
    EXPECT_EQ(play.Value("purchases.made"), "0") << "it isn't full";
    play.ClosePanels();
    Spend(400);
    // 400 more would bring about 1200, but 750 and 1200 are over 1500, and the bar stops at 1.
    EXPECT_EQ(Share(), 1);

    // The order comes after the game was killed.
    play.Service("payments", "hold");
    Buy();
    play.Kill();
    Settle();
    EXPECT_GE(Energy(), Whole);
    // The margin leaves room for a little other energy, while a second payout would reach 3000.
    EXPECT_LT(Energy(), Whole + 100);
    EXPECT_FALSE(HasIcon());
    const int before = Energy();
    play.Restart();
    Settle();
    EXPECT_EQ(Energy(), before);
    Spend(600);
    play.MoveClock(86400 * 25);
    play.Wait(2);
    EXPECT_FALSE(HasIcon()) << "nobody sets the clock to the next turn";
    play.MoveClock(-86400 * 25);

    StayAway(25);
    EXPECT_TRUE(HasIcon());
    EXPECT_EQ(Share(), 0);
}

// What was paid is given, and the bank of the new turn can still be bought.
TEST_F(PiggyBanks, ArePaidOutAlsoWhenTheirTurnIsOver) {
    Spend(600);
    play.Service("payments", "hold");
    Buy();
    // From the tenth day, 25 more lead past the thirtieth and so into the next turn.
    StayAway(25);
    EXPECT_GE(Energy(), Whole);
    EXPECT_TRUE(HasIcon());

    // Even when that is full as well by then.
    Spend(600);
    Buy();
    play.ClosePanels();
    play.Service("offline", "true"); // else the new month asks for it at once
    play.Sleep(30 * 86400.);
    play.Wait(2);
    Spend(600);
    play.Service("offline", "false");
    const int before = Energy();
    for (const bool away : {true, false}) GameLoop::OnApplicationPause(away);
    Settle();
    EXPECT_GE(Energy(), before + Whole);
    EXPECT_TRUE(HasIcon());
}

TEST(EventPiggyBanks, SleepUntilSomebodyGivesThemRules) {
    constexpr CurrencyID energy = CurrencyID::NpcEventEnergy;
    GamePlay play;
    play.Boot();
    // The rules are set after the charge and the restart, so they count only for the next call:
    // the first brings 0, the second 40 times 2, and the third stops at 100 instead of 160.
    const auto spend = [&] {
        Currencies::SetCurrencyAmount(energy, 40);
        Currencies::Charge(energy, 40, EnumEconSpendType::BUY_ITEM);
        play.Restart();
        PiggyBankEventActivity::Bank& bank = PiggyBankEventActivity::Instance().npc;
        bank.config = {.multipleEnergy = 2, .fillFullEnergy = 100};
        return std::ref(bank);
    };
    EXPECT_EQ(spend().get().data.energy, 0);
    EXPECT_FALSE(PlayerDataPrefs::Instance().HasKey("mk_piggyBankEventEnergy"));
    EXPECT_NEAR(spend().get().data.energy, 80, 8);
    PiggyBankEventActivity::Bank& bank = spend();
    EXPECT_EQ(bank.data.energy, 100);
    for (int i = 0; i < 2; ++i) {
        PiggyBankEventActivity::PaySuccess(bank);
        EXPECT_EQ(Currencies::GetCurrencyAmount(energy), 100) << "once";
    }
}
} // namespace
