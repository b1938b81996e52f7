/*
 * Plays a booted game to check two basics beneath it: promises that run one after another, and
 * errors thrown inside handlers. The first case moves a thing by timed steps while the time scale
 * is 0; the second lets a handler of OnPlaced throw during a merge.
 */
#include "board/DrawnObject.h"
#include "engine/Time.h"
#include "foundation/DelayInvoke.h"
#include "play/driver/GamePlay.h"

namespace {
TEST(KitPlay, ASequencedLoadMovesAThingWhileTheWorldStandsStill) {
    GamePlay play;
    play.Boot();
    play.Set("PR_A1", "26,5");
    const Ref<DrawnObject> thing = DrawnObject::GetDefObject("PR_A1").front();
    const WorldPoint before = thing->Position2D();

    const auto later = [&](bool real, float by) {
        return [=] {
            auto [promise, resolver] = Promise<>::Make();
            DelayInvoke::DelayDo(
                [=] {
                    thing->SetRootPosition(thing->Position2D() + Vec2{by, 0});
                    resolver.Resolve();
                },
                0.2f, real);
            return promise;
        };
    };
    Time::SetScale(0);
    // The steps are 1, 2 and 4 wide, so the sum tells which have run: 3 after the two in real
    // time, 7 with the last.
    Promise<>::Sequence({later(true, 1), later(true, 2), later(false, 4)});
    play.Wait(1);
    EXPECT_EQ(thing->Position2D().x, before.x + 3) << "the step in game time waits";
    Time::SetScale(1);
    play.Wait(1);
    EXPECT_EQ(thing->Position2D().x, before.x + 7);
}

TEST(KitPlay, AnErrorInAHandlerIsToldOnceAndPlayGoesOn) {
    GamePlay play;
    play.Boot();
    Log::SetSilent(true);
    DrawnObject::OnPlaced->Connect([](DrawnObject&) { throw std::runtime_error("a handler failed"); });
    for (const char* cell : {"26,5", "27,5", "31,5"}) play.Set("PR_A1", cell);
    play.DragCell(31, 5, 26, 5);
    play.Wait(3);
    Log::SetSilent(false);
    auto& errors = GameRun::Current().errors;
    ASSERT_EQ(errors.Entries().size(), 1u);
    // Repeats of the same error are counted in its one entry.
    EXPECT_GT(errors.Last().count, 1);
    EXPECT_EQ(play.At(26, 5), "PR_A2");
    errors.Clear();
}
} // namespace
