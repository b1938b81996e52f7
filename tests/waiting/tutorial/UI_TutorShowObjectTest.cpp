/*
 * Checks that the way-out action of a UI_TutorShowObject ends a way-in action that is still under
 * way. Both actions are registered by name as Json steps, and the component runs them on a plain
 * object.
 */
#include "waiting/tutorial/UI_TutorShowObject.h"
#include "engine/widgets/Finger.h"
#include "motion/GameActions.h"

namespace {
TEST(TutorShowObject, GoingStopsTheComingWhereItIs) {
    const GameRun run;
    GameActions::AddGameAction("Come", "Slowly up", Json::Parse(R"([{"do": "move", "y": 10, "seconds": 2}])"));
    GameActions::AddGameAction("Go", "To the right", Json::Parse(R"([{"do": "move", "x": 5, "seconds": 1}])"));
    Object& object = Scene::Instance().Create("decoration");
    UI_TutorShowObject& shown = object.Add<UI_TutorShowObject>();
    shown.RunEnterAction(); // it has none
    shown.EnterAction_ = "Come";
    shown.OutAction_ = "Go";
    shown.RunEnterAction();
    Finger::Wait(30);
    // The height is read in the middle of the rise. If the rise went on after RunOutAction, y
    // would no longer equal it at the end.
    const float reached = object.Local().position.y;
    EXPECT_GT(reached, 0);
    shown.RunOutAction();
    Finger::Wait(120);
    EXPECT_FLOAT_EQ(object.Local().position.x, 5);
    EXPECT_FLOAT_EQ(object.Local().position.y, reached);
}
} // namespace
