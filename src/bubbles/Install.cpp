#include "bubbles/Install.h"
#include "bubbles/Component_ClockTimer.h"
#include "bubbles/Component_Progress.h"

void InstallBubbles() {
    Component_ClockTimer::Install();
    Component_Progress::Install();
}
