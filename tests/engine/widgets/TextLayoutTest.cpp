#include "engine/widgets/TextLayout.h"

namespace {
std::string Laid(const TextLayout& layout) {
    std::string all;
    for (const auto& line : layout.lines) all += (all.empty() ? "" : "|") + line.Text();
    return all;
}

TEST(TextLayout, BreaksWhereItsLanguageMay) {
    GameRun run;
    struct Case {
        const char *text, *laid;
        float width;
    };
    for (const auto& [text, laid, width] : std::initializer_list<Case>{
             {"Merge three seeds", "Merge three seeds", 0},
             {"Merge three seeds", "Merge|three|seeds", 95},
             {"one\\ntwo\nthree\\\\nfour", "one|two|three|four", 0},
             {"Fallschirmspringer", "Fallschirm-|springer", 170},
             {"Weck den Sonnenaufgangsfelsen", "Weck den|Sonnenauf-|gangsfelsen", 180},
             {"Möhrenpfannkuchen", "Möhrenpfann-|kuchen", 225},
             {"Mondblumen-Glashaus", "Mondblumen-|Glashaus", 220},
             {"4711-0815-4711-0815", "4711-0815-|4711-0815", 160},
             {"合成三颗种子", "合成三|颗种子", 90},
             {"合成三，颗种子", "合成|三，颗|种子", 90}, // no line begins with a comma
             {"세 개를 합치기", "세 개를|합치기", 100},
             {"", "", 50},
         })
        EXPECT_EQ(Laid(TextLayout(text, 30, {width, 0}, 1.35f)), laid) << text;
}

TEST(TextLayout, CentredLinesAreOfAboutTheSameLength) {
    GameRun run;
    const auto lay = [](const char* text, bool even) { return Laid(TextLayout(text, 30, {330, 0}, 1, 1, even)); };
    EXPECT_EQ(lay("It will be gone for good, all of it", false), "It will be gone for|good, all of it");
    EXPECT_EQ(lay("Could it perhaps be merged", false), "Could it perhaps be|merged");
    EXPECT_EQ(lay("Could it perhaps be merged", true), "Could it perhaps|be merged");
    EXPECT_EQ(lay("One\\nafter the other", true), "One|after the other");
    // Each paragraph by itself, also beside one that can't be narrower.
    EXPECT_EQ(lay("It was a pleasure to have you here\\nCould it perhaps be merged", true),
              "It was a pleasure|to have you here|Could it perhaps|be merged");
    EXPECT_EQ(lay("Unverwechselbarkeit und Tee\\n\\nCould it perhaps be merged", true),
              "Unverwechselbarkeit|und Tee||Could it perhaps|be merged");
    // Japanese at the end of a phrase, or else of a word.
    EXPECT_EQ(lay("戻せないよ。まだ使えるかも？", true), "戻せないよ。|まだ使えるかも？");
    EXPECT_EQ(lay("大文字でも小文字でもいいけど", true), "大文字でも|小文字でもいいけど");
    // Short words stay with the next one, signs with the one before.
    EXPECT_EQ(lay("Вместе с соседями веселее", true), "Вместе с соседями|веселее");
    EXPECT_EQ(lay("On attend encore un peu !", true), "On attend|encore un peu !");
}

// Others send texts too: one endless word costs no more than what can be read of it, and lies over nothing else.
TEST(TextLayout, EndlessWordsStayCheapAndInTheirRoom) {
    GameRun run;
    for (const std::string letter : {"a", "x", "é", "字", "[", " "}) {
        std::string text;
        while (text.size() < 100'000) text += letter;
        const TextLayout layout(text, 30, {900, 600}, 1.35f, TextLayout::LeastShare, true);
        EXPECT_LT(layout.CountLetters(), 20'000u) << letter;
        EXPECT_LE(layout.Extent().x, 930) << letter;
        EXPECT_LE(layout.Extent().y, 610) << letter;
    }
}

// What is far longer than any word is broken, and its letters stay as large as others.
TEST(TextLayout, EndlessWordsStayLarge) {
    GameRun run;
    const auto size = [](std::size_t letters) {
        return TextLayout("Look: " + std::string(letters, 'm'), 40, {600, 2000}, 1.35f).size;
    };
    EXPECT_FLOAT_EQ(size(5), 40);
    EXPECT_LT(size(20), 40);
    EXPECT_FLOAT_EQ(size(300), 40);
}

// Beside other letters blanks and figures are as wide as that font has them: nothing gapes or overlaps.
TEST(TextLayout, ColoursLeaveTheWordsWhereTheyWere) {
    GameRun run;
    const std::string plain = "Сейчас   - 15";
    const TextLayout coloured(plain + "[FF0000]Вкл.", 30, {}, 1);
    EXPECT_NEAR(coloured.lines[0].runs[1].x, Canvas::TextWidth(plain, 30), 1);
}

TEST(TextLayout, KeepsColoursAndPicturesInTheirPlace) {
    GameRun run;
    const TextLayout price("Pay [FF0000]now [00FF00]or[-] never[-] <sprite name=icon_Coins>45", 20, {}, 2);
    ASSERT_EQ(price.lines.size(), 1u);
    EXPECT_EQ(price.lines[0].Text(), "Pay now or never <icon_Coins>45");
    const auto& runs = price.lines[0].runs;
    ASSERT_EQ(runs.size(), 6u);
    EXPECT_EQ(runs[0].colour, std::nullopt);
    EXPECT_EQ(runs[1].colour, Colour::Hex("FF0000"));
    EXPECT_EQ(runs[2].colour, Colour::Hex("00FF00"));
    EXPECT_EQ(runs[3].colour, Colour::Hex("FF0000"));
    EXPECT_EQ(runs[4].width, 40);
    EXPECT_NEAR(runs[5].x, runs[4].x + 44, 0.01f) << "a little apart";
    const auto old = TextLayout("Free [s]<sprite name=icon_Coins>45[/s]!", 20, {}, 2).lines[0].runs;
    ASSERT_EQ(old.size(), 4u);
    EXPECT_TRUE(!old[0].isStruck && old[1].isStruck && old[2].isStruck && !old[3].isStruck);
    // A price stays with its picture; what is no markup is text.
    EXPECT_EQ(Laid(TextLayout("only <sprite name=icon_Coins>45", 20, {80, 0}, 2)), "only|<icon_Coins>45");
    EXPECT_EQ(Laid(TextLayout("[Ben] <3 [12345] <sprite name=", 20, {}, 2)), "[Ben] <3 [12345] <sprite name=");
}

TEST(TextLayout, WrapsWhereLinesFitElseShrinks) {
    GameRun run;
    const float width = TextLayout("Collect everything", 40, {}, 1).Extent().x;
    const auto at = [&](float share, float height) {
        return TextLayout("Collect everything", 40, {width * share, height}, 1);
    };
    EXPECT_EQ(at(1.1f, 60).size, 40);
    EXPECT_NEAR(at(0.9f, 60).size, 36, 0.1f);
    EXPECT_EQ(at(0.9f, 60).lines.size(), 1u);
    EXPECT_EQ(Laid(at(0.7f, 100)), "Collect|everything");
    EXPECT_EQ(at(0.7f, 100).size, 40);
    EXPECT_EQ(at(0.9f, 100).size, 40);
    // Too low for two such lines, and never too small to read.
    EXPECT_LT(at(0.7f, 60).size, 40);
    EXPECT_EQ(at(0.1f, 10).size, TextLayout::LeastSize);
    EXPECT_EQ(TextLayout("Collect", 24, {TextLayout("Collect", 24, {}, 1).Extent().x * 0.85f, 60}, 1).size,
              TextLayout::LeastSize);
    // A word is rather small than cut.
    const float word = TextLayout("Fallschirmspringer", 40, {}, 1).Extent().x;
    EXPECT_EQ(Laid(TextLayout("Unser Fallschirmspringer", 40, {word * 0.7f, 200}, 1)), "Unser|Fallschirmspringer");
}
} // namespace
