/*
 * Checks the text forms of values in JSON, the shortening of long texts, and MD5 sums. The
 * converters read several forms of a value and give a default for what they can't read, and what
 * they write must come back as the same value.
 */
#include "foundation/StringForms.h"
#include "engine/Utf8.h"
#include "foundation/Md5.h"

namespace {
TEST(StringForms, AnyValueComesOut) {
    EXPECT_EQ(FloatStringJsonConverter::Read("2.5"), 2.5f);
    EXPECT_EQ(FloatStringJsonConverter::Read(2.5), 2.5f);
    // Letters after a number spoil all of it: the result is 0, not 12.
    EXPECT_EQ(LongStringJsonConverter::Read("12abc"), 0);
    EXPECT_EQ(DateTimeOffsetStringJsonConverter::Read("1000"), DateTime(1970, 1, 1, 0, 0, 1));
    EXPECT_EQ(Vector2IntStringJsonConverter::Read(R"({"x":2,"y":5})"), (IntVector2{2, 5}));
    // Each of these goes through all four readers, so a text that is wrong in one way for points
    // must also be harmless for numbers and moments.
    for (const Json& bad : {Json(), Json(""), Json("(3,-4,5)"), Json("(3)"), Json("{"), Json(R"({"x":1,"y":null})")}) {
        EXPECT_EQ(Vector2IntStringJsonConverter::Read(bad), IntVector2()) << bad.Write();
        EXPECT_EQ(FloatStringJsonConverter::Read(bad), 0) << bad.Write();
        EXPECT_EQ(DateTimeOffsetStringJsonConverter::Read(bad), DateTime()) << bad.Write();
        EXPECT_EQ(DateTimeOffsetString2JsonConverter::Read(bad), DateTime()) << bad.Write();
    }
}
TEST(StringForms, WhatIsWrittenComesBack) {
    EXPECT_EQ(Vector2IntStringJsonConverter::Write({3, -4}), Json("(3,-4)"));
    EXPECT_EQ(Vector2IntStringJsonConverter::Read("(3,-4)"), (IntVector2{3, -4}));
    // The zero point and the empty moment are written as an empty text, which reads as them again.
    EXPECT_EQ(Vector2IntStringJsonConverter::Write({}), Json(""));
    EXPECT_EQ(DateTimeOffsetStringJsonConverter::Write({}), Json(""));
    const DateTime moment(2024, 1, 31, 20, 5, 9);
    EXPECT_EQ(DateTimeOffsetStringJsonConverter::Read(DateTimeOffsetStringJsonConverter::Write(moment)), moment);
    EXPECT_EQ(DateTimeOffsetString2JsonConverter::Write(moment), Json("1/31/2024 8:05:09 PM +00:00"));
    EXPECT_EQ(DateTimeOffsetString2JsonConverter::Read("1/31/2024 8:05:09 PM +00:00"), moment);
}
TEST(StringForms, LongTextsEndBetweenLetters) {
    // Letters are counted, not bytes: this has 12 letters but 13 bytes in UTF-8.
    EXPECT_EQ(Utf8::Shorten("Tee für alle", 12), "Tee für alle");
    // Ten letters would end inside "alle", so the text goes back to the end of the word before.
    // Without blanks, as below, it is cut after the third letter, and the dots come on top of the
    // limit.
    EXPECT_EQ(Utf8::Shorten("Tee für alle da", 10), "Tee für…");
    EXPECT_EQ(Utf8::Shorten("お茶が入ったよ", 3), "お茶が…");
}
TEST(Md5, KnownSums) {
    EXPECT_EQ(CalculateMD5Hash(""), "D41D8CD98F00B204E9800998ECF8427E");
    EXPECT_EQ(CalculateMD5Hash("abc"), "900150983CD24FB0D6963F7D28E17F72");
    // These 80 bytes need more than one of the 64-byte blocks of MD5.
    EXPECT_EQ(CalculateMD5Hash("12345678901234567890123456789012345678901234567890123456789012345678901234567890"),
              "57EDF4A22BE3C955AC49DA2E2107B67A");
    // A letter outside ASCII is hashed as a question mark, so texts that differ only in such
    // letters share a sum.
    EXPECT_EQ(CalculateMD5Hash("ä"), CalculateMD5Hash("?"));
}

TEST(StringForms, PositionsOfDocuments) {
    EXPECT_EQ(ServerUtils::ToDict(Vec3(1.5f, 2, 3)).Write(), R"({"x":"1.50","y":"2.00","z":"3.00"})");
    // Two digits are written, rounded and not cut: -0.126 becomes -0.13.
    EXPECT_EQ(ServerUtils::ToDict(Vec2{-0.126f, 0}).Write(), R"({"x":"-0.13","y":"0.00"})");
    EXPECT_EQ(ServerUtils::ToVector3(R"({"x":"1.50","y":2,"z":"3.00"})"), Vec3(1.5f, 2, 3));
    for (const char* text : {"", "nothing", "{}", "[1]"}) EXPECT_EQ(ServerUtils::ToVector2(text), Vec2());
}
} // namespace
