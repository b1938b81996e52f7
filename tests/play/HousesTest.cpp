/*
 * Plays one villager's order by taps, from the wish through paying and making to the handing out,
 * with restarts and kills in between. The fixture boots a game in which the order is already asked
 * for; the tests start its making and read the state back from the order, the warehouse and the
 * board.
 */
#include "board/Board.h"
#include "board/DrawnObject.h"
#include "objects/NPCObject.h"
#include "orders/OrderPage.h"
#include "orders/OrderWarehourse.h"
#include "play/driver/GamePlay.h"
#include "ui/UIManager.h"

namespace {
struct Houses : testing::Test {
    GamePlay play;
    Houses() {
        play.Boot();
        play.Set("level", "2"); // before that nobody asks for anything
        play.Set("fog", "A4");
        play.Wait(1);
        play.DragCell(32, 8, 31, 7); // three bells, and somebody comes
        play.Wait(4);
    }
    // Annika() dereferences what it finds, so this works only once NPC_A has come.
    Ref<OrderPage> Page() { return OrderPage::FindOrder(Annika()); }
    static NPCObject& Annika() { return *NPCObject::TryGetNPC("NPC_A"); }
    static int Juices() { return int(DrawnObject::GetDefObject("RC_I").size()); }
};

TEST_F(Houses, AskAndAreContentOnceForEachOrder) {
    EXPECT_EQ(play.At(31, 7), "NPC_A");
    EXPECT_EQ(play.Value("orders.NPC_A"), "RC_I Init");
    EXPECT_EQ(Page()->GetLessPricesCrystal(), 9);
    play.TapCell(31, 7);
    play.Wait(1);
    play.Tap("UIPanel_Orders/btn_Make");
    play.Wait(1);
    EXPECT_EQ(play.Value("orders.NPC_A"), "RC_I Init") << "the goods are missing";
    EXPECT_FALSE(UIManager::HasUI()) << "the first time he is shown where they grow";
    OrderWarehourse::Push("PR_C5", 4);
    play.TapCell(31, 7);
    play.Wait(1);
    const PixelPoint button = WidgetRoot::Find("UIPanel_Orders/btn_Make")->centre;
    // The place is remembered because the panel may be gone after the first tap. The order costs
    // 3: of 4 goods 1 is left, and the second tap must not pay again.
    for (int taps = 0; taps < 2; ++taps) play.Drag({button});
    EXPECT_EQ(OrderWarehourse::GetMaterialCount("PR_C5"), 1);
    play.Restart();
    EXPECT_EQ(OrderWarehourse::GetMaterialCount("PR_C5"), 1);
    EXPECT_EQ(play.Value("orders.NPC_A"), "RC_I Make");
    EXPECT_EQ(Annika().NPCState(), NPCStateID::Work);
    play.Wait(6);
    EXPECT_EQ(play.Value("orders.NPC_A"), "RC_I Finished");

    // Handed out and forgotten are one: whenever the game ends, there is one of both.
    play.Restart();
    play.TapCell(31, 7);
    play.TapCell(31, 7);
    play.Wait(1);
    EXPECT_EQ(Juices(), 1);
    EXPECT_EQ(Annika().NPCState(), NPCStateID::Relax);
    play.Kill();
    // Page() may be null once the order is handed out. Either the juice was saved (1 + 0) or the
    // order still waits (0 + 1); 0 would be a loss, 2 a gift.
    EXPECT_EQ(Juices() + (Page() && Page()->State() == OrderStateID::Finished), 1);

    // After a while she thinks of something again.
    if (Juices() == 0) play.TapCell(31, 7);
    play.Wait(30);
    EXPECT_EQ(play.Value("orders.NPC_A"), "RC_I Init") << "at level 2 there is but one thing to think of";
}

TEST_F(Houses, KeepWhatFindsNoPlace) {
    OrderWarehourse::Push("PR_C5", 3);
    ASSERT_TRUE(Page()->ToProduct(false));
    play.Wait(6);
    while (!Board::Current()->BoardTooFullFor(1)) DrawnObject::CreateInFreeCell("A2", {.allowLootOrb = false});
    // No cell is free, so the order has to stay Finished and keep its product.
    play.TapCell(31, 7);
    play.Wait(1);
    EXPECT_EQ(Juices(), 0);
    EXPECT_EQ(play.Value("orders.NPC_A"), "RC_I Finished");
}
} // namespace
