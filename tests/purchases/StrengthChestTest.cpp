#include "board/Board.h"
#include "board/Cell.h"
#include "board/DrawnObject.h"
#include "definitions/Currencies.h"
#include "objects/LootBundle.h"
#include "play/driver/GamePlay.h"
#include "ui/UIManager.h"

namespace {
// The first one comes when energy is short, and is paid as it was offered then.
TEST(HummingChests, LieUnderObstaclesAndOpenForGems) {
    GamePlay play;
    play.Boot();
    play.Set("OB1_A", "26,5");
    play.Frames(1);
    const auto clear = [] { LootBundle::OnEmptied->Raise(*Board::Current()->GetCell(26, 5)->Occupant()); };
    const auto count = [](const char* name) { return DrawnObject::GetDefObject(name).size(); };
    clear();
    EXPECT_EQ(count("CH_Energy_1"), 0u) << "too early";
    play.Set("level", "6");
    play.Wait(3);
    play.Set("Energy", "5");
    play.Set("Gems", "0");
    const auto energyBefore = count("E_Energy_1");
    clear();
    play.Wait(3);
    EXPECT_EQ(count("CH_Energy_1"), 1u);
    EXPECT_EQ(count("E_Energy_1"), energyBefore + 1);
    play.Restart();
    play.Wait(1);

    const auto tap = [&] {
        DrawnObject::GetDefObject("CH_Energy_1").at(0)->Tapped();
        play.Wait(1);
        play.Tap("UIPanel_Chest/btn_Pay");
        play.Wait(1);
    };
    tap();
    EXPECT_EQ(count("CH_Energy_1"), 1u) << "no gems";
    play.ClosePanels();
    play.Set("Gems", "20");
    const int energy = Currencies::GetCurrencyAmount(CurrencyID::Energy);
    tap();
    EXPECT_EQ(count("CH_Energy_1"), 0u);
    EXPECT_EQ(Currencies::GetCurrencyAmount(CurrencyID::Premium), 20 - 12);
    EXPECT_EQ(Currencies::GetCurrencyAmount(CurrencyID::Energy), energy + 60);
    EXPECT_EQ(play.Value("panels"), "[]");
}
} // namespace
