#include "motion/Install.h"
#include "motion/EffectManager.h"
#include "motion/PriorityTimer.h"

void InstallMotion() {
    EffectManager::Install();
    PriorityTimer::Install();
}
