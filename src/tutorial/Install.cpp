#include "tutorial/Install.h"
#include "tutorial/UI_TutorManager.h"
#include "ui/GuideGate.h"

void InstallTutorial() {
    GuideGate::IsTutoring.Answer(UI_TutorManager::IsTutoring);
    GuideGate::MayOpen.Answer(UI_TutorManager::MayOpen);
    GuideGate::MayDrag.Answer(UI_TutorManager::MayDrag);
}
