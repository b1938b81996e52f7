/*
 * Runs a booted game through its early screens and reports what CutTexts finds in each listed
 * language, then checks how numbers are written in three languages. One GamePlay serves all the
 * screens of the first test, so panels are closed between them and the language goes back to
 * English after each look.
 */
#include "definitions/MainGoalDefinition.h"
#include "foundation/NumberText.h"
#include "foundation/Terms.h"
#include "play/driver/CutTexts.h"
#include "play/driver/GamePlay.h"
#include "purchases/Stage.h"
#include "quests/UIPanel_TaskQuest.h"
#include "ui/LanguageManager.h"
#include "ui/UIManager.h"

namespace {
// What a player meets in the first hour. No text there is cut or too small, in any language, on the narrowest screen.
TEST(TextsPlay, AreWholeInEveryLanguage) {
    GamePlay play;
    play.Boot();
    play.SetScreen(1024, 768);
    play.Set("level", "9");
    play.Set("goods", "2");
    play.Wait(3);
    // The two frames let the screen take up a new language before it is searched. ADD_FAILURE
    // doesn't end the test, so one run lists the cut texts of all languages.
    const auto look = [&](const std::string& screen) {
        for (const auto& [name, code] : LanguageManager::LocalizedLanguageNameToCode()) {
            play.Set("language", code);
            play.Frames(2);
            for (const std::string& text : CutTexts()) ADD_FAILURE() << screen << ", " << code << ": " << text;
        }
        play.Set("language", "en");
    };
    look("the new level");
    play.ClosePanels();
    look("the main screen");

    struct Screen {
        const char* panel;
        int tabs = 0;
    };
    constexpr Screen screens[] = {{"UIPanel_Market", 4},       {"UIPanel_Orders", 3},       {"UIPanel_Settings"},
                                  {"UIPanel_TapConfirm"},      {"UIPanel_ChooseLanguage"},  {"UIPanel_Travel"},
                                  {"UIPanel_DailyObjectives"}, {"UIPanel_Tip_Mist"},        {"UIPanel_Worker"},
                                  {"UIPanel_Tip_Mana"},        {"UIPanel_Tip_ManaAfterFog"}};
    for (const auto& [panel, tabs] : screens) {
        // A panel that didn't open would have no cut texts and pass unseen, so the test stops
        // here.
        ASSERT_TRUE(UIManager::OpenUIPanel(panel)) << panel;
        play.Wait(1);
        // A panel without tabs is still looked at once, untapped: 0 tabs give the single round 1,
        // while 4 give taps on tab_1 to tab_4.
        for (int tab = 1; tab <= std::max(1, tabs); ++tab) {
            if (tabs > 0) play.Tap(panel + std::string("/tab_") + std::to_string(tab));
            look(panel + std::string(" ") + std::to_string(tab));
        }
        play.ClosePanels();
    }
    // The quest that has most to say, and to show.
    MainGoals castle(*Table<MainGoalDefinition>::Find("43_CreatePiece_AM"));
    UIManager::OpenUIPanel<UIPanel_TaskQuest>({castle});
    play.Wait(1);
    look("the quest for the castle");
    play.ClosePanels();
    // What the villagers say in that time.
    for (const char* talk : {"445", "546", "noplot_1"}) {
        play.Set("dialog", talk);
        play.Wait(2);
        look(std::string("talk ") + talk);
        play.ClosePanels();
    }
}

TEST(TextsPlay, NumbersFollowTheLanguage) {
    GamePlay play;
    play.Boot();
    struct Case {
        const char *language, *whole, *share, *exact, *times;
    };
    // PercentExact counts in hundredths of a percent, so 1205 is 12.05%. Times adds the price
    // itself: 150% more is 1 + 1.5, thus 2.5x. The French spaces are no-break ones, and an
    // ordinary space would fail the comparison.
    for (const auto& [language, whole, share, exact, times] : std::initializer_list<Case>{
             {"en", "1,234,567", "7%", "12.05%", "2.5x"},
             {"tr", "1.234.567", "%7", "%12,05", "2,5x"},
             {"fr", "1\u00a0234\u00a0567", "7\u00a0%", "12,05\u00a0%", "2,5x"},
         }) {
        ScriptLocalization::SetLanguage(language);
        EXPECT_EQ(NumberText::Whole(1234567), whole);
        EXPECT_EQ(NumberText::Percent(7), share);
        EXPECT_EQ(NumberText::PercentExact(1205), exact);
        EXPECT_EQ(ValueStar::Times("150%"), times); // more than its price
    }
}
} // namespace
