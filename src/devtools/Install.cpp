/*
 * Registers the developer pages and, in a debug version, the ways to reach them. InstallDevTools
 * is handed to the shell by the developer's main. It adds the sample and data pages in any case
 * and leaves the rest to OpenToDevelopers, which asks for the version first.
 */
#include "devtools/Install.h"
#include "bridge/GameUtil.h"
#include "devtools/Diagnostics.h"
#include "devtools/ErrorCorner.h"
#include "devtools/Pages.h"
#include "devtools/ScreenshotHelper.h"
#include "devtools/UIPanel_Console.h"
#include "devtools/UIPanel_DEBUG_GM.h"
#include "engine/Input.h"
#include "foundation/DebugSwitches.h"
#include "ui/DevPages.h"
#include "ui/UIManager.h"

namespace {
class ToolsKey : public Component {
public:
    // Looked at in each frame, so the same key opens the pages and closes them again.
    void Update() override {
        if (Input::Instance().Pressed(Input::Key::Console)) DevPages::Toggle();
    }
};

// The doors to all of it. Nobody who plays finds one.
void OpenToDevelopers() {
    // Everything below depends on this: without a debug version there is no key, no error corner,
    // no console, and neither the Tools nor the Speed page.
    if (!GameUtil::IsDebugVersion()) return;
    // Hung on the common root, which therefore has to exist when the tools are installed.
    UIManager::CommonUIRoot().GetObject().Add<ToolsKey>();
    ErrorCorner::Install();
    DebugSwitches::Instance().DebugSettingForm = true;
    UIPanel_Console::InitCommand();
    UIPanel_DEBUG_GM::InitCommand();
    Templates::Add<UIPanel_Console>();
    Templates::Add<UIPanel_DEBUG_GM>();
    // Called only so that it comes into being; what it returns is not needed here.
    ScreenshotHelper::Instance();
    DevPages::Add("Tools", BuildToolsPage);
    DevPages::Add("Speed", BuildSpeedPage);
}
} // namespace

void InstallDevTools() {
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
    OpenToDevelopers();
}
