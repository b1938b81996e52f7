#pragma once
#include <string>

class MainGoals;

// What the story answers when the player gets somewhere: a lesson begins, somebody speaks, an arrow points, a part of
// the game opens. Each moment is a row in a table; nobody calls it, it listens.
class StoryReactor {
public:
    static void Install();

private:
    static void GoalAdded(const MainGoals& goal);
    static void DialogFinished(const std::string& id);
    static void LevelReached();
    static void LookAtLand();
};
