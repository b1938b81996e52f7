/*
 * Pins down how texts become numbers, enumerations, moments, ranges and sentences, and what comes
 * out when they can't be read. Mostly that is a default, sometimes with an error in the log, so
 * several tests hold a run whose errors they count.
 */
#include "foundation/Convert.h"
#include "foundation/Clock.h"
#include "foundation/IntVector2.h"
#include "foundation/Range.h"
#include "foundation/Terms.h"
#include "foundation/UberDictionary.h"
#include "QuietRun.h"

namespace {
// NONE is 0, Key_A 1 and Key_B 2; the jump to 200 leaves 3 without a name.
enum class Fog : int { Unknown = -1, NONE, Key_A, Key_B, Far = 200 };

TEST(Text, WritesNumbersForReading) {
    for (const auto& [number, text] : {std::pair(-999, "-999"), {-1000, "-1,000"}, {1234567, "1,234,567"}})
        EXPECT_EQ(Text::FormatWithCommas(number), text);
    // Digits are cut, not rounded, which would give 3.15. Missing ones are filled with zeros, and
    // the point stays even when no digits are asked for.
    EXPECT_EQ(Text::TruncateFloatString("3.14959", 2), "3.14");
    EXPECT_EQ(Text::TruncateFloatString("7", 2), "7.00");
    EXPECT_EQ(Text::TruncateFloatString("2.5", 0), "2.");
}

TEST(Convert, FallsBackToTheDefault) {
    EXPECT_EQ(ConvertExtensions::Int("abc", 7), 7);
    EXPECT_EQ(ConvertExtensions::Int(" -12 "), -12);
    // This is 2^53 + 1, which a double can't hold, so the text must not pass through one.
    EXPECT_EQ(ConvertExtensions::Long("9007199254740993"), 9007199254740993);
    EXPECT_EQ(ConvertExtensions::ULong("18446744073709551615"), UINT64_MAX);
    EXPECT_EQ(ConvertExtensions::Float(".5"), 0.5f);
    EXPECT_TRUE(ConvertExtensions::Bool("false", true));
    EXPECT_TRUE(ConvertExtensions::Bool("T"));
    EXPECT_FALSE(ConvertExtensions::Bool("yes"));
}

TEST(Convert, ReadsEnumerationsByNameAndNumber) {
    QuietRun run;
    EXPECT_EQ(ConvertExtensions::GetEnumValue<Fog>(" Key_B "), Fog::Key_B);
    EXPECT_EQ(ConvertExtensions::GetEnumValue<Fog>("key_b", true), Fog::Key_B);
    EXPECT_EQ(ConvertExtensions::GetEnumValue<Fog>("200"), Fog::Far);
    EXPECT_EQ(ConvertExtensions::GetEnumValue<Fog>("Unknown"), Fog::Unknown);
    // Names joined by a comma are combined: 1 and 2 give 3.
    EXPECT_EQ(ConvertExtensions::GetEnumValue<Fog>("Key_A,Key_B"), Fog(3));
    EXPECT_EQ(ConvertExtensions::GetEnumValue<Fog>(""), Fog::NONE);
    EXPECT_EQ(run.errors.Count(), 0);
    // Case counts unless the second argument is true. An unknown name gives NONE and an error,
    // whereas the empty text above gave NONE silently.
    EXPECT_EQ(ConvertExtensions::GetEnumValue<Fog>("key_b"), Fog::NONE);
    EXPECT_EQ(run.errors.Count(), 1);
    EXPECT_EQ(EnumNames<Fog>::Of(Fog::Far), "Far");
    EXPECT_EQ(EnumNames<Fog>::Of(Fog(3)), "");
}

TEST(Convert, MomentsOfServersAreNowWhenTheyCantBeRead) {
    QuietRun run;
    const GivenTime time;
    Clock::Use(time);
    // ConvertExtensions reads seconds, so 86400 is one day; UExt reads milliseconds, so 1000 is
    // one second.
    EXPECT_EQ(ConvertExtensions::ConvertUtcToDateTime("86400"), DateTime(1970, 1, 2));
    EXPECT_EQ(UExt::ConvertUtcToDateTime("1000"), DateTime(1970, 1, 1, 0, 0, 1));
    EXPECT_EQ(run.errors.Count(), 0);
    // The last two are numbers, but beyond what the calendar holds, in seconds as well as in
    // milliseconds.
    for (const char* text : {"", "2023-12-24 10:00:00Z", "9223372036854775807", "-99999999999999"}) {
        EXPECT_EQ(ConvertExtensions::ConvertUtcToDateTime(text), time.UtcNow()) << text;
        EXPECT_EQ(UExt::ConvertUtcToDateTime(text), time.UtcNow()) << text;
    }
    EXPECT_EQ(run.errors.Entries().size(), 4u);
}

TEST(Range, ReadsItsCell) {
    // A single number is both ends, three parts give an empty range, and an unreadable part is 0
    // without spoiling the other.
    const struct {
        const char* cell;
        int min, max;
    } cases[] = {{"3,7", 3, 7}, {"5", 5, 5}, {"", 0, 0}, {"1,2,3", 0, 0}, {"a,4", 0, 4}, {" 2 , 4 ", 2, 4}};
    for (const auto& c : cases) {
        EXPECT_EQ(RangeI(c.cell), RangeI(c.min, c.max)) << c.cell;
        EXPECT_EQ(RangeF(c.cell), RangeF(float(c.min), float(c.max))) << c.cell;
    }
    EXPECT_EQ(RangeI(3, 7).ToReadableString(), "3-7");
    // A whole-number range leaves its end out, so 99 percent of the way from 3 to 7 is still 6.
    // The float range below contains its end.
    EXPECT_EQ(RangeI(3, 7).GetValueAtPercentOfRange(0.99f), 6);
    EXPECT_FALSE(RangeI(3, 7).Contains(7));
    EXPECT_TRUE(RangeF(2, 4).Contains(4));
    EXPECT_EQ(RangeF(2, 4).ToString(), "RangeF: (2, 4)");
    EXPECT_EQ(RangeF(6, 2).GetPercentOfRangeAtValue(4), -0.5f);
}

TEST(UberDictionary, KeepsItsOrderAndNeverFails) {
    QuietRun run;
    UberDictionary<std::string, int> table;
    for (const char* key : {"x", "y", "z"}) table.Add(key, 1);
    table.Remove("y");
    table.Add("w", 2);
    table.Add("x", 3);
    std::string order;
    for (const auto& [key, value] : table) order += key + std::to_string(value);
    // Removing y frees its place and w takes it, so w comes before z. The second x overwrites the
    // value 1 and logs an error.
    EXPECT_EQ(order, "x3w2z1");
    ASSERT_EQ(run.errors.Count(), 1);
    EXPECT_EQ(run.errors.Entries()[0].text, "key repeat error!!!!key:x");
    EXPECT_EQ(table["y"], 0);
    table.SetDefaultKey("w");
    // A missing key now reads as the value of w instead of 0.
    EXPECT_EQ(table["y"], 2);

    UberDictionary<Fog, int> fogs;
    fogs.Add(Fog::Key_A, 1);
    fogs.Add(Fog::Key_A, 1);
    EXPECT_EQ(run.errors.Entries()[1].text, "key repeat error!!!!key:Key_A");
}

TEST(Terms, FallBackToEnglishAndToThemselves) {
    GameRun run;
    EXPECT_EQ(Say("piece.name.Soft1"), "Lost Penny");
    // The first value looks like the placeholder of the second, so values that were put in must
    // not be searched again.
    EXPECT_EQ(Say("window.event.step.reward.header", "{1}", 5), "Step {1} of 5") << "a name may look like that";
    ScriptLocalization::SetLanguage("de");
    EXPECT_EQ(Say("piece.name.Soft1"), "Verlorener Groschen");
    EXPECT_EQ(ScriptLocalization::GetEnglish("piece.name.Soft1"), "Lost Penny");
    EXPECT_EQ(Say("common.button.buy", 1200), "1200");
    EXPECT_EQ(Say("common.button.buy", "all"), "all");
    // An unknown term is returned as it is. One with blanks passes for a sentence and logs
    // nothing, unlike the dotted one below.
    EXPECT_EQ(Say("no such term", 5), "no such term");
    EXPECT_EQ(run.errors.Count(), 0) << "it is a sentence";
    EXPECT_EQ(Say("window.nothing"), "window.nothing");
    EXPECT_EQ(run.errors.Count(), 1);
    EXPECT_EQ(IntVector2({3, -1}).ToString(), "[3,-1]");
}
} // namespace
