/*
 * Calls the Install of three motion classes, one after the other.
 */
#include "motion/Install.h"
#include "motion/EffectManager.h"
#include "motion/PriorityTimer.h"
#include "motion/RewardAnimVisual.h"

void InstallMotion() {
    EffectManager::Install();
    PriorityTimer::Install();
    RewardAnimVisual::Install();
}
