/*
 * Saves twice through the naming panel, first with the input untouched and then with a typed name,
 * and checks what the callback receives.
 */
#include "waiting/cloud/UIPanel_SetCloudSaveName.h"
#include "play/driver/GamePlay.h"
#include "ui/Templates.h"
#include "ui/UIManager.h"

namespace {
TEST(SetCloudSaveName, TheTimeIsANameToo) {
    GamePlay play;
    play.Boot();
    Templates::Add<UIPanel_SetCloudSaveName>();
    std::string named;
    const auto open = [&] {
        UIManager::OpenUIPanel<UIPanel_SetCloudSaveName>(
            {.saveCallback = [&](const std::string& name) { named = name; }});
        play.Wait(1);
    };
    open();
    play.Tap("UIPanel_SetCloudSaveName/saveBtn");
    // Nothing was typed, so the name comes from the time, known by its colon.
    EXPECT_THAT(named, testing::HasSubstr(":"));
    play.Wait(1);
    EXPECT_FALSE(UIManager::GetUIByPrefabName("UIPanel_SetCloudSaveName"));
    open();
    play.Type("UIPanel_SetCloudSaveName/input", "Before the storm");
    play.Tap("UIPanel_SetCloudSaveName/saveBtn");
    // Only the ending is compared, so something may stand before the typed words.
    EXPECT_THAT(named, testing::EndsWith("Before the storm"));
}
} // namespace
