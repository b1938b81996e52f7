/*
 * Runs RingGame without the rest of the game, frame by frame, with fingers that the tests make up.
 * The fixture notes each moment that the game reports, and the tests compare these with the angles
 * of the rings and the parts that are left. RingSolver finds the drags where a level has to be
 * played, while the other tests place the finger by geometry.
 */
#include "engine/Run.h"
#include "play/driver/RingSolver.h"

using namespace RingButtonGame;
using Moment = RingGame::Moment;

namespace {
// The notes in told outlast a game. A test that begins several, or counts from a later point, has
// to clear them itself.
struct Rings : testing::Test {
    GameRun run;
    std::vector<Moment> told;
    Vec2 toldAt; // the last one

    // The callback writes into the fixture and not into the game, so it stays good when the game
    // is returned.
    RingGame Begin(int level) {
        RingGame game(*Map::Find(level));
        game.onMoment = [this](Moment moment, Vec2 at) {
            told.push_back(moment);
            toldAt = at;
        };
        return game;
    }
    // Sixty frames make a second. The finger has begun in the first frame only, or each frame
    // would count as a new touch.
    static void Step(RingGame& game, int frames, RingGame::Finger finger = {}) {
        for (; frames > 0; --frames) {
            game.Update(1 / 60.f, finger);
            finger.began = false;
        }
    }
    // Two frames to press, eight for each leg, two at the end and one without a finger to let go.
    // A way of two points takes 13 frames.
    static void Drag(RingGame& game, const std::vector<Vec2>& way) {
        Step(game, 2, {way[0], true, true});
        for (std::size_t i = 1; i < way.size(); ++i)
            for (int k = 1; k <= 8; ++k) Step(game, 1, {way[i - 1] + (way[i] - way[i - 1]) * (float(k) / 8), true});
        Step(game, 2, {way.back(), true});
        Step(game, 1);
    }
    int Count(Moment moment) const { return int(std::ranges::count(told, moment)); }
    // The name has to be one of the level's, since the result of the search is used unchecked. The
    // reference follows the ring as the game goes on.
    static const RingGame::RotateControl& Ring(const RingGame& game, std::string_view name) {
        return *std::ranges::find_if(game.Pieces(), [&](const auto& piece) { return piece.piece->Name == name; });
    }
};
} // namespace

TEST_F(Rings, EveryLevelIsSolvedByTurningRings) {
    for (int level = 1; level <= Map::Levels; ++level) {
        SCOPED_TRACE("level " + std::to_string(level));
        ASSERT_TRUE(Map::Find(level));
        told.clear();
        RingGame game = Begin(level);
        RingSolver solver;
        Step(game, 30);
        EXPECT_EQ(game.PartsLeft(), Map::Find(level)->Parts()) << "nothing falls by itself";
        // The limit ends the test with a failure where the solver gets nowhere.
        for (int drags = 0; game.PartsLeft() > 0 && drags < 60; ++drags) {
            const std::vector<Vec2> way = solver.Next(game);
            // An empty way means that there is nothing to drag now, and the five seconds below go
            // by without a touch.
            if (!way.empty()) Drag(game, way);
            Step(game, 300);
        }
        EXPECT_EQ(game.PartsLeft(), 0);
        // Each part is told once as it leaves, with a reward or without.
        EXPECT_EQ(Count(Moment::Left) + Count(Moment::RewardLeft), Map::Find(level)->Parts());
    }
}

TEST_F(Rings, FingersAreFeltWhileTheyMayBe) {
    RingGame game = Begin(1);
    RingSolver solver;
    game.DisableTouch();
    // The same drag that a level is solved with, so only the lock on touches can be why nothing is
    // held.
    Drag(game, solver.Next(game));
    EXPECT_EQ(Count(Moment::Held), 0);
    game.EnableTouch();
    for (int drags = 0; game.PartsLeft() > 0 && drags < 20; ++drags) {
        const std::vector<Vec2> way = solver.Next(game);
        if (!way.empty()) Drag(game, way);
        Step(game, 300);
    }
    EXPECT_EQ(game.GetScore(), int(Map::Find(1)->rewards.size()));
}

TEST_F(Rings, WhatOthersHangOnOnlyShakes) {
    RingGame game = Begin(1);
    const auto& anchor = Ring(game, "A");
    const float before = anchor.angle;
    // A point straight above the middle, 1.25 away, where the ring can be gripped.
    const Vec2 on = anchor.position + Vec2{0, 1.25f};
    Step(game, 4, {on, true, true});
    EXPECT_NE(anchor.angle, before);
    Step(game, 60, {on + Vec2{1, -1}, true});
    // Compared exactly: the ring has to come back to its old angle and not just near it, even with
    // the finger still down and moved aside.
    EXPECT_EQ(anchor.angle, before);
    EXPECT_EQ(told, std::vector{Moment::Locked});
}

// Level 6: ring B has a knob of its own, which can't pass the one that it hangs on.
TEST_F(Rings, AKnobStopsAtAnother) {
    // Which way ends at the knob depends on the level's layout, so both are tried and one that
    // ends in a fall is passed over.
    for (const float direction : {-1.f, 1.f}) {
        told.clear();
        RingGame game = Begin(6);
        const auto& ring = Ring(game, "B");
        const float before = ring.angle;
        // Taken before the first touch, because the limits count from the angle at the start.
        const auto room = game.RoomOf(ring);
        float angle = 90;
        // Puts the finger on a circle around the ring, beginning at the top with 90 degrees.
        const auto finger = [&](bool began = false) {
            const float turned = angle * std::numbers::pi_v<float> / 180;
            return RingGame::Finger{ring.position + Vec2{std::cos(turned), std::sin(turned)} * 1.25f, true, began};
        };
        Step(game, 1, finger(true));
        for (int i = 0; i < 200 && !ring.IsFalling() && Count(Moment::Struck) == 0; ++i) {
            angle += direction * 4;
            const float last = ring.angle;
            Step(game, 1, finger());
            // The remainder keeps a step over the full turn small: from 359 to 3 is 4 degrees and
            // not -356.
            EXPECT_LE(std::abs(std::remainder(ring.angle - last, 360.f)), Tuning::Now().RotateSpeed + 0.01f);
        }
        if (ring.IsFalling()) continue; // its gap came first
        // The knob of A sits at the top of its ring, one Radius above the middle.
        const Vec2 hook = Ring(game, "A").position + Vec2{0, Tuning::Now().Radius};
        EXPECT_LT((toldAt - hook).Length(), 0.05f) << "that is where it is marked";
        const float limit = direction < 0 ? room.right : room.left;
        EXPECT_NEAR(std::remainder(ring.angle - before - limit, 360.f), 0, 0.01f);
        // It turns at once when the finger goes back.
        angle -= direction * 8;
        // The finger may have gone on past the stop, yet the ring must be 8 degrees back from its
        // limit and not wait until the finger is there again.
        Step(game, 4, finger());
        EXPECT_NEAR(std::remainder(ring.angle - before - limit + direction * 8, 360.f), 0, 0.1f);
        return;
    }
    FAIL() << "no way ends at a knob";
}

// A quick finger comes first, and the ring follows; also where its angle begins anew.
TEST_F(Rings, FollowTheFinger) {
    RingGame game = Begin(1);
    const auto& ring = Ring(game, "B"); // at 110, free at 225
    const float start = ring.angle;
    // The two points lie 0.2 above and below the line to the left, where the angle jumps from 180
    // to -180. Seen from the middle they are 2 * atan(0.2 / 1.25) = 18.18 degrees apart.
    Step(game, 1, {ring.position + Vec2{-1.25f, 0.2f}, true, true});
    const RingGame::Finger across{ring.position + Vec2{-1.25f, -0.2f}, true};
    Step(game, 1, across);
    EXPECT_NEAR(ring.angle - start, Tuning::Now().RotateSpeed, 0.01f) << "it turns no faster";
    // Ten more frames without a move of the finger let the ring catch up, and it must stop there.
    Step(game, 10, across);
    EXPECT_NEAR(ring.angle - start, 18.18f, 0.1f);
}

// While one falls nobody turns anything. A finger that came meanwhile and is still there is felt as soon as it may.
TEST_F(Rings, WaitWhileOneFalls) {
    RingGame game = Begin(1);
    RingSolver solver;
    Drag(game, solver.Next(game));
    ASSERT_EQ(Count(Moment::Freed), 1);
    // The first drag has told of a hold already, and only those from here on count.
    told.clear();
    const std::vector<Vec2> way = solver.Next(game);
    Step(game, 5, {way[0], true, true});
    EXPECT_EQ(Count(Moment::Held), 0);
    // The finger stays down and does not begin again, so the hold has to come from the touch made
    // during the fall.
    Step(game, 200, {way[0], true});
    EXPECT_EQ(Count(Moment::Held), 1);
}
