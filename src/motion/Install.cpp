#include "motion/Install.h"
#include "motion/EffectManager.h"

void InstallMotion() {
    EffectManager::Install();
}
