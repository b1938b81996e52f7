/*
 * Plays the game at random, from fixed seeds, and checks that nothing gets lost or out of order.
 * Three tests put things on the board, then drag, tap or touch them with several fingers. Two of
 * these compare the board before and after a restart, the third asks that things lie still in
 * their places. The last one ends quests and counts how often a talk was heard. Snapshots and
 * checks need a board at rest, so a wait comes before them.
 */
#include "board/Board.h"
#include "board/DrawnObject.h"
#include "board/MasterObjectMover.h"
#include "definitions/CategoryID.h"
#include "definitions/MainGoalDefinition.h"
#include "definitions/MatchObjectDefinition.h"
#include "engine/Random.h"
#include "engine/RunSettings.h"
#include "engine/Screen.h"
#include "foundation/Game.h"
#include "foundation/Terms.h"
#include "persistence/Commit.h"
#include "play/driver/GamePlay.h"
#include "quests/MainGoalsManager.h"
#include "quests/UIPanel_DialogAbout.h"
#include "ui/UIManager.h"

namespace {
using Places = std::multiset<std::string>;

// Each thing with its place. Two that overlap, or one that its cells don't know, is a fault.
Places Look() {
    // Equal entries stay apart in a multiset: a thing that was loaded twice would give "PR_A1
    // 26,5" twice and fail the comparison. The order in which things were loaded doesn't count.
    Places places;
    for (const Ref<DrawnObject>& thing : DrawnObject::GetCellObjectList()) {
        const MetaCell& at = thing->GetMetaCell();
        places.insert(thing->GetPrefabName() + " " + std::to_string(at.X()) + "," + std::to_string(at.Y()));
        // A cell names one occupant. Where two things claim the same cell, at least one of them
        // isn't the one named, so an overlap fails here too.
        for (const Ref<Cell>& cell : at.Cells()) EXPECT_EQ(cell->Occupant(), thing.Get()) << thing->ToString();
    }
    return places;
}
// Everything rests in its place, and looks as if nobody had touched it.
void ExpectRest() {
    EXPECT_EQ(MasterObjectMover::Instance().State(), ObjectMovementStateID::None);
    Look();
    for (const Ref<DrawnObject>& thing : DrawnObject::GetCellObjectList()) {
        EXPECT_TRUE(thing->IsRightMetaCell() && !thing->Selected()) << thing->ToString();
        EXPECT_LT((thing->Position2D() - thing->GetMetaCell().Center()).Length(), 0.001f) << thing->ToString();
        const Tint& tint = thing->GetPicture()->tint;
        EXPECT_TRUE(thing->AtOriginalLocalTransform() && thing->LocalPositionAnimTarget().Local().scale == Vec2(1, 1) &&
                    tint.amount == 0 && tint.look == Tint::Look::Plain && tint.light <= 0.15f)
            << thing->ToString();
    }
}
// Whatever the run has logged becomes a failure with its text. None is fatal, so the rest is still
// reported.
void ExpectNoErrors() {
    for (const auto& error : GameRun::Current().errors.Entries()) ADD_FAILURE() << error.text;
}
// Where a finger finds one that lies open.
PixelPoint OnAThing(Random& random) {
    auto things = DrawnObject::GetCellObjectList();
    std::erase_if(things, [](const auto& thing) { return thing->InFog(); });
    return View::ToPixels(random.Pick(things)->Position2D() + Vec2{random.Range(-0.5f, 0.5f), 0});
}
// Meanwhile things vanish, arrive and get sorted.
void Disturb(Random& random) {
    // Called once a frame by the finger test. In the 500 frames of a round a chance of 0.01 comes
    // about five times, 0.004 twice and 0.002 once.
    const Ref<DrawnObject> held = MasterObjectMover::Instance().ActiveObject();
    if (random.Chance(0.01f) && held) held->DestroyDrawnObject(DeathReasonID::Clear);
    if (random.Chance(0.01f))
        if (const auto things = DrawnObject::GetDefObject("PR_A1"); !things.empty())
            random.Pick(things)->DestroyDrawnObject(DeathReasonID::Clear);
    if (random.Chance(0.004f)) DrawnObject::CreateAtPointAndSwoopToFreeCell("PR_A1", View::ToWorld(OnAThing(random)));
    if (random.Chance(0.002f)) Board::Current()->DrawnObjectAutoSort();
}

// Somebody drags whatever is there to wherever, and ends the game in between: the board stays in order, and what was
// seen before a restart is there after it.
TEST(Soak, TheBoardStaysInOrderWhateverIsDragged) {
    GamePlay play("home", 5);
    play.Boot();
    Random random;
    random.Seed(17);
    const char* kinds[] = {"PR_A1", "PR_C1", "Soft2", "A1", "Hard2", "NPC_A1"};
    // Ends after a round that failed, since later ones would start from a broken board.
    for (int round = 0; round < 20 && !testing::Test::HasFailure(); ++round) {
        for (int i = 0; i < 6; ++i) DrawnObject::CreateInFreeCell(kinds[random.Range(0, 5)], {.allowLootOrb = false});
        for (int i = 0; i < 12; ++i) {
            // The drop may land one cell beyond the area where drags begin: columns 22 to 34
            // instead of 23 to 33, rows 2 to 13 instead of 3 to 12.
            play.DragCell(random.Range(23, 33), random.Range(3, 12), random.Range(22, 34), random.Range(2, 13));
            play.Frames(random.Range(0, 40));
        }
        play.Wait(4);
        const Places before = Look();
        ExpectNoErrors();
        random.Chance(0.5) ? play.Restart() : play.Kill();
        EXPECT_EQ(Look(), before) << "round " << round;
    }
}

// Somebody in a hurry taps whatever there is, faster than it can answer, and looks at no panel for long.
TEST(Soak, TheBoardStaysInOrderWhateverIsTapped) {
    GamePlay play("home", 3);
    play.Boot();
    play.Set("level", "14");
    play.Wait(8);
    play.Set("Gems", "3000");
    Random random;
    random.Seed(3);
    std::vector<std::string> kinds;
    // Takes kinds that can be created repeatedly and found again. One that isn't saved would be
    // missing after the restart and fail the comparison.
    for (const auto* kind : MatchObjectDefinition::GetMap())
        if (kind->RequiresCellPlacement && kind->Selectable && kind->Saves && !kind->IsUnique &&
            !kind->HasCategory(CategoryID::zoo) && !kind->HasCategory(CategoryID::zoopack)) // which don't stay there
            kinds.push_back(kind->PrefabName);
    std::size_t next = 0;
    for (int round = 0; round < 30 && !testing::Test::HasFailure(); ++round) {
        // Steps of seven mix kinds that stand side by side in the table: with 20 kinds the first
        // six are 0, 7, 14, 1, 8 and 15. The counter goes on through the rounds, so later rounds
        // bring other kinds.
        for (int i = 0; i < 6; ++i)
            DrawnObject::CreateInFreeCell(kinds[next++ * 7 % kinds.size()], {.allowLootOrb = false});
        for (int i = 0; i < 20; ++i) {
            auto things = DrawnObject::GetCellObjectList();
            std::erase_if(things, [](const auto& thing) { return thing->InFog(); });
            // Copied, because the first tap may move the thing or use it up, while the next ones
            // still go to this cell.
            const MetaCell at = random.Pick(things)->GetMetaCell();
            for (int taps = random.Range(1, 3); taps > 0; --taps) play.TapCell(at.X(), at.Y());
            play.Frames(random.Range(0, 25));
            if (play.Value("panels") == "[\"UIPanel_OpenChest\"]") play.Tap("UIPanel_OpenChest/btn_Buy");
            // There is no limit here, so whatever panel a tap can open must close with Back, or
            // the test never ends.
            for (; play.Value("panels") != "[]"; play.Frames(20)) play.Press(Input::Key::Back);
        }
        play.Wait(5);
        const Places before = Look();
        ExpectNoErrors();
        random.Chance(0.5) ? play.Restart() : play.Kill();
        EXPECT_EQ(Look(), before) << "round " << round;
    }
}

// Up to three fingers come, go and wander as they like.
TEST(Soak, TheBoardStaysInOrderWhateverFingersDoAtOnce) {
    GamePlay play("home", 7);
    play.Boot();
    Random random;
    random.Seed(7);
    const auto onAThing = [&] { return OnAThing(random); };
    const char* kinds[] = {"PR_A1", "PR_A1", "PR_A1", "PR_C1", "PR_C1", "A1", "Boost_CR"};
    for (int round = 0; round < 40 && !testing::Test::HasFailure(); ++round) {
        for (int i = 0; i < 5; ++i) DrawnObject::CreateInFreeCell(kinds[random.Range(0, 6)], {.allowLootOrb = false});
        std::map<int, std::pair<PixelPoint, PixelPoint>> fingers; // where they are, and where they go
        for (int frame = 0; frame < 500; ++frame) {
            // Others mostly come when one holds something already.
            if (random.Chance(fingers.empty() ? 0.3f : 0.01f))
                fingers.try_emplace(random.Range(1, 3), onAThing(), onAThing());
            for (auto& [finger, way] : fingers) {
                // The touch is sent before the step is taken, so a new finger first comes down on
                // the very thing that it was given.
                Input::Instance().TouchTo(finger, way.first);
                // A frame takes 15 percent of what is left: of 100 pixels 15, then 12.75. So a
                // finger starts fast and slows down.
                way.first += (way.second - way.first) * 0.15f;
                if (random.Chance(0.03f)) way.second = onAThing();
            }
            if (!fingers.empty() && random.Chance(0.02f)) {
                Input::Instance().TouchEnd(fingers.begin()->first);
                fingers.erase(fingers.begin());
            }
            Disturb(random);
            play.Frames(1);
        }
        // Drawn once and kept, as the lifting below needs the same answer: after a kill no finger
        // is lifted.
        const bool ends = random.Chance(0.3f);
        if (ends) play.Kill(); // with the fingers on it
        for (const auto& [finger, way] : fingers)
            if (!ends) Input::Instance().TouchEnd(finger);
        play.Frames(30);
        for (; play.Value("panels") != "[]"; play.Frames(20)) play.Press(Input::Key::Back);
        play.Wait(6);
        SCOPED_TRACE(round);
        ExpectRest();
        ExpectNoErrors();
    }
}

// Quests end and levels rise while somebody taps whatever comes up, turns his device, travels, and closes the game in
// the middle: each talk is heard, and none of them twice.
TEST(Soak, TheStoryIsToldOnceWhateverHappens) {
    for (const std::uint64_t seed : {2, 3}) {
        SCOPED_TRACE(seed);
        GamePlay play("home", seed);
        play.Boot();
        // Switched on after Boot, so the talks of the quests that start with it aren't played.
        // Their names go into first, so that nobody misses them at the end.
        RunSettings::Instance().stories = play.stories = true;
        std::map<std::string, int> told;
        std::set<std::string> first, begun; // talks: those of the first quests were told before
        for (const Ref<MainGoals>& goal : MainGoalsManager::GetActiveGoals())
            first.insert(goal->GoalDefinition->DialogId);
        const auto listen = [&] {
            // Connected anew after a kill. Counts are right only with one connection in the run at
            // hand: none would miss talks, two would count them double.
            UIPanel_DialogAbout::onDialogFinish->Connect([&](const std::string& id) { ++told[id]; });
        };
        listen();
        Random random;
        random.Seed(seed);
        const auto size = [&] { return Vec2{float(Screen::Instance().width), float(Screen::Instance().height)}; };
        // The shares add up to 100, to match the draw from 0 to 99 below. Change one and another
        // must give way.
        const std::pair<int, std::function<void()>> acts[] = {
            // how often
            {30, [&] { play.Press(Input::Key::Back); }},
            {30, [&] { play.Drag({PixelPoint{random.Range(0.f, size().x), random.Range(0.f, size().y)}}); }},
            {16, [&] { play.Wait(random.Range(0.02f, 2.f)); }},
            {12,
             [&] {
                 const MainGoalsManager::Goals goals = MainGoalsManager::GetActiveGoals();
                 if (goals.empty()) return;
                 const Ref<MainGoals> goal = random.Pick(goals);
                 if (!goal->GoalDefinition->DialogId.empty()) begun.insert(goal->GoalDefinition->DialogId);
                 MainGoalsManager::Skip(*goal);
             }},
            {2, [&] { play.SetScreen(random.Chance(0.5f) ? 1024 : 1560, 768); }},
            {2, [&] { ScriptLocalization::SetLanguage(random.Chance(0.5f) ? "ja" : "de"); }},
            {2, [&] { play.Set("area", Game::InAHomeArea() ? "Level_Zoo" : "Level_Home"); }},
            {2, [&] { UIManager::OpenUIPanel("UIPanel_Settings"); }},
            {4,
             [&] {
                 Commit();
                 play.Kill();
                 listen();
             }},
        };
        for (int act = 0; act < 400 && !testing::Test::HasFailure(); ++act) {
            int which = random.Range(0, 99);
            // Takes the shares away one by one until the rest falls below zero. A draw of 65 gives
            // 35, then 5, then -11, so the third act is done, the short wait.
            for (const auto& [share, what] : acts)
                if ((which -= share) < 0) {
                    what();
                    break;
                }
            play.Frames(random.Range(0, 12));
            ExpectNoErrors();
        }
        // Talks of home wait while he is elsewhere, so he goes back first. Then 200 turns of 0.3
        // seconds, a minute in all, bring what is left to its end.
        if (!Game::InAHomeArea()) play.Set("area", "Level_Home");
        for (int i = 0; i < 200; ++i) {
            play.Wait(0.3f);
            if (UIManager::HasUI()) play.Press(Input::Key::Back);
        }
        EXPECT_FALSE(UIManager::HasUI());
        for (const std::string& id : begun) EXPECT_TRUE(told.contains(id) || first.contains(id)) << id;
        for (const auto& [id, times] : told) EXPECT_EQ(times, 1) << id;
    }
}
} // namespace
