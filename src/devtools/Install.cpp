#include "devtools/Install.h"
#include "bridge/GameUtil.h"
#include "devtools/Diagnostics.h"
#include "devtools/ErrorCorner.h"
#include "devtools/Pages.h"
#include "devtools/ScreenshotHelper.h"
#include "devtools/UIPanel_Console.h"
#include "devtools/UIPanel_DEBUG_GM.h"
#include "foundation/DebugSwitches.h"
#include "ui/DevPages.h"

namespace {
// Nobody who plays can come to these.
void AddDevelopersTools() {
    if (!GameUtil::IsDebugVersion()) return;
    DebugSwitches::Instance().DebugSettingForm = true;
    UIPanel_Console::InitCommand();
    UIPanel_DEBUG_GM::InitCommand();
    Templates::Add<UIPanel_Console>();
    Templates::Add<UIPanel_DEBUG_GM>();
    ScreenshotHelper::Instance();
    DevPages::Add("Tools", BuildToolsPage);
    DevPages::Add("Speed", BuildSpeedPage);
}
} // namespace

void InstallDevTools() {
    ErrorCorner::Install();
    DevPages::Add("Parts", BuildPartsPage);
    DevPages::Add("Shop", BuildShopPage);
    DevPages::Add("Track", BuildTrackPage);
    DevPages::Add("Jobs", BuildJobsPage);
    DevPages::Add("Moving", BuildMovingPage);
    DevPages::Add("Lively", BuildLivelyPage);
    DevPages::Add("Messages", BuildMessagesPage);
    DevPages::Add("Time", BuildTimePage);
    DevPages::Add("Words", BuildWordsPage);
    DevPages::Add("Sound", BuildSoundPage);
    DevPages::Add("Remote", BuildRemotePage);
    DevPages::Add("Chains", BuildChainsPage);
    DevPages::Add("Chests", BuildChestsPage);
    DevPages::Add("Money", BuildMoneyPage);
    DevPages::Add("Store", BuildStorePage);
    DevPages::Add("Services", BuildServicesPage);
    AddDevelopersTools();
}
