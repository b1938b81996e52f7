/*
 * Sets up what hangs over the board with a single call, by running the installers of the bubbles
 * one after another and then those of the questions and the work marks.
 */
#include "bubbles/Install.h"
#include "bubbles/Component_ClockTimer.h"
#include "bubbles/Component_Progress.h"
#include "bubbles/Component_ShowBoost_CRTip.h"
#include "bubbles/Component_WorldUIMatchChain.h"
#include "bubbles/NameBoard.h"
#include "bubbles/Questions.h"
#include "bubbles/TapQuestions.h"
#include "bubbles/WorkMarks.h"

void InstallBubbles() {
    Component_ClockTimer::Install();
    Component_Progress::Install();
    Component_WorldPopup::Install();
    Component_ShowBoost_CRTip::Install();
    Component_WorldUIMatchChain::Install();
    Component_WorldUITextForNameBoard::Install();
    InstallQuestions();
    InstallTapQuestions();
    InstallWorkMarks();
}
