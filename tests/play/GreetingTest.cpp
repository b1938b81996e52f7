/*
 * Checks what meets a player who comes back: which panels open by themselves and for how long,
 * where the view stands, and whether popups asked for later still come. A closed game is played by
 * StayAway, one in the background by a pause, a sleep and a second call that ends the pause. Where
 * the view matters, it is compared with a place on the board and may be off by less than half a
 * unit.
 */
#include "board/CameraManager.h"
#include "definitions/Rewards.h"
#include "engine/Screen.h"
#include "fog/balloons/AirBalloon.h"
#include "game/GameLoop.h"
#include "objects/Worker.h"
#include "OnBoard.h"
#include "play/driver/GamePlay.h"
#include "ui/Popups.h"
#include "ui/UIManager.h"

namespace {
// What comes up by itself in the first minute, each closed after half a second; and when the last one had gone.
struct Welcome {
    std::vector<std::string> panels;
    float quietFrom = 0;
    explicit Welcome(GamePlay& play) {
        constexpr float step = 0.1f, minute = 60;
        float open = 0;
        for (float now = 0; now < minute; now += step) {
            play.Wait(step);
            const auto shown = UIManager::OpenPanels();
            if (shown.empty()) continue;
            // At open == 0 the panel is new and gets noted; after about five steps of 0.1 it is
            // closed and the count starts again.
            if (open == 0) panels.push_back(shown.front()->GetObject().Name());
            // Overwritten while anything is open, so it ends as the last moment with a panel, or 0
            // if none came.
            quietFrom = now;
            if ((open += step) < 0.5f) continue;
            UIManager::CloseUIPanel(*shown.front());
            open = 0;
        }
    }
};

TEST(Greeting, IsShortAndInOrderHoweverLongThePlayerWasAway) {
    const std::vector<std::string> order{"UIPanel_SeasonOrder", "UIPanel_SeasonOrder_Recipe"};
    GamePlay play;
    play.Boot();
    play.Set("level", "14");
    std::map<std::string, int> times;
    for (const float hours : {24.f, 1.f, 24.f, 21 * 24.f}) {
        play.StayAway(hours);
        const Welcome welcome(play);
        EXPECT_LE(welcome.panels.size(), 3u) << hours;
        EXPECT_LT(welcome.quietFrom, 5) << hours;
        auto next = order.begin();
        for (const std::string& panel : welcome.panels) {
            ++times[panel];
            EXPECT_NE(panel, "UIPanel_ScorePass") << "it bears a price";
            if (std::ranges::find(order, panel) == order.end()) continue;
            // The search starts at the last match, so a panel may come twice but none may come
            // after a later one. Once the recipe was shown, the season order is no longer found
            // and next becomes the end.
            next = std::find(next, order.end(), panel);
            EXPECT_NE(next, order.end()) << panel << " came too late, after " << hours;
        }
    }
    // Without this the check of the order would also pass if none of them ever came.
    for (const std::string& panel : order) EXPECT_GE(times[panel], 1) << panel;
}

// Leaves with the work on 26,5 begun, so that an hour away can finish it.
void BuildCottage(GamePlay& play) {
    play.Boot();
    play.Set("level", "9");
    Worker::AddWorkers();
    play.Set("A6Fake", "26,5");
    play.TapCell(26, 5);
    play.Wait(0.5f);
    play.Tap("WorldUI_BuildDelayModal/sendButton");
    play.Wait(1);
}

// It is there when the land appears: later the view would slide away from under his finger. Mostly the game was only in
// the background, and nothing is loaded; the swipe with which he left it doesn't go on.
TEST(Greeting, ShowsWhatWasFinishedMeanwhileBeforeAnythingCanBeTouched) {
    for (const bool wasClosed : {true, false}) {
        GamePlay play;
        BuildCottage(play);
        // The view has to be elsewhere first, or finding it at the cottage would prove nothing.
        play.Set("look", "40,5");
        Rewards::Owe({"PR_A1", 1, RewardTargetType::Garden});
        play.Wait(5);
        if (wasClosed) {
            play.StayAway(1);
        } else {
            // The finger is not lifted before the pause, so the land is still being dragged when
            // the game goes to the background.
            play.MoveFinger(1, {900, 200}, 0);
            play.MoveFinger(1, {900, 500}, 0.1f);
            ASSERT_TRUE(CameraManager::Instance().CameraBeingDragged());
            GameLoop::OnApplicationPause(true);
            play.Sleep(3600);
            GameLoop::OnApplicationPause(false);
            Input::Instance().LetGo();
        }
        // Looks after the very first frame and again a second later: the view has to be right at
        // once and stay so.
        for (int i = 0; i < 2; ++i, play.Wait(1)) {
            play.Frames(1);
            EXPECT_LT((ThingOn(26, 5).Position2D() - View::Instance().centre).Length(), 0.5f) << wasClosed;
        }
        ASSERT_TRUE(AirBalloon::Current());
        EXPECT_TRUE(AirBalloon::Current()->IsInView()) << wasClosed << ": what he was given comes along";
        const Vec2 away = AirBalloon::Current()->Thing().Position2D() - ThingOn(26, 5).Position2D();
        EXPECT_GT(away.Length(), Board::TileW) << wasClosed << ": and doesn't hide behind it";
    }
}

TEST(Greeting, LeavesHimAtTheQuestionThatHeHadOpen) {
    GamePlay play;
    BuildCottage(play);
    play.Set("A6Fake", "30,5");
    play.TapCell(30, 5);
    play.Wait(1);
    // Taken with the question open at 30,5. The cottage at 26,5 is finished within the hour and
    // must not draw the view away.
    const WorldPoint before = View::Instance().centre;
    GameLoop::OnApplicationPause(true);
    play.Sleep(3600);
    GameLoop::OnApplicationPause(false);
    play.Wait(1);
    EXPECT_LT((View::Instance().centre - before).Length(), 0.5f);
}

// What he has seen it for is told at once, however many have greeted him.
TEST(Greeting, IsNotForWhoComesBackFromAFilm) {
    GamePlay play;
    play.Boot();
    int told = 0;
    const auto tell = [&] {
        Popups::Ask("things brought", [&] { return ++told, bool(UIManager::OpenUIPanel("UIPanel_Settings")); });
        play.Wait(3);
        UIManager::CloseAllUI();
        play.Wait(0.5f);
    };
    for (const int seconds : {3600, 30}) {
        GameLoop::OnApplicationPause(true);
        play.Sleep(float(seconds));
        GameLoop::OnApplicationPause(false);
        for (int i = 0; i < 3; ++i) tell();
    }
    // Two absences with three requests each; more would mean that one was told twice.
    EXPECT_EQ(told, 6);
}
} // namespace
