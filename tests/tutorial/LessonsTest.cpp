#include "QuietRun.h"
#include "tutorial/Install.h"
#include "tutorial/UI_TutorManager.h"
#include "ui/GuideGate.h"

TEST(Lessons, LeaveToThePlayerWhatTheyNeed) {
    const QuietRun run;
    InstallTutorial();
    struct Case {
        const char *lesson, *panels;
        bool drag;
    };
    for (const Case& c : {Case{"", "Market Travel Orders ", true}, Case{"Market", "Market ", true},
                          Case{"Cousin1", "Travel ", true}, Case{"Mist", "", false}, Case{"ZooLevel5", "", false}}) {
        UI_TutorManager::Instance().runningLesson = c.lesson;
        std::string panels;
        for (const std::string panel : {"Market", "Travel", "Orders"})
            if (GuideGate::MayOpen("UIPanel_" + panel)) panels += panel + " ";
        EXPECT_EQ(panels, c.panels) << c.lesson;
        EXPECT_EQ(GuideGate::MayDrag(), c.drag) << c.lesson;
        EXPECT_EQ(GuideGate::IsTutoring(), *c.lesson != 0);
    }
}
