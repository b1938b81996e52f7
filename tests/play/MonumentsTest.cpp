/*
 * Plays castles and mines from the first house or load to their last level, with one worker at
 * home and none in the event area. A castle eats houses, is collected from for energy, and then
 * rests; a mine is worked load by load, then waits to be built anew or larger. Tests place pieces
 * by cell, act by tap, drag or direct call, and look the part up again by its cell after a
 * restart.
 */
#include "board/Board.h"
#include "board/CameraManager.h"
#include "board/CollectVFX.h"
#include "board/DrawnObject.h"
#include "definitions/Currencies.h"
#include "definitions/GameActionHandler.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/PieceDefinitions.h"
#include "objects/CastleObject.h"
#include "objects/LootBundle.h"
#include "objects/MineObject.h"
#include "objects/Worker.h"
#include "OnBoard.h"
#include "persistence/ObjectRecord.h"
#include "play/driver/GamePlay.h"
#include "Purse.h"
#include "ui/UIManager.h"

namespace {
// Castles and mines.
struct Monuments : testing::Test {
    GamePlay play;
    // Collecting from castles and mines at home takes a worker, so one must be there before a test
    // begins.
    Monuments() {
        play.Boot();
        Worker::AddWorkers();
    }
    // The cell must hold a thing with this part, as the result is dereferenced unchecked. A
    // reference may be kept while the game runs on, but after Restart or Kill it has to be fetched
    // again.
    template <class Part> static Part& At(int x, int y) { return *ThingOn(x, y).Part<Part>(); }
    // Open panels are closed first so that the tap reaches the board. The button appears over the
    // tapped thing a little later, hence the wait before it is pressed.
    void Answer(int x, int y, const std::string& button) {
        play.ClosePanels();
        play.TapCell(x, y);
        play.Wait(0.5f);
        play.Tap(button);
    }
};

TEST_F(Monuments, CastlesGrowByWhatTheyEat) {
    play.Set("AM", "28,4");
    play.Wait(1);
    CastleObject& castle = At<CastleObject>(28, 4);
    const int most = castle.GetNextExp();
    struct Meal {
        int exp, level, left;
    };
    // What is too much for one level counts for the next. If the first level takes 30, then 25
    // leaves level 1 with 25, 10 more gives level 2 with 5 left, and 40 more gives level 3, again
    // with 5. The second level thus takes four thirds of the first, which comes out even if the
    // first can be divided by three.
    for (const auto& [exp, level, left] : {Meal{most - 5, 1, most - 5}, {10, 2, 5}, {most / 3 * 4, 3, 5}}) {
        castle.AddExp(exp);
        EXPECT_EQ(castle.CurentLevel(), level);
        EXPECT_EQ(castle.GetExp(), left);
    }
    // Level 5 is the last, and what is left over there is dropped rather than kept.
    castle.AddExp(1000000);
    EXPECT_EQ(castle.CurentLevel(), 5);
    EXPECT_EQ(castle.GetExp(), 0);
    EXPECT_EQ(castle.StarFillAmount(), 0);

    // One that can't grow any more leaves a house to the next, or standing.
    play.Set("A7", "31,4");
    play.TapCell(31, 4);
    play.Wait(1);
    EXPECT_EQ(play.At(31, 4), "A7");
    // This castle is farther from the house than the full one, yet the same tap must now feed it,
    // because it can still grow.
    play.Set("AM", "24,4");
    play.Wait(1);
    play.TapCell(31, 4);
    play.Wait(1);
    EXPECT_EQ(play.At(31, 4), "");
    EXPECT_GT(At<CastleObject>(24, 4).GetExp(), 0);
}

TEST_F(Monuments, TheViewGoesToACastleThatHasSomething) {
    play.Set("AM", "28,4");
    play.Wait(1);
    play.ClosePanels();
    int asked = 0;
    CastleObject::OnAsk->Connect([&](CastleObject&) { ++asked; });
    CastleObject::CheckCastleToCollect();
    play.Wait(5);
    EXPECT_EQ(asked, 1);
    EXPECT_NEAR(CameraManager::Zoom(), 4.8f, 0.01f);
}

TEST_F(Monuments, HousesThatNoCastleTakesAnyMoreAreTraded) {
    // Taps the house and tells whether a trade is offered. The tap may itself feed a castle that
    // still grows, so it is asked only when there is none yet or when the castle is full.
    const auto isAsked = [&] {
        play.TapCell(31, 4);
        play.Wait(0.5f);
        return WidgetRoot::Find("WorldUI_SpawnResource/button").has_value();
    };
    play.Set("A7", "31,4");
    play.Wait(1);
    EXPECT_FALSE(isAsked()) << "its castle isn't built yet";
    play.Set("AM", "28,4");
    play.Wait(1);
    At<CastleObject>(28, 4).AddExp(1000000);
    ASSERT_TRUE(isAsked());
    play.Tap("WorldUI_SpawnResource/button");
    play.Wait(1);
    EXPECT_EQ(play.At(31, 4), "Soft5");
}

TEST_F(Monuments, WhatACastleEatsShinesWhileOneWantsIt) {
    play.Set("A7", "31,4");
    play.Wait(1);
    const auto shine = ThingOn(31, 4).GetObject().Get<Component_CollectVFX>();
    EXPECT_EQ(shine->Now().light, 0);
    play.Set("AM", "28,4");
    float light = 0;
    // The light comes and goes, so a single look could fall into a dark moment. The brightest of
    // nine seconds is taken instead.
    for (int i = 0; i < 90; ++i) { // now and then
        play.Wait(0.1f);
        light = std::max(light, shine->Now().light);
    }
    EXPECT_GT(light, 0);
}

TEST_F(Monuments, CastlesAreFedByHandAndByTapsAndGiveWhatTheyHave) {
    play.Set("AM", "28,4");
    play.Set("BM", "24,4");
    for (const char* cell : {"31,4", "31,5"}) play.Set("A7", cell);
    play.Set("B7", "24,6");
    play.Wait(1);
    play.DragCell(31, 4, 28, 4);
    play.Wait(1);
    play.Kill();
    // The kill may fall before or after the meal was saved. Both are fine, but a house that is
    // gone without experience, or eaten and still there, is not.
    EXPECT_EQ(At<CastleObject>(28, 4).GetExp() > 0, play.At(31, 4).empty()) << "either eaten, or still there";
    play.Restart();
    // Feeds the first house again if the kill brought it back, so that the count below starts from
    // one eaten house either way.
    while (!play.At(31, 4).empty()) {
        play.DragCell(31, 4, 28, 4);
        play.Wait(1);
    }
    play.Set("A7", "31,4");
    play.DragCell(31, 5, 28, 4);
    play.TapCell(31, 4); // twice in the same moment
    play.TapCell(31, 4);
    play.Wait(2);
    // Three houses make exactly one level. If the double tap counted twice there would be a fourth
    // meal, and some experience would be left over.
    EXPECT_EQ(At<CastleObject>(28, 4).CurentLevel(), 2);
    EXPECT_EQ(At<CastleObject>(28, 4).GetExp(), 0);
    EXPECT_EQ(play.At(24, 6), "B7") << "of another family";

    const int energy = Energy(), price = At<CastleObject>(28, 4).GetPieceDefinition()->Price.num;
    Answer(28, 4, "WorldUI_CastleCollect/FreeButton");
    play.Wait(1);
    play.TapCell(28, 4);
    play.Restart();
    // The worker is still busy after the restart, so the work goes on from where it was. The
    // energy must be paid once, in spite of the extra tap before it.
    EXPECT_EQ(play.Value("workers"), "0/1");
    play.Wait(4);
    EXPECT_EQ(Energy(), energy - price);
    EXPECT_TRUE(At<CastleObject>(28, 4).HasLoot());
    play.TapCell(28, 4);
    play.Wait(1);
    EXPECT_FALSE(At<CastleObject>(28, 4).HasLoot());
    EXPECT_FALSE(At<CastleObject>(28, 4).IsCollect());
    play.Restart();
    // Taking the loot starts a rest of about forty minutes, which has to go on across the restart
    // rather than begin anew or be forgotten.
    EXPECT_NEAR(At<CastleObject>(28, 4).rest.SecondsLeft(), 2398, 3);

    play.TapCell(28, 4);
    play.Wait(1);
    play.Set("Gems", "100");
    play.Tap("UIPanel_Castle/btn_Func");
    play.Wait(1);
    EXPECT_TRUE(At<CastleObject>(28, 4).IsCollect());
    // Ending the rest early costs 27 gems here. The castle is ready at once and its panel closes
    // by itself.
    EXPECT_EQ(Gems(), 73);
    EXPECT_FALSE(UIManager::HasUI());
}

TEST_F(Monuments, MinesAreWorkedOutAndBuiltAnewUntilTheyAreLarger) {
    std::map<GameActionTypeID, int> done;
    GameActionHandler::OnAction->Connect([&](const GameAction& action) { ++done[action.type]; });
    play.Set("MN_A1", "24,4");
    play.Wait(1);
    Answer(24, 4, "WorldUI_MineCollect/FreeButton");
    play.Wait(4);
    EXPECT_EQ(done[GameActionTypeID::UseMine], 1);
    EXPECT_EQ(done[GameActionTypeID::UseWorker], 1);
    // The mine that was just worked is taken away, so that the loads below are counted from zero
    // on a fresh one.
    play.Set("take", "24,4");
    play.Set("MN_A1", "24,4");
    play.Wait(1);
    for (int round = 1; round <= 3; ++round) {
        for (int load = 1; load <= 3; ++load) {
            // Energy is set anew for each load, so every one must leave 75 of 80, also the second,
            // where the game restarts while the worker is at it.
            play.Set("Energy", "80");
            Answer(24, 4, "WorldUI_MineCollect/FreeButton");
            play.Wait(1);
            if (load == 2) play.Restart();
            play.TapCell(24, 4);
            play.Wait(3);
            EXPECT_EQ(Energy(), 75);
            EXPECT_EQ(At<MineObject>(24, 4).CurentSize(), load);
            EXPECT_TRUE(At<MineObject>(24, 4).HasLoot());
            // Its treasures have a place each time.
            At<MineObject>(24, 4).Thing().Part<LootBundle>()->Clear();
            // The treasures were removed directly and not picked up by the player, so the mine is
            // told here that its loot is gone.
            At<MineObject>(24, 4).LootTaken();
            play.Wait(2);
        }
        if (round == 1) play.Restart();
        play.Wait(2);
        ASSERT_TRUE(At<MineObject>(24, 4).IsWaiting());
        // Three loads use a mine up. The first two times the same mine comes again, and the third
        // time the larger one.
        EXPECT_EQ(At<MineObject>(24, 4).WhatComes().PrefabName, round == 3 ? "MN_A2" : "MN_A1");
        Answer(24, 4, "WorldUI_BuildDelayModal/sendButton");
        play.Wait(1);
        // Read before the game ends, because the mine has to be looked up again afterwards.
        const auto seconds = float(At<MineObject>(24, 4).job.Seconds());
        round == 2 ? play.Kill() : play.Restart();
        // The kill can lose the order to build, and then it is given once more. The wait below
        // lasts the full building time, so it is long enough in both cases.
        if (round == 2 && !At<MineObject>(24, 4).job.Running()) Answer(24, 4, "WorldUI_BuildDelayModal/sendButton");
        play.Wait(seconds + 3);
    }
    EXPECT_EQ(play.At(24, 4), "MN_A2");
    EXPECT_EQ(play.Value("workers"), "1/1");
}

// There are no workers there: it takes energy and time.
TEST_F(Monuments, MinesOfEventsAreWorkedAndBuiltByThemselves) {
    play.Set("area", "Level_Event_Tiger");
    play.Wait(2);
    const Ref<DrawnObject> thing = DrawnObject::CreateInFreeCell("ETM1", {});
    ASSERT_TRUE(thing);
    play.Wait(1);
    MineObject& mine = *thing->Part<MineObject>();
    // The mine is worked by direct calls until its size is reached, with no widget and no worker.
    // All loads together cost 48 of the 75 event energy.
    for (int load = 0; load < mine.GetPieceMineDefinition()->Size; ++load) {
        mine.ClickToCollect();
        play.Wait(4);
        thing->Part<LootBundle>()->Clear();
        mine.LootTaken();
    }
    EXPECT_EQ(Currencies::GetCurrencyAmount(CurrencyID::EventEnergy), 75 - 8 * 6);
    play.Wait(2);
    ASSERT_TRUE(mine.IsWaiting());
    mine.Send();
    play.Wait(303);
    EXPECT_FALSE(mine.CanLoop()) << "for ever";
    EXPECT_EQ(mine.StarFillAmount(), 0);
}
} // namespace
