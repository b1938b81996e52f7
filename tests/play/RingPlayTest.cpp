#include "foundation/Terms.h"
#include "persistence/Player.h"
#include "play/driver/GamePlay.h"
#include "play/driver/RingSolver.h"
#include "Purse.h"
#include "rings/RingSenceManager.h"
#include "rings/UIPanel_RingGame.h"
#include "ui/UIManager.h"

namespace {
struct RingPlay : testing::Test {
    GamePlay play;
    RingPlay() {
        play.Boot();
        play.Set("level", "12");
        play.Wait(2);
    }
    static const RingButtonGame::RingGame& Game() { return UIManager::TryGetUI<UIPanel_RingGame>()->Game(); }
    static int Experience() { return QZUserModel::Player::Instance().curentExperience; }
    static std::vector<PixelPoint> OnScreen(const std::vector<Vec2>& way) {
        const auto board = WidgetRoot::Find("UIPanel_RingGame/levelTran");
        std::vector<PixelPoint> points;
        for (const Vec2 at : way) points.push_back(board->centre + at * board->unit.y);
        return points;
    }
    void Begin(int level) {
        play.Set("rings", std::to_string(level));
        play.Wait(0.5f);
    }
};
} // namespace

// Each gives its gems once, and a star whenever it is played again.
TEST_F(RingPlay, EachIsSolvedAndPaidOnce) {
    for (int level = 1; level <= RingButtonGame::Map::Levels; ++level) {
        SCOPED_TRACE("level " + std::to_string(level));
        const int before = Gems(), hangs = int(RingButtonGame::Map::Find(level)->rewards.size());
        Begin(level);
        play.SolveRings();
        EXPECT_EQ(Gems() - before, level > 2 ? hangs : 0);
        EXPECT_FALSE(RingSenceManager::IsPlayRing());
        EXPECT_FALSE(UIManager::HasUI());
    }
    play.Kill();
    EXPECT_TRUE(RingSenceManager::IsPlayedLevel(30)) << "it is saved with its prize";
    const int gems = Gems(), stars = Experience();
    Begin(3);
    play.SolveRings();
    EXPECT_EQ(Gems(), gems);
    EXPECT_EQ(Experience(), stars + 1);
}

TEST_F(RingPlay, IsSolvedThoughTheGameEndsWhileItsPrizeIsShown) {
    const int before = Gems(), hangs = int(RingButtonGame::Map::Find(7)->rewards.size());
    Begin(7);
    RingSenceManager::Solve();
    play.Kill();
    play.Wait(2);
    EXPECT_TRUE(RingSenceManager::IsPlayedLevel(7));
    EXPECT_EQ(Gems(), before + hangs);
}

// Whatever comes between, the puzzle goes on, or can be begun again.
TEST_F(RingPlay, GoesOnWhateverHappens) {
    int called = 0;
    RingSenceManager::StartRingLevel(7, false, [&] { ++called; });
    EXPECT_FALSE(RingSenceManager::StartRingLevel(8, false)) << "one after the other";
    play.Wait(0.5f);
    RingSolver solver;
    const std::vector<PixelPoint> way = OnScreen(solver.Next(Game()));

    // A second finger changes nothing for the first, and the board below feels neither.
    const std::string before = play.Value("objects");
    Input& input = Input::Instance();
    input.TouchTo(0, way[0]);
    play.Frames(2);
    input.TouchTo(1, {640, 40});
    play.Frames(2);
    input.TouchEnd(1);
    const auto* held = Game().Rotating();
    ASSERT_TRUE(held);
    const float angle = held->angle;
    input.TouchTo(0, way[1]);
    play.Frames(4);
    EXPECT_NE(held->angle, angle);
    // The game goes to the background in the middle of it.
    input.LetGo();
    play.Frames(2);
    EXPECT_FALSE(Game().Rotating());

    const int parts = Game().PartsLeft();
    ScriptLocalization::SetLanguage("ja");
    play.SetScreen(1560, 720);
    play.SetScreen(960, 720);
    play.Wait(1);
    EXPECT_EQ(Game().PartsLeft(), parts);
    EXPECT_EQ(called, 0);
    play.SolveRings();
    EXPECT_EQ(called, 1);

    // Who leaves while a ring falls gets nothing, and begins the next one with all he needs.
    const int gems = Gems();
    Begin(9);
    play.Drag(OnScreen(solver.Next(Game())));
    play.Tap("UIPanel_RingGame/btn_Close");
    play.Wait(1);
    EXPECT_FALSE(RingSenceManager::IsPlayedLevel(9));
    // In a hurry he begins another one while the last still fades.
    for (const int level : {10, 11}) {
        ASSERT_TRUE(RingSenceManager::StartRingLevel(level, false));
        play.Frames(20);
        RingSenceManager::EndRingLevel(false);
        play.Frames(2);
    }
    ASSERT_TRUE(RingSenceManager::StartRingLevel(12, false));
    play.Wait(1);
    EXPECT_TRUE(RingSenceManager::IsPlayRing());
    play.Press(Input::Key::Back);
    play.Wait(1);
    EXPECT_FALSE(RingSenceManager::IsPlayRing());
    EXPECT_FALSE(UIManager::HasUI());
    EXPECT_EQ(Gems(), gems);
    EXPECT_EQ(play.Value("objects"), before);
    Begin(9);
    play.Kill();
    play.Wait(1);
    EXPECT_FALSE(RingSenceManager::IsPlayRing());
    Begin(9);
    play.SolveRings();
}

// The list opens three puzzles with each of the player's levels.
TEST_F(RingPlay, AreChosenFromTheList) {
    EXPECT_TRUE(RingSenceManager::IsUnlock(30));
    play.Tap("btn_More"); // events have the room beside it
    play.Wait(1);
    play.Tap("ringObj");
    play.Wait(1);
    play.Tap("UIPanel_RingLevel/btn");
    play.Wait(1);
    EXPECT_TRUE(RingSenceManager::IsPlayRing());
    play.Tap("UIPanel_RingGame/btn_Close");
    play.Wait(1);
    EXPECT_TRUE(UIManager::GetUIByPrefabName("UIPanel_RingLevel")) << "and he is back at the list";
    EXPECT_EQ(play.Says("UIPanel_RingLevel/btn"), Say("common.button.play"));
    play.Tap("UIPanel_RingLevel/btn");
    play.Wait(1);
    play.SolveRings();
    EXPECT_EQ(play.Says("UIPanel_RingLevel/btn"), Say("Obj/MiniGames/Btnplay"));
    for (const auto& [level, from] : {std::pair(1, 1), {3, 1}, {4, 2}, {9, 3}, {10, 4}, {30, 10}})
        EXPECT_EQ(RingSenceManager::LevelOfUnlock(level), from);
}

// The ring on the first chest: it goes on also when the player leaves it, and the chest holds what he needs next.
TEST_F(RingPlay, ALessonGoesOn) {
    int called = 0;
    const int before = Gems();
    ASSERT_TRUE(RingSenceManager::StartRingLevel(5, false, [&] { ++called; }, true));
    play.Wait(1);
    play.Tap("UIPanel_RingGame/btn_Close");
    play.Wait(2);
    EXPECT_EQ(called, 1);
    EXPECT_EQ(Gems() - before, 2);
    const auto count = [this](const char* thing) {
        int found = 0;
        for (const Json& object : play.State("objects").Items()) found += object.GetString("name") == thing;
        return found;
    };
    play.Kill(); // before he opens it
    const int stewards = count("NPC_B1"), huts = count("A1");
    play.Set("CH1_A", "26,7");
    play.TapCell(26, 7);
    play.Tap("UIPanel_OpenChest/btn_Buy");
    play.Wait(3);
    EXPECT_EQ(count("NPC_B1"), stewards + 1);
    EXPECT_EQ(count("A1"), huts + 2);
}

// A new player: one puzzle at once, and a ring on the lawn for the next. What was hidden below comes back with it.
TEST(RingBlock, OpensAPuzzleAndTheBoardGoesOn) {
    GamePlay play("first");
    play.stories = true;
    play.Boot();
    play.Wait(1);
    play.SolveRings();
    play.Wait(2);
    EXPECT_EQ(play.At(30, 8), "RingBlock");
    const auto begin = [&] {
        play.TapCell(30, 8);
        play.Wait(1);
        return RingSenceManager::IsPlayRing();
    };
    ASSERT_TRUE(begin());
    play.Kill(); // in the middle of it
    play.Wait(2);
    EXPECT_FALSE(RingSenceManager::IsPlayRing());
    ASSERT_TRUE(begin());
    play.SolveRings();
    play.Wait(2);
    EXPECT_EQ(play.At(30, 8), "");
    EXPECT_EQ(play.Value("lesson.name"), "NewStart");
    EXPECT_TRUE(RingSenceManager::IsSecondGuided());
    play.Restart(); // the lesson is not over: nobody has called the mayor yet
    play.Wait(2);
    EXPECT_EQ(play.Value("lesson.name"), "NewStart");
}
