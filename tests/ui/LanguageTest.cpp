/*
 * Checks which language is spoken at the start and after a choice, whether the translated words
 * fit on their buttons, and how a countdown runs to its end. The startup cases call
 * LanguageManager directly, while the others boot a whole game and tap through its panels. The
 * countdown runs on a clock that the test moves by hand, so no real time passes.
 */
#include "engine/RunSettings.h"
#include "persistence/Prefs.h"
#include "play/driver/GamePlay.h"
#include "ui/Countdown.h"
#include "ui/DevPages.h"
#include "ui/LanguageManager.h"
#include "ui/LanguageObjects.h"
#include "ui/Parts.h"
#include "ui/UIManager.h"

namespace {
TEST(Language, IsThePlayersElseTheDevicesElseEnglish) {
    struct Case {
        const char *stored, *device, *spoken, *storedThen;
    };
    // The region decides between the Chinese scripts, and pt_PT falls back on pt-BR. English is
    // stored when nothing matches, while a language found on the device isn't. An unknown stored
    // code is passed over but stays stored.
    const Case cases[] = {
        {"", "", "en", "en"},       {"", "da_DK", "en", "en"},  {"", "de_AT", "de", ""},     {"", "pt_PT", "pt-BR", ""},
        {"", "zh_CN", "zh-CN", ""}, {"", "zh_HK", "zh-TW", ""}, {"ko", "de_AT", "ko", "ko"}, {"xx", "fr", "fr", "xx"},
    };
    for (const Case& c : cases) {
        // A new run for each case, so that the "en" stored by one isn't found by the next.
        const GameRun run;
        RunSettings::Instance().language = c.device;
        if (*c.stored) SaveUtils::SetString("language", c.stored);
        LanguageManager::SelectStartupLanguage();
        EXPECT_EQ(LanguageManager::CurrentLanguageCode(), c.spoken) << c.device;
        EXPECT_EQ(SaveUtils::GetString("language"), c.storedThen) << c.device;
    }
}

// On each button of the game, in each language, the words stand on one line and inside of it.
TEST(Language, ChangesAllThatIsSeenAndFitsOnButtons) {
    GamePlay play;
    play.Boot();
    DevPages::Open("Words");
    play.Wait(1);
    for (const auto& [name, code] : LanguageManager::LocalizedLanguageNameToCode()) {
        if (code != "en") play.Tap("UIPanel_DevPages/btn_" + code);
        play.Wait(0.1f);
        // Looked up anew in each round, since the tap before may have changed what the page shows.
        const Ref<Object> grid = UIManager::OpenPanels().front()->GetObject().Find("Container/_ScrollView/_Buttons");
        ASSERT_TRUE(grid);
        // Guards the loop below, which would prove nothing on an empty grid.
        EXPECT_GT(grid->Children().size(), 50u);
        for (const Object* child : grid->Children()) {
            const Ref<PushButton> button = child->Get<PushButton>();
            const TextLayout& words = button->caption.Layout(button->Face().Size());
            EXPECT_EQ(words.lines.size(), 1u) << code << " " << child->Name() << ": " << button->caption.text;
            EXPECT_LE(words.Extent().x, button->Face().Width() + 0.1f) << code << " " << child->Name();
        }
        const Ref<PushButton> free = grid->Find("common.button.free")->Get<PushButton>();
        EXPECT_EQ(free->caption.text, Say("common.button.free"));
        if (code != "en") EXPECT_NE(free->caption.text, "Free") << code;
    }
    play.Restart();
    // The last language tapped was Korean, and it has outlived the restart.
    EXPECT_EQ(LanguageManager::GetCurrentLanguageName(), "한국어");
}

TEST(Language, IsChosenInItsPanel) {
    GamePlay play;
    play.Boot();
    UIManager::OpenUIPanel({"UIPanel_ChooseLanguage"});
    play.Wait(1);
    play.Tap("UIPanel_ChooseLanguage/btn_en");
    play.Wait(1);
    EXPECT_TRUE(UIManager::HasUI()) << "that one is spoken already";
    play.Tap("UIPanel_ChooseLanguage/btn_de");
    play.Wait(1);
    EXPECT_FALSE(UIManager::HasUI());
    EXPECT_EQ(Say("common.button.free"), "Gratis");
    // The carriage return at the end of the name must not keep the language from being found.
    LanguageManager::PlayerSelectedNewLanguage("English\r");
    EXPECT_TRUE(LanguageManager::CurrentLanguageIsEnglish());
}

TEST(Countdown, RunsToItsEndAndCallsOnce) {
    // Declared before the run, so it is destroyed after it and the clock stays valid all the
    // while.
    GivenTime time;
    const GameRun run;
    Clock::Use(time);
    Label& label = Widget::Make<Label>(Scene::Instance().Create("root"), "label", {200, 40});
    const auto pass = [&](double seconds) {
        time.Pass(seconds);
        Scene::Instance().Frame();
    };
    int ends = 0;
    const DateTime end = TimerService::UtcNow() + 65;
    Countdown::On(label, {.end = end, .form = TimeText::GetFormatCountDownTime_Two, .atEnd = [&] { ++ends; }});
    EXPECT_EQ(label.Text(), "01:05");
    pass(5.5);
    // 59.5 seconds are left, and the half is dropped.
    EXPECT_EQ(label.Text(), "00:59");
    pass(60);
    // A second pass after the end, which must not call atEnd again.
    pass(60);
    EXPECT_EQ(label.Text(), "00:59") << "it keeps what it said last";
    EXPECT_EQ(ends, 1);
    Countdown::On(label, {.end = end, .atEnd = [&] { ++ends; }});
    EXPECT_EQ(label.Text(), "") << "a row that is filled again shows nothing of the one before";
    EXPECT_EQ(ends, 1) << "what was past already has no end";
}
} // namespace
