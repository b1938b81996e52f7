/*
 * Offers testing tools in two halves: buttons that open other tools on the left, and on the right
 * the means to visit or take over another player's garden. The fields on the right write each
 * change straight into the shared DebugSwitches, and Visit reads the account from there when it is
 * tapped. No extra step is needed to confirm what was typed.
 */
#include "devtools/Pages.h"
#include "devtools/RestoreAccount.h"
#include "devtools/ScreenshotHelper.h"
#include "devtools/UIPanel_Console.h"
#include "engine/Sequence.h"
#include "foundation/DebugSwitches.h"
#include "foundation/DevTools.h"
#include "ui/UIManager.h"

void BuildToolsPage(Panel& container, Rect room) {
    using Align = TextStyle::Align;
    const std::vector<Rect> halves = room.Columns(2, 60);
    struct Row {
        const char *name, *text;
        void (*tap)();
    };
    constexpr Row rows[] = {
        {"btn_Console", "Console", [] { UIPanel_Console::Open(); }},
        {"btn_GM", "Money and events",
         [] { UIManager::OpenUIPanel("UIPanel_DEBUG_GM", UILayer::UITutor, ShowUIType::ReplaceFirst); }},
        {"btn_Shots", "Pictures for the stores",
         [] {
             // The panels are closed before the wait starts, and the wait is tied to the helper,
             // which does not depend on them.
             UIManager::CloseAllUI();
             ScreenshotHelper& helper = ScreenshotHelper::Instance();
             Tweens::After(helper, 1, [&helper] { helper.GetScreenShots(); }); // this page is gone by then
         }},
    };
    Rect left = halves[0];
    for (const Row& row : rows)
        container.Add<PushButton>(row.name, left.CutTop(96, Skin::Cards), Look::Sky, row.text).onClick = row.tap;

    Rect right = halves[1];
    // The handler keeps a reference to value after this function has returned, so pass only
    // strings that outlive the panel, such as the members of DebugSwitches. The text is set before
    // onChange is attached, so filling the field does not go through the handler.
    const auto field = [&](const char* name, const char* hint, std::string& value) {
        Field& input = container.Add<Field>(name, right.CutTop(Field::Height, Skin::Cards), hint);
        input.longest = 300;
        input.SetText(value);
        input.onChange = [&value](const std::string& typed) { value = typed; };
    };
    container.Add<Label>("label", right.CutTop(60), "Another player's garden", Skin::Dark(Skin::Value, Align::Left));
    DebugSwitches& from = DebugSwitches::Instance();
    field("input_Uid", "His account", from.testUserPlayerUid);
    const std::vector<Rect> ways = right.CutTop(84, Skin::Cards).Columns(2, Skin::Cards);
    container.Add<PushButton>("btn_Visit", ways[0], Look::Leaf, "Visit").onClick = [&from] {
        // With no account entered the tap does nothing; with "abc" it runs "visit abc".
        if (!from.testUserPlayerUid.empty()) DevTools::Run("visit " + from.testUserPlayerUid);
    };
    container.Add<PushButton>("btn_Restore", ways[1], Look::Coral, "Play it here").onClick =
        RestoreAccount::GetUserDataFromFirestore;
    field("input_Address", "Where saved games are fetched, up to the account", from.Test_GetUSer_HTTP1);
    field("input_Token", "What follows the account", from.Test_GetUSer_HTTP2);
}
