/*
 * Plays through endless energy from the tap to its end: a charge costs nothing meanwhile, time
 * adds up, and it lasts over a restart.
 */
#include "definitions/EconTypes.h"
#include "play/driver/GamePlay.h"
#include "Purse.h"

TEST(EndlessEnergy, CostsNothingUntilItIsOver) {
    GamePlay play;
    play.Boot();
    play.Set("E_Infinity_1", "26,5");
    play.Set("E_Infinity_1", "28,5");
    play.Set("Energy", "10");
    play.Wait(1);
    const auto spend = [] {
        const int before = Energy();
        Currencies::Charge(CurrencyID::Energy, 5, EnumEconSpendType{});
        return before - Energy();
    };
    EXPECT_EQ(spend(), 5);
    play.TapCell(26, 5);
    play.Wait(1);
    EXPECT_EQ(Energy(), Currencies::GetCurrencyCaps(CurrencyID::Energy));
    EXPECT_EQ(play.At(26, 5), "");
    EXPECT_EQ(spend(), 0);
    play.TapCell(28, 5); // adds its own ten minutes
    // Two times ten minutes make twenty. After 15 it still holds, and after 6 more it is over.
    play.Wait(15 * 60);
    play.Restart();
    EXPECT_EQ(spend(), 0);
    play.Wait(6 * 60);
    EXPECT_EQ(spend(), 5);

    // It fills the bar, which is a pity while that is full.
    play.Set("E_Infinity_1", "26,5");
    Currencies::Fill(CurrencyID::Energy);
    play.Wait(1);
    play.TapCell(26, 5);
    play.Wait(1);
    EXPECT_EQ(play.Value("panels[0]"), "UIPanel_EasyPopup_TwoButton");
    // Back declines the question, so the thing stays on its cell and a charge costs energy again.
    play.Press(Input::Key::Back);
    play.Wait(1);
    EXPECT_EQ(play.At(26, 5), "E_Infinity_1");
    EXPECT_EQ(spend(), 5);
}
