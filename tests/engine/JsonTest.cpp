/*
 * Checks that Json gives back what it has read, converts loose cells by fixed rules and fails with
 * an error that names the place. The last case does the same for Files, whose writes either
 * succeed or leave the old content. The expected texts are compared to the letter, so a change of
 * spacing, order or escapes shows up here.
 */
#include "engine/Files.h"
#include "engine/JsonLines.h"
#include "QuietRun.h"
#include <unistd.h>

namespace {
TEST(Json, KeepsOrderAndWholeNumbers) {
    // The first number is 2^53 + 1, which a double would round to 9007199254740992, so whole
    // numbers can't go through one.
    const std::string text = R"({"z":9007199254740993,"a":[1,2.5,true,null,"\"\n\u0001ü"],"m":{}})";
    const Json read = Json::Parse(text);
    EXPECT_EQ(read.Write(), text);
    EXPECT_EQ(WriteLines(Json::Parse(R"({"a":[1,{}],"b":[]})")),
              "{\n    \"a\": [\n        1,\n        {}\n    ],\n    \"b\": []\n}");
    EXPECT_EQ(read.GetLong("z"), 9007199254740993);
    EXPECT_EQ(read["a"][1].ToText(), "2.5");
    // A key asked of a list gives null, and so does an index asked of that null; neither throws.
    EXPECT_TRUE(read["a"]["nothing"][7].IsNull());

    Json made = Json::Object{{"area", "Level_Home"}, {"level", 3}};
    made.Set("level", 4);
    made.Set("done", Json(std::vector<std::string>{"a", "b"}));
    EXPECT_EQ(made, Json::Parse(R"({"area":"Level_Home","level":4,"done":["a","b"]})"));
}

TEST(Json, ACopyKeepsWhatItHas) {
    Json one = Json::Parse(R"({"a":[1],"b":{"c":2}})");
    Json inner = one["b"];
    const Json copy = one;
    inner.Set("c", 3);
    one.Set("b", inner);
    // The object gets a copy of itself as it is now, not a link to itself, so writing it comes to
    // an end.
    one.Set("itself", one);
    EXPECT_EQ(copy.Write(), R"({"a":[1],"b":{"c":2}})");
    EXPECT_EQ(one.Write(), R"({"a":[1],"b":{"c":3},"itself":{"a":[1],"b":{"c":3}}})");
    EXPECT_FALSE(one == copy);
}

TEST(Json, TellsWhereATextBreaks) {
    try {
        // The colon after "b" is missing in the second line. The message must name that line
        // without quoting the text.
        Json::Parse("{\"a\": 1,\n\"b\" \"secret\"}");
        FAIL();
    } catch (const JsonError& error) {
        EXPECT_THAT(error.what(), testing::HasSubstr("at line 2"));
        EXPECT_THAT(error.what(), testing::Not(testing::HasSubstr("secret"))) << "errors are reported";
    }
    EXPECT_THROW(Json::Parse(""), JsonError);
    // So many open lists must end in an error before a reader that calls itself for each runs out
    // of stack.
    EXPECT_THROW(Json::Parse(std::string(100'000, '[')), JsonError);
}

TEST(Json, ReadsLooseCells) {
    QuietRun run;
    // A cell that can't be read as a number gives 0, not the fallback of 5. Only null gives the
    // fallback, and not for truth: there null is false although the fallback is true. A whole
    // number isn't cut out of a decimal one, so 12.5 gives 0 while 3.0 gives 3. "1e39" is beyond
    // the range of a float.
    const struct {
        const char* cell;
        int whole;
        float decimal;
        bool truth;
        const char* text;
    } cases[] = {
        {"12", 12, 12, false, "12"},
        {"\" 12 \"", 12, 12, false, " 12 "},
        {"\"+7\"", 7, 7, false, "+7"},
        {"\"+-7\"", 0, 0, false, "+-7"},
        {"12.5", 0, 12.5f, false, "12.5"},
        {"3.0", 3, 3, false, "3"},
        {"\"1,000.5\"", 0, 1000.5f, false, "1,000.5"},
        {"\"2e3\"", 0, 2000, false, "2e3"},
        {"99999999999", 0, 99999999999.f, false, "99999999999"},
        {"\"abc\"", 0, 0, false, "abc"},
        {"\"inf\"", 0, 0, false, "inf"},
        {"\"1e39\"", 0, 0, false, "1e39"},
        {"\"\"", 0, 0, false, ""},
        {"1", 1, 1, true, "1"},
        {"\"X\"", 0, 0, true, "X"},
        {"true", 0, 0, true, "True"},
        {"null", 5, 5, false, "5"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.cell);
        const Json row = Json::Parse("{\"cell\":" + std::string(c.cell) + "}");
        EXPECT_EQ(row.GetInt("cell", 5), c.whole);
        EXPECT_EQ(row.GetFloat("cell", 5), c.decimal);
        EXPECT_EQ(row.GetBool("cell", true), c.truth);
        EXPECT_EQ(row.GetString("cell", "5"), c.text);
    }
    // Here the cell is missing altogether, and the fallback holds for truth too.
    EXPECT_EQ(Json().GetInt("cell", 5), 5);
    EXPECT_TRUE(Json().GetBool("cell", true));
}

TEST(Files, AFailedWriteLeavesTheOldFile) {
    const Files::Path folder = testing::TempDir() + "files" + std::to_string(getpid());
    Files::Write(folder / "deep" / "a.txt", "old");
    // A folder in the place of the file that is written first makes the write fail before the old
    // file is touched.
    std::filesystem::create_directory(folder / "deep" / "a.txt.new");
    EXPECT_THROW(Files::Write(folder / "deep" / "a.txt", "new"), std::runtime_error);
    EXPECT_EQ(Files::Read(folder / "deep" / "a.txt"), "old");
    try {
        Files::Read(folder / "missing.txt");
        FAIL();
    } catch (const std::runtime_error& error) {
        EXPECT_THAT(error.what(), testing::HasSubstr("missing.txt: No such"));
    }
    std::filesystem::remove_all(folder);
}
} // namespace
