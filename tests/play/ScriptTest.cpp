/*
 * Feeds text steps to one Script, first a game that goes well, then steps that must fail with a
 * telling message, then a game with changed content. The steps share one state, so their order
 * matters.
 */
#include "play/driver/Script.h"
#include "persistence/ProfileFolder.h"
#include "play/driver/ChangedContent.h"

TEST(Script, PlaysStepByStepAndStopsAtWhatIsNotAsExpected) {
    const ProfileFolder folder;
    Script script;
    const auto play = [&](std::initializer_list<std::string> steps) {
        for (const std::string& step : steps) script.Do(step);
    };
    // Three PR_A1 merge into the PR_A2 looked for below; the comment and the empty step do
    // nothing.
    play({"new " + (folder.path / "garden").string() + " 7 home", "boot", "set PR_A1 26,5", "set PR_A1 27,5",
          "set PR_A1 31,5", "# three of them", "", "drag-cell 31 5 26 5", "wait 3", "set Coins 42", "service ads fail",
          "restart", "expect currencies.Coins 42", "expect area Level_Home"});
    const std::string state = script.Do("state");
    EXPECT_THAT(state, testing::HasSubstr(R"({"name":"PR_A2","cell":[26,5],"state":"Idle"})"));

    const auto fails = [&](const char* step, const char* why) {
        try {
            script.Do(step);
            // Doesn't throw, so the catch below sees only errors of the step.
            ADD_FAILURE() << step << " went well";
        } catch (const std::exception& error) {
            EXPECT_THAT(error.what(), testing::HasSubstr(why));
        }
    };
    fails("expect currencies.Coins 43", "is \"42\"");
    // The merged PR_A2 stands on this cell.
    fails("set PR_A1 26,5", "isn't free");
    fails("tap UIPanel_Market/btn_Close", "on the screen");
    fails("drag-cell 1 2", "needs X Y X2 Y2");
    fails("service ads vanish", "ads can be");
    fails("jump", "no step");
    fails(("new " + std::filesystem::temp_directory_path().string()).c_str(), "is no profile");

    const ChangedContent two("home/Goals_Main.json", [](std::string text) {
        constexpr std::string_view one = "\"Count\": 1";
        // Changes the first match only; if there is none, replace throws and the test fails.
        return text.replace(text.find(one), one.size(), "\"Count\": 2");
    });
    // The content is named before the new game that has to read it.
    play({"content " + two.folder.path.string(), "new " + (folder.path / "another").string(), "boot",
          "expect quests.1_CreatePiece_PR_C4 0/2"});
}
