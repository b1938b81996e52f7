#pragma once
#include "engine/Run.h"
#include <string>

// The lesson that runs, and what it leaves to the player.
class UI_TutorManager : public Singleton<UI_TutorManager> {
public:
    static bool IsTutoring() { return !Instance().runningLesson.empty(); }
    // Every panel while none runs, then those that it works with.
    static bool MayOpen(const std::string& panel);
    // In some lessons what is taken up stays where it is.
    static bool MayDrag();

    // "Market"; empty while none runs.
    std::string runningLesson;
};
