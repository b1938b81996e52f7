/*
 * Changes the language under a text, a note and a flag and looks at what each of them shows. The
 * text and the note follow at once; the flag is read after it has been hidden and shown again.
 */
#include "waiting/ui/LanguageTexts.h"
#include "foundation/Terms.h"

namespace {
TEST(Language, WordsOverTheWorldFollowIt) {
    const GameRun run;
    Object& root = Scene::Instance().Create("root");
    auto& words = Widget::Make<Localization_TextObjectToggler>(root, "words", {200, 40});
    auto& note = root.AddChild("note");
    note.Add<Localization_ObjectHiderShower>();
    Scene::Instance().Frame();
    EXPECT_FALSE(note.Active()) << "only for those who don't read English";

    // The number takes the place of {#} in what stands before the word, so "+{#} " with 12 gives
    // "+12 " and the whole "+12 Free!".
    words.SetText_ByLocKey("common.button.free", "+{#} ", "!", "12");
    EXPECT_EQ(words.GetText(), "+12 Free!");
    const TextStyle own = words.caption.style;
    words.SetColor(InfoTextColorID::Red);
    // A second colour on top of the first mustn't take red for the text's own style, or White
    // couldn't bring that back.
    words.SetColor(InfoTextColorID::Blue);
    EXPECT_FALSE(words.caption.style == own);
    words.SetColor(InfoTextColorID::White);
    EXPECT_TRUE(words.caption.style == own);
    ScriptLocalization::SetLanguage("de");
    EXPECT_EQ(words.GetText(), "+12 Gratis!");
    EXPECT_TRUE(note.Active());
    Sprite& flag = Widget::Make<Sprite>(root, "flag", {50, 50}, "icon_Coins");
    flag.GetObject().Add<AutoChoosePicByLanguage>().item_AutoChoosePics = {{"en", "flag_en"}, {"de", "flag_de"}};
    const auto shown = [&] {
        flag.Show(false);
        flag.Show(true);
        return flag.name;
    };
    EXPECT_EQ(shown(), "flag_de");
    // Plain text takes the place of the key, so the next change of language leaves it alone.
    words.SetText("42", "Lv ");
    ScriptLocalization::SetLanguage("en");
    EXPECT_EQ(words.GetText(), "Lv 42");
    // The flag wasn't shown again while the language was English, so it still bears the German
    // picture here.
    ScriptLocalization::SetLanguage("ja");
    EXPECT_EQ(shown(), "flag_de") << "a language without one keeps what is there";
}
} // namespace
