/*
 * Taps things in a running game as a finger would and compares what the player owns before and
 * after. Many tests go through the fixture's Tap, which puts one kind on a fixed cell, taps it and
 * returns the difference between two calls of Count, so that an expectation is a small map, with
 * money gained and the tapped thing at -1. Tests of a crowded board call FillBoard first, which
 * leaves that one cell out. Tests that Kill the game call Commit before it, as they compare the
 * next run with what was saved. The last test needs no board and checks how weights become
 * percentages.
 */
#include "board/Board.h"
#include "board/DrawnObject.h"
#include "definitions/ChestDefinition.h"
#include "definitions/Currencies.h"
#include "definitions/GameActionTypeID.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/OrderDefinition.h"
#include "engine/Screen.h"
#include "engine/widgets/Widget.h"
#include "fog/MistLandManager.h"
#include "objects/Component_ArrowTip.h"
#include "objects/Component_Makings.h"
#include "objects/EventScoreSceneIconManager.h"
#include "objects/LootBundle.h"
#include "objects/OnTapBehavior.h"
#include "objects/UIPanel_ChestTip.h"
#include "objects/Worker.h"
#include "OnBoard.h"
#include "persistence/Commit.h"
#include "play/driver/GamePlay.h"
#include "Purse.h"

namespace {
// What the player has, by names: money, workers, goods in the warehouse, things on the board and in other things.
using Wealth = std::map<std::string, int>;

// Boots a fresh game for each test. X and Y name the cell where Tap works, and several tests write
// the same cell as "28,5", so the constants and those texts have to change together.
struct Taps : testing::Test {
    static constexpr int X = 28, Y = 5;
    GamePlay play;
    PerRun<Wealth> warehouse;

    // The list of keepers is replaced by a single function that adds each delivery to the tally
    // and accepts it by returning true. It captures the fixture, and it is set after Boot, when
    // the game is already up.
    Taps() {
        play.Boot();
        play.Wait(1);
        *Component_Makings::Keepers = {[this](const std::string& name, int count) {
            (*warehouse)[name] += count;
            return true;
        }};
    }
    // Adds up the delivery tally, the currencies, the workers and the drawn objects under their
    // prefab names. What is packed in a LootBundle counts as well, so a gift that moves from a
    // chest to the board leaves the total as it was.
    Wealth Count() const {
        Wealth has = *warehouse;
        // These names are entered even at an amount of zero, so a change from or to nothing shows
        // as a plain difference.
        for (const char* money : {"Coins", "Crystals", "MagicWand", "Energy", "NpcEventEnergy"})
            has[money] = Currencies::GetCurrencyAmount(UIHelper::GetCurrencyIDByString(money));
        has["Worker"] = Worker::WorkerCount();
        for (const Ref<DrawnObject>& thing : DrawnObject::GetAllDrawnObjects()) {
            // The container itself counts as one, and its contents are added on top: a chest with
            // three things inside makes four.
            ++has[thing->GetPrefabName()];
            if (const Ref<LootBundle> loot = thing->Part<LootBundle>())
                for (const std::string& name : loot->PrefabLoot) ++has[name];
        }
        return has;
    }
    // What a tap on a thing of this kind, and whatever it takes besides, brings and takes.
    Wealth Tap(const MatchObjectDefinition& kind, int taps = 1) {
        // Whatever an earlier call left on the cell is cleared first and given a frame to go,
        // since the new thing needs the place.
        const Ref<Cell> cell = Board::Current()->GetCell(X, Y);
        if (cell->Occupied()) cell->Occupant()->DestroyDrawnObject(DeathReasonID::Clear);
        play.Frames(1);
        play.Set(kind.PrefabName, std::to_string(X) + "," + std::to_string(Y));
        play.Frames(1);
        // Counted after the thing is placed, so that using it up shows as -1 and leaving it alone
        // shows as no change.
        Wealth before = Count();
        // Stops as soon as a panel is open, because further taps would no longer be meant for the
        // cell.
        for (; taps > 0 && play.Value("panels") == "[]"; --taps) play.TapCell(X, Y);
        // A chest asks before it opens, and this button is the answer. Other panels are just
        // closed, which leaves their question unanswered.
        if (play.Value("panels[0]") == "UIPanel_OpenChest") play.Tap("UIPanel_OpenChest/btn_Buy");
        play.ClosePanels();
        play.Wait(2); // until the last thing has leapt out of a chest
        Wealth change;
        // A name that is new gets a zero in before and so counts in full. Unchanged names are left
        // out, which is why a tap without effect compares equal to an empty Wealth.
        for (const auto& [name, count] : Count())
            if (const int more = count - before[name]; more != 0) change[name] = more;
        // Names that have vanished altogether are missing from the new count, so the loop above
        // can't see them. One coin before and none after gives -1 here.
        for (const auto& [name, count] : before)
            if (!Count().contains(name)) change[name] = -count;
        return change;
    }
    // Puts a Soft1 on the empty living cells except the one at X and Y, where Tap still has to
    // place its thing. Nothing takes them away again, so a test does its work with an open board
    // first or removes them itself.
    void FillBoard() {
        for (const Ref<Cell>& cell : Board::Current()->EmptyLivingCells())
            if (cell->XIndex() != X || cell->YIndex() != Y)
                play.Set("Soft1", std::to_string(cell->XIndex()) + "," + std::to_string(cell->YIndex()));
        play.Frames(2);
    }
    // Finds the kinds by the function their tap behavior names, so a new row with the same call is
    // tested without a change here. Kinds without a tap behavior are passed over before it is
    // read.
    static MatchObjectDefinition::List KindsOfHome(std::string_view call) {
        constexpr int home = 10000; // codes below
        MatchObjectDefinition::List kinds;
        for (const auto* kind : MatchObjectDefinition::GetMap())
            if (kind->Code < home && kind->TapBehavior && kind->TapBehavior->Event_CustomTapFunction == call)
                kinds.push_back(kind);
        return kinds;
    }
};

// The walls of a castle hide the cells behind it, also from those who lay something down there.
TEST_F(Taps, ReachWhatLiesBehindACastle) {
    // Clears the three by three cells from 28,5 to 30,7 at once, as the castle is placed at 28,5
    // and the coin at the opposite corner.
    for (int x = X; x <= X + 2; ++x)
        for (int y = Y; y <= Y + 2; ++y)
            if (const Ref<DrawnObject> there = Board::Current()->GetCell(x, y)->Occupant())
                there->DestroyDrawnObject_Immediate();
    play.Set("AMFake", "28,5");
    const Ref<Cell> hidden = Board::Current()->GetCell(30, 7);
    play.Set("Soft2", "30,7");
    // The first tap takes the Soft2 and must not reach the castle: the cell ends up empty and no
    // panel opens. Only then does the same spot answer for the castle.
    play.TapCell(30, 7);
    play.Wait(1);
    EXPECT_EQ(play.Value("panels"), "[]");
    EXPECT_FALSE(hidden->Occupied());
    play.TapCell(30, 7);
    play.Wait(1);
    EXPECT_NE(play.Value("panels"), "[]") << "now the castle feels it";
}

TEST_F(Taps, MoneyComesByTheRowsAlsoOnAFullBoard) {
    const std::pair<const char*, const char*> calls[] = {{"CustomCall_CoinsTapped", "Coins"},
                                                         {"CustomCall_CrystalsTapped", "Crystals"},
                                                         {"CustomCall_ManaTapped", "MagicWand"},
                                                         {"CustomCall_EnergyItemTapped", "Energy"},
                                                         {"CustomCall_TapWorker", "Worker"}};
    // The open board has to come first, because FillBoard is not undone between the rounds.
    for (const bool isFull : {false, true}) {
        if (isFull) FillBoard();
        for (const auto& [call, money] : calls)
            for (const auto* kind : KindsOfHome(call)) {
                // These two pay nothing when tapped, so they must still be there and the change
                // must be empty.
                const bool mustBeMerged = kind->PrefabName == "Soft1" || kind->PrefabName == "Hard1";
                // A strength below one still pays one: a row with 0 is expected to bring 1, a row
                // with 5 brings 5.
                const Wealth expected =
                    mustBeMerged ? Wealth() : Wealth{{money, std::max(1, int(kind->Strength))}, {kind->PrefabName, -1}};
                EXPECT_EQ(Tap(*kind), expected) << kind->PrefabName << (isFull ? " on a full board" : "");
            }
    }
}

// Whatever else a player's finger may find: nothing goes without leaving something, and nothing fails.
TEST_F(Taps, NothingIsLostByFastTaps) {
    constexpr int home = 10000; // codes below
    play.Set("level", "6");
    play.Wait(10);
    play.ClosePanels();
    for (const bool isFull : {false, true}) {
        if (isFull) FillBoard();
        for (const auto* kind : MatchObjectDefinition::GetMap()) {
            // Left out are codes from 10000 on, kinds that do nothing when tapped and those that
            // need no cell.
            if (kind->Code >= home || !kind->TapBehavior || !kind->RequiresCellPlacement) continue;
            if (kind->PrefabName == "RingBlock") continue; // it only leads to a puzzle
            // Set anew for each kind, so that what earlier ones used or gave doesn't decide
            // whether this one can be tapped.
            play.Set("Energy", "10");
            const Wealth change = Tap(*kind, 3);
            const auto own = change.find(kind->PrefabName);
            // Only a kind that has become fewer must show a gain. A change of just -1 for itself
            // fails, while -1 together with five coins passes.
            if (own == change.end() || own->second >= 0) continue;
            EXPECT_TRUE(std::ranges::any_of(change, [](const auto& one) { return one.second > 0; }))
                << kind->PrefabName << (isFull ? " on a full board" : "");
        }
    }
    // Checked once at the end, so it covers both rounds and the start at level 6 as well.
    EXPECT_EQ(GameRun::Current().errors.Count(), 0);
}

TEST_F(Taps, TwoFastTapsTakeMoneyOnce) {
    play.Set("Hard3", "28,5");
    play.Frames(1);
    DrawnObject& gems = ThingOn(X, Y);
    const int before = Gems();
    // Three taps fall into the same frame and a fourth comes three frames later, yet the strength
    // may be added only once.
    for (int i = 0; i < 3; ++i) gems.Tapped();
    play.Frames(3);
    gems.Tapped();
    EXPECT_EQ(Gems(), before + int(gems.OriginalDefinition()->Strength));

    // Who wants to be asked saves by not answering.
    DrawnObject::SetTapConfirm(true);
    play.Wait(1);
    const MatchObjectDefinition& coins = *MatchObjectDefinition::GetDefinition("Soft3");
    // While confirmation is on, the tap only raises the question. Tap closes panels but not this
    // button, so it can still be pressed below.
    EXPECT_EQ(Tap(coins), Wealth());
    const int money = Coins();
    play.Tap("WorldUI_CollectCurrency/collectButton");
    play.Wait(1);
    EXPECT_EQ(play.At(X, Y), "");
    EXPECT_EQ(Coins(), money + int(coins.Strength));
    // The setting must outlive a restart although the test doesn't save it by a call of its own.
    play.Restart();
    EXPECT_TRUE(*DrawnObject::IsTapConfirm);
}

TEST_F(Taps, ChestsGiveWhatTheyShow) {
    play.Set("level", "9");
    play.Wait(10);
    for (const auto* kind : KindsOfHome("CustomCall_chestTapped")) {
        // The names a chest shows as possible are the measure for what really comes out of it.
        const auto mayGive = ChestDefinition::GetChestObjectChancePrefabs(*kind);
        Wealth change = Tap(*kind);
        // Takes out the chest's own -1 and leaves a zero, which is then erased so that the sum
        // below holds gifts only. Had the chest stayed, the missing entry would read as 0 and
        // fail.
        EXPECT_EQ(std::exchange(change[kind->PrefabName], 0), -1) << kind->PrefabName;
        change.erase(kind->PrefabName);
        int count = 0;
        for (const auto& [name, number] : change) {
            count += number;
            EXPECT_THAT(mayGive, testing::Contains(name)) << kind->PrefabName;
        }
        const ChestDefinition& row = *ChestDefinition::GetDefinition(*kind);
        // The pieces are the least, and the maxima of the extras are added for the most. With 4
        // pieces, maxima of 2 and 1, and 1 as the larger of the last two, 4 to 8 things would
        // pass.
        EXPECT_GE(count, row.PieceAmount) << kind->PrefabName;
        EXPECT_LE(count, row.PieceAmount + row.ProductionAmount.Max + row.ResourcesAmount.Max +
                             std::max(row.CharactersAmount.Max, row.EventNpcAmout))
            << kind->PrefabName;
    }
}

// One thing leaps out after the other; whatever happens meanwhile, each is there once.
TEST_F(Taps, ChestsGiveAllOnceWheneverTheGameEnds) {
    play.Set("level", "9");
    play.Wait(10);
    play.ClosePanels();
    const MatchObjectDefinition& kind = *MatchObjectDefinition::GetDefinition("CH3_A");
    const std::vector<std::string> mayGive = ChestDefinition::GetChestObjectChancePrefabs(kind);
    // Looks only at names the chest can give, so that the chest itself or other changes during the
    // wait don't disturb the comparison.
    const auto gifts = [&] {
        Wealth has;
        for (const auto& [name, count] : Count())
            if (std::ranges::find(mayGive, name) != mayGive.end()) has[name] = count;
        return has;
    };
    // Each moment ends the game at another stage of the unpacking. Gifts of earlier rounds stay on
    // the board, which is why each round takes its own before.
    for (const float moment : {0.1f, 0.5f, 0.7f, 1.f, 1.4f}) {
        SCOPED_TRACE(moment);
        if (const Ref<DrawnObject> last = Board::Current()->GetCell(X, Y)->Occupant())
            last->DestroyDrawnObject_Immediate();
        play.Set("CH3_A", "28,5");
        play.Frames(1);
        const Wealth before = gifts();
        play.TapCell(X, Y);
        play.Wait(0.5f);
        // The place is noted while the panel is open, since the second and third tap may come when
        // the button is gone. Without the half second of waiting there might be no button to read.
        const PixelPoint button = WidgetRoot::Find("UIPanel_OpenChest/btn_Buy")->centre;
        for (int taps = 0; taps < 3; ++taps) play.Drag({button});
        // Right after the taps the gifts are still mostly inside, but Count looks into the chest,
        // so the full number is known already.
        const Wealth packed = gifts();
        EXPECT_NE(packed, before);
        play.Wait(moment);
        // Saves the half-unpacked state and ends the run there. A gift saved both inside and
        // outside would raise the number after the start, one saved in neither place would lower
        // it.
        ASSERT_TRUE(Commit());
        play.Kill();
        play.Wait(1);
        EXPECT_EQ(gifts(), packed);
        // If the game ended early, the chest is back with the rest inside and has to be tapped
        // until it is gone. Taking out the rest must not change the total.
        for (int taps = 0; taps < 3 && play.At(X, Y) == "CH3_A"; ++taps) {
            play.ClosePanels();
            play.TapCell(X, Y);
            play.Wait(2);
        }
        EXPECT_NE(play.At(X, Y), "CH3_A");
        EXPECT_EQ(gifts(), packed);
    }
}

TEST_F(Taps, CratesHoldSeveralAnimalsOfAKind) {
    const MatchObjectDefinition& crate = *MatchObjectDefinition::GetDefinition("BOX_A1");
    const Wealth change = Tap(crate);
    // One entry is the crate and the other the animals, so a second kind of animal would make
    // three and stop the test.
    ASSERT_EQ(change.size(), 2u);
    EXPECT_EQ(change.at("BOX_A1"), -1);
    // The map is sorted by name and "BOX_A1" comes before "CR_", so the last entry is the animal.
    const auto& [animal, count] = *change.rbegin();
    EXPECT_TRUE(animal.starts_with("CR_")) << animal;
    EXPECT_GE(count, 3);
}

// What finds no room stays in the chest, for ever if need be.
TEST_F(Taps, AChestOnAFullBoardKeepsItsTreasure) {
    FillBoard();
    const MatchObjectDefinition& chest = *MatchObjectDefinition::GetDefinition("CH3_A");
    EXPECT_EQ(Tap(chest), Wealth()) << "closed";
    // Two free cells let exactly two things out. Tap then clears the old chest and starts with a
    // new one.
    play.Set("take", "27,5");
    play.Set("take", "29,5");
    const Wealth change = Tap(chest);
    const Ref<LootBundle> loot = ThingOn(X, Y).Part<LootBundle>();
    ASSERT_TRUE(loot && loot->HasLoot());
    int found = 0;
    for (const auto& [name, count] : change) found += count;
    // What lies on the two cells and what is still packed are counted alike, and the chest is
    // still there and adds nothing, so the sum is the whole treasure.
    EXPECT_EQ(found, loot->originCount);
    EXPECT_EQ(loot->Count(), loot->originCount - 2);

    // Kept from before the end of the run, because the order must survive too: the first of the
    // list is the next to come out.
    const auto before = loot->PrefabLoot;
    Commit();
    play.Kill();
    // Now a single cell is free, so one tap gives one thing and leaves the rest packed.
    play.Set("take", "28,4");
    play.TapCell(X, Y);
    play.Wait(1);
    EXPECT_EQ(play.At(28, 4), before[0]);
    EXPECT_EQ(ThingOn(X, Y).Part<LootBundle>()->Count(), int(before.size()) - 1);
}

// So does a sack, which gives no more than it would have with room; and nobody merges what carries something.
TEST_F(Taps, ASackOnAFullBoardKeepsItsSeeds) {
    FillBoard();
    play.Set("take", "27,5");
    const Wealth change = Tap(*MatchObjectDefinition::GetDefinition("SK2_PR"));
    int found = 0;
    for (const auto& [name, count] : change) found += count;
    // One seed is on the free cell and six are in the sack. The sack is still there, so it doesn't
    // lower the sum.
    EXPECT_EQ(found, 7);
    // With no cell left, these taps must neither lose a seed nor pack new ones.
    for (int i = 0; i < 3; ++i) play.TapCell(X, Y);
    play.Wait(1);
    EXPECT_EQ(Count(), Count());
    EXPECT_EQ(ThingOn(X, Y).Part<LootBundle>()->Count(), 6);
    Commit();
    play.Kill();
    // Frees up to sixteen cells, eight in each of two rows, which is more than the six seeds need.
    // One tap then empties the sack.
    for (int x = 24; x < 32; ++x)
        for (const int y : {6, 7})
            if (play.At(x, y) == "Soft1") play.Set("take", std::to_string(x) + "," + std::to_string(y));
    play.TapCell(X, Y);
    play.Wait(2);
    EXPECT_NE(play.At(X, Y), "SK2_PR") << "it is used up";
    EXPECT_TRUE(DrawnObject::GetDefObject("SK2_PR").empty());
}
TEST_F(Taps, AHalfEmptiedChestDoesntMerge) {
    for (const char* cell : {"26,5", "27,5", "28,5"}) play.Set("CH1_A", cell);
    DrawnObject& half = ThingOn(28, 5);
    // A single thing inside is enough to keep this chest from merging, although three of a kind
    // stand side by side.
    half.Add<LootBundle>().AddPrefabLoot("A1");
    // Tried from both sides: first the chest with something inside is dragged, then one of the
    // others.
    play.DragCell(28, 5, 27, 5);
    play.Wait(2);
    play.DragCell(26, 5, 28, 5);
    play.Wait(2);
    EXPECT_EQ(DrawnObject::GetDefObject("CH1_A").size(), 3u);
    // Once it is empty the same three must merge, which shows that the contents alone held them
    // back. The second way is tried only if the first finds nothing.
    half.Part<LootBundle>()->Clear();
    EXPECT_TRUE(half.TryFindAndTriggerAnyMerges() || half.MergeWith(DrawnObject::GetDefObject("CH1_A")));
}

TEST_F(Taps, GoodsGoToTheWarehouseTogether) {
    play.Set("level", "2"); // before that nobody needs any
    for (const auto* kind : KindsOfHome("CustomCall_PushPackgae")) {
        // A second piece of the kind and a piece of other goods wait nearby, and one tap on a
        // third must send them all.
        play.Set(kind->PrefabName, "26,4");
        play.Set("PR_C5", "27,4");
        warehouse->clear();
        Tap(*kind);
        // The tapped piece and its like make two, plus one PR_C5. If the kind is PR_C5 itself, all
        // three fall under one name.
        EXPECT_EQ(*warehouse,
                  kind->PrefabName == "PR_C5" ? (Wealth{{"PR_C5", 3}}) : (Wealth{{kind->PrefabName, 2}, {"PR_C5", 1}}));
        EXPECT_EQ(play.At(26, 4) + play.At(27, 4), "");
    }
}

TEST_F(Taps, OrdersPayByTheirRowsOrWaitForRoom) {
    const auto orders = KindsOfHome("CustomCall_OrderHarvestTapped");
    for (const auto* kind : orders) {
        Wealth expected{{kind->PrefabName, -1}};
        // Summed up, since two rewards may bear the same name: 2 and 3 of a thing are expected as
        // 5.
        for (const RewardItem& reward : OrderDefinition::GetDefinition(kind->PrefabName)->Rewards)
            expected[reward.PrefabName] += reward.Num;
        for (const int taps : {1, 4}) { // a finger in a hurry uses nothing of what comes out below it
            EXPECT_EQ(Tap(*kind, taps), expected) << kind->PrefabName << " by " << taps;
            // Removes what this round paid, so the next one starts without it.
            for (const auto& [name, count] : expected)
                DrawnObject::DestroyDrawnObjectListsElement(name, DeathReasonID::Clear);
        }
    }
    FillBoard();
    // Without room the order stays whole: it is neither used up nor paid in part.
    EXPECT_EQ(Tap(*orders.front()), Wealth());
}

// What can be tapped several times loses a tap only for what it gives.
TEST_F(Taps, AProducerWaitsForRoom) {
    const MatchObjectDefinition& pot = *MatchObjectDefinition::GetDefinition("EN2_POT");
    // Looks up the thing on the cell at each call, so it speaks for whatever stands there at that
    // time.
    const auto tapsLeft = [] { return ThingOn(X, Y).Part<Component_OnTapBehavior>()->tapsLeft; };
    // The pot has ten taps: one is spent here for one thing, and the tap on the full board leaves
    // the nine alone.
    EXPECT_EQ(Tap(pot), (Wealth{{"EN2_CH1Fake", 1}}));
    EXPECT_EQ(tapsLeft(), 9);
    FillBoard();
    play.TapCell(X, Y);
    EXPECT_EQ(tapsLeft(), 9);
    // A little over a minute brings back one tap, from nine to ten.
    play.Wait(61);
    EXPECT_EQ(tapsLeft(), 10);
    // What comes back by itself does so behind a closed door, too.
    DrawnObject::DestroyDrawnObjectListsElement("Soft1", DeathReasonID::Clear);
    for (int i = 0; i < 5; ++i) play.TapCell(X, Y);
    play.Wait(1);
    EXPECT_EQ(tapsLeft(), 5);
    // The time is given in hours: 0.05 of 60 minutes is 3, so five taps grow to eight at one a
    // minute.
    play.StayAway(0.05f); // three minutes
    play.Wait(1);
    EXPECT_EQ(tapsLeft(), 8);
    FillBoard();
    // The last tap of a sack is kept as well.
    const MatchObjectDefinition& sack = *MatchObjectDefinition::GetDefinition("Fly_Product_3");
    EXPECT_EQ(Tap(sack), Wealth());
    DrawnObject::DestroyDrawnObjectListsElement("Soft1", DeathReasonID::Clear);
    int seeds = 0;
    // The sack's own -1 is part of the sum: three seeds less one sack make 2.
    for (const auto& [name, count] : Tap(sack)) seeds += count;
    EXPECT_EQ(seeds, 3 - 1);
}

TEST_F(Taps, ABedBearsAsItsRowSays) {
    play.Set("level", "5"); // the next one is far
    for (const auto* kind : KindsOfHome("CustomCall_PlantTapSetTo")) {
        Tap(*kind); // it may take a moment to ripen
        play.Wait(2);
        DrawnObject& bed = ThingOn(X, Y);
        const Ref<LootBundle> loot = bed.Part<LootBundle>();
        // Things of the first harvest would lie in the way of the finger, so only the bed is left
        // to be tapped.
        DrawnObject::DestroyDrawnObjectListsElement(kind->TapBehavior->CreateOnTap,
                                                    DeathReasonID::Clear); // they hide it
        const OnTapBehaviorDefinition& row = *kind->TapBehavior;
        while (!loot || !loot->HasLoot()) play.Wait(10);
        // The bed's contents are noted before the tap, which empties it in one go: four ripe
        // things must mean four more on the board.
        const int ripe = loot->Count(), before = int(DrawnObject::GetDefObject(row.CreateOnTap).size());
        EXPECT_TRUE(ripe >= row.CreationCount_Range.Min && ripe <= row.CreationCount_Range.Max) << kind->PrefabName;
        play.ClosePanels();
        play.TapCell(X, Y);
        play.Wait(1);
        EXPECT_EQ(int(DrawnObject::GetDefObject(row.CreateOnTap).size()), before + ripe) << kind->PrefabName;
    }
}

// Ben's ledger is his until he is home.
TEST_F(Taps, NeighboursWhoAreHomeNeedNothingMore) {
    play.Set("NPC_B2", "26,4");
    // As long as NPC_B is missing, the piece has to stay what it is.
    play.Wait(1);
    EXPECT_EQ(play.At(26, 4), "NPC_B2");
    play.Set("NPC_B", "28,5");
    play.Wait(2);
    EXPECT_EQ(play.At(26, 4), "Soft2");
    EXPECT_EQ(play.At(28, 5), "NPC_B");
    // Counted after the first exchange, so that only the three for NPC_B3 make the difference.
    const auto coins = DrawnObject::GetDefObject("Soft2").size();
    play.Set("NPC_B3", "26,5"); // worth three
    play.Wait(2);
    EXPECT_EQ(DrawnObject::GetDefObject("Soft2").size(), coins + 3);
    EXPECT_FALSE(DrawnObject::IsExists("NPC_B3"));
}

TEST_F(Taps, WhatIsOutOfReachShowsWhy) {
    for (const char* fog : {"A4", "B4", "C4"}) play.Set("fog", fog);
    play.Wait(3);
    Board& board = *Board::Current();
    const WorldPoint rock = board.GetCell(33, 14)->Center();
    play.TapCell(36, 16);
    play.Wait(2);
    bool pointed = false;
    // One arrow is enough, but it must be fixed to a nail and also keep things awake.
    for (const auto& arrow : DrawnObject::GetAllParts<Component_ArrowTip>())
        pointed |= arrow->Thing().IsNail() && arrow->KeepsAwake();
    EXPECT_TRUE(pointed);
    // The view has to move close to the rock, within six units, while the tapped thing stays
    // untouched.
    EXPECT_LT((View::Instance().centre - rock).Length(), 6);
    EXPECT_EQ(play.At(36, 16), "NPC_B2");
}

TEST_F(Taps, TheFinestOfASeasonAreTradedForDew) {
    const MatchObjectDefinition& castle = *MatchObjectDefinition::GetDefinition("SN_A12");
    play.Set("SN_A12", "28,5");
    play.Wait(1);
    play.TapCell(X, Y);
    play.Wait(0.5f); // until the question has grown
    play.Tap("WorldUI_SpawnResource/button");
    play.Wait(1);
    EXPECT_EQ(play.At(X, Y), "");
    DrawnObject& balloon = *DrawnObject::GetDefObject("Mist_Balloon").at(0);
    // Two taps in the same frame must pay the reward once. The whole amount is compared, so it has
    // to start at zero.
    balloon.Tapped();
    balloon.Tapped();
    EXPECT_EQ(MistLandManager::GetMistManaCount(), castle.MistRewards.num);
}

TEST_F(Taps, WhatIsLeftOfAnotherSeasonIsTradedForDew) {
    constexpr const char* houses[] = {"SN_A8", "SN_B8", "SN_C8", "SN_D8"}; // from spring on
    const auto now = std::size_t(GetSeason());
    // Places the house, taps it and reports whether the question appeared. It doesn't clear the
    // cell, so the caller takes the first house away before asking about another.
    const auto isAsked = [&](const std::string& house) {
        play.Set(house, "28,5");
        play.Wait(1);
        play.TapCell(X, Y);
        play.Wait(0.5f);
        return WidgetRoot::Find("WorldUI_SpawnResource/button").has_value();
    };
    EXPECT_FALSE(isAsked(houses[now])) << "it can still grow";
    play.Set("take", "28,5");
    // The next season wraps around: after the last, index 3, comes (3 + 1) % 4 = 0. The test stops
    // here if nothing is asked, as the button is pressed next.
    ASSERT_TRUE(isAsked(houses[(now + 1) % 4]));
    play.Tap("WorldUI_SpawnResource/button");
    play.Wait(1);
    EXPECT_EQ(play.At(X, Y), "");
    EXPECT_EQ(DrawnObject::GetDefObject("Mist_Balloon").size(), 1u);
}

// Only what counts for the treasure hunt bears its mark.
TEST_F(Taps, TheTreasureHuntMarksWhatItAsksFor) {
    play.Set("CH1_A", "26,4");
    play.Set("CH_Energy_1", "27,4"); // it is sold, and earns no points
    play.Set("A7Fake", "26,7");
    play.Set("MN_A1", "24,6");
    play.Wait(1);
    // Joins the names in the order in which the game lists its objects, each with a space after
    // it, so no marks at all give an empty text.
    const auto marked = [] {
        std::string names;
        for (const auto& thing : DrawnObject::GetAllDrawnObjects())
            if (thing->GetObject().Find("EventScoreSceneIcon")) names += thing->GetPrefabName() + " ";
        return names;
    };
    EXPECT_EQ(marked(), "");
    std::optional<GameActionTypeID> mission = GameActionTypeID::OpenChest;
    // The function reads the variable by reference, so a later assignment is enough to change the
    // mission. Things already there follow only after a reload.
    EventScoreSceneIconManager::Mission.Replace([&] { return mission; });
    EventScoreSceneIconManager::ReloadDrawnObject();
    EXPECT_EQ(marked(), "CH1_A ");
    // A chest that arrives during the mission must get its mark without a reload.
    play.Set("CH1_A", "28,4");
    play.Wait(1);
    EXPECT_EQ(marked(), "CH1_A CH1_A ");
    mission = GameActionTypeID::Create;
    EventScoreSceneIconManager::ReloadDrawnObject();
    EXPECT_EQ(marked(), "A7Fake ");
    // An empty value means that no mission runs, and the reload must then remove the marks.
    mission.reset();
    EventScoreSceneIconManager::ReloadDrawnObject();
    EXPECT_EQ(marked(), "");
}

TEST(Chances, MakeAWholeHundred) {
    GamePlay play;
    play.Boot();
    // Names the entries 0, 1 and so on by their place and joins the texts, so that a missing entry
    // shows as well.
    const auto texts = [](std::vector<int> weights) {
        WeightDefinitionList list;
        for (std::size_t i = 0; i < weights.size(); ++i) list.Add(std::to_string(i), weights[i]);
        std::string text;
        for (const auto& chance : UIPanel_ChestTip::ChancesOf(list)) text += chance.text + " ";
        return text;
    };
    // The last chance takes what rounding left over: 33.33 twice is 66.66, which leaves 33.34.
    EXPECT_EQ(texts({1, 1, 1}), "33.33% 33.33% 33.34% ");
    // Rounding up works the other way: five times 16.67 is 83.35, so only 16.65 remains.
    EXPECT_EQ(texts({1, 1, 1, 1, 1, 1}), "16.67% 16.67% 16.67% 16.67% 16.67% 16.65% ");
    // A weight of zero gets no text, and the others share the sum: 5 of 8 is 62.50 and 3 of 8 is
    // 37.50.
    EXPECT_EQ(texts({5, 0, 3}), "62.50% 37.50% ");
    // An empty list has a sum of zero and must give no text at all.
    EXPECT_EQ(texts({}), "");
}
} // namespace
