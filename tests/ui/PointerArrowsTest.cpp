/*
 * Checks that arrows registered under a type stay inactive until that type is enabled, and that
 * raising the goal info event deactivates them again.
 */
#include "ui/PointerArrows.h"
#include "definitions/GoalManager.h"

namespace {
TEST(Arrows, AreSwitchedByWhatTheyAreThereFor) {
    const GameRun run;
    Object &first = Scene::Instance().Create("first"), &second = Scene::Instance().Create("second");
    for (Object* arrow : {&first, &second}) BouncingArrow::Add(HelpArrowTypeID::QuestStar, *arrow);
    EXPECT_FALSE(first.Active());
    BouncingArrow::Enable(HelpArrowTypeID::ExitLevel);
    BouncingArrow::Enable(HelpArrowTypeID::QuestStar);
    EXPECT_TRUE(first.Active());
    EXPECT_FALSE(second.Active());
    // Enable woke just the first of the two, so the other is activated by hand to show the event
    // reaches both.
    second.SetActive(true);
    GoalManager::OnGoalInfo->Raise();
    EXPECT_FALSE(first.Active() || second.Active()) << "the player reads what it is about";
    EXPECT_THROW(BouncingArrow::Add(HelpArrowTypeID::NONE, first), std::invalid_argument);
}
} // namespace
