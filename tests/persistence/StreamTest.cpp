/*
 * Pins down the binary format of saved data byte by byte, and what reading does with damaged
 * input. Values go through QZBinaryWriter and are compared as hex, or go to Base64 text with
 * GetSaveStream and come back through InitFromStream. A change that breaks the expected bytes here
 * would also make existing saves unreadable.
 */
#include "persistence/Stream.h"
#include "foundation/Base64.h"
#include "foundation/TimeStamp.h"
#include "persistence/Hex.h"

namespace {
template <class... T> std::string Written(const T&... values) {
    QZBinaryWriter writer;
    writer(values...);
    return Hex(writer.Bytes());
}
enum class Kind : std::uint8_t { First, Second };

TEST(Stream, ValuesHaveTheirBytes) {
    // The low byte comes first: the int 1 is 01000000 and 0x1234 is 3412. A bool takes one byte.
    EXPECT_EQ(Written(true, 1, std::uint8_t(255), std::int8_t(-1), std::uint16_t(0x1234)), "0101000000ffff3412");
    EXPECT_EQ(Written(std::int64_t(-2), std::uint64_t(1) << 63), "feffffffffffffff0000000000000080");
    EXPECT_EQ(Written(1.5f, Vec3(0, -2, 1)), "0000c03f00000000000000c00000803f");
    // A string begins with its length in bytes, not in characters: the last one is a single
    // character of three bytes.
    EXPECT_EQ(Written("", "a", "\xE2\x82\xAC"), "00016103e282ac");
    // An enum takes four bytes, though this one is declared with a single byte.
    EXPECT_EQ(Written(Kind::Second), "01000000");
    EXPECT_EQ(Written(TimeStamp(std::uint64_t(0x0102))), "010201000000000000");
    EXPECT_EQ(Written(std::string(127, 'x')).substr(0, 4), "7f78");
    // The length is written seven bits at a time, low ones first, with the high bit set while more
    // follow. 300 is 2 * 128 + 44, so it becomes ac 02.
    EXPECT_EQ(Written(std::string(128, 'x')).substr(0, 6), "800178");
    EXPECT_EQ(Written(std::string(300, 'x')).substr(0, 6), "ac0278");

    QZBinaryWriter lists;
    lists.LeadArray(std::vector<std::string>{"a", "bc"});
    lists.Array(std::vector<bool>{true, false});
    lists.Array(std::map<int, std::string>{{7, "x"}});
    // LeadArray puts a zero byte before the four bytes of the count, Array has the count alone.
    // The elements follow, for a map each key with its value.
    EXPECT_EQ(Hex(lists.Bytes()), "0002000000016102626302000000010001000000070000000178");
}

struct Record {
    static constexpr const char* ReadError = "Record ReadStream error!";
    bool truth = false;
    std::int64_t number = 0;
    std::string text;
    std::vector<std::string> names;
    std::map<std::string, float> shares;
    Kind kind = Kind::First;
    bool operator==(const Record&) const = default;
    // One function serves reading and writing, so the order of these lines is the format.
    template <class Archive> void Fields(Archive& archive) {
        archive.Version(3);
        archive(truth, number, text, kind);
        archive.LeadArray(names);
        archive.Array(shares);
    }
};
const Record example{true, -5, "caf\xC3\xA9", {"a", ""}, {{"b", 0.5f}}, Kind::Second};

TEST(Stream, ARecordComesBack) {
    GameRun run;
    const auto text = GetSaveStream(example);
    ASSERT_TRUE(text);
    Record read;
    EXPECT_TRUE(InitFromStream(read, *text));
    EXPECT_EQ(read, example);
    EXPECT_EQ(QZBinaryReader("\x02").Read<bool>(), true);
    // The first format of a moment had no time in it.
    QZBinaryReader moments(std::string("\0\1\2\0\0\0\0\0\0\0", 10));
    // The first moment is the single byte 0. The second has a 1 and then eight bytes. The length
    // 10 is given because a plain literal would end at its first zero.
    EXPECT_EQ(moments.Read<TimeStamp>(), TimeStamp::TimeZero());
    EXPECT_EQ(moments.Read<TimeStamp>(), TimeStamp(std::uint64_t(2)));
    // Bytes that are no UTF-8 become U+FFFD: one for the lone FF, one for the two bytes of a
    // character that was cut off.
    EXPECT_EQ(QZBinaryReader("\x05"
                             "a\xFF"
                             "b\xE2\x82")
                  .Read<std::string>(),
              "a\xEF\xBF\xBD"
              "b\xEF\xBF\xBD");
    std::vector<int> list{1};
    // Four FF bytes are the count -1, which empties the list and is no error.
    QZBinaryReader(std::string(4, '\xFF')).Array(list);
    EXPECT_TRUE(list.empty());
}

TEST(Stream, TheFirstErrorFailsTheWholeStream) {
    GameRun run;
    Log::SetSilent(true);
    QZBinaryWriter writer;
    writer(example);
    // Wherever the record is cut off, reading it must fail; no shorter piece may pass for a whole
    // one.
    for (std::size_t length = 1; length < writer.Bytes().size(); ++length) {
        Record read;
        EXPECT_FALSE(InitFromStream(read, Base64::Encode(writer.Bytes().substr(0, length)))) << length;
    }
    EXPECT_EQ(run.errors.Entries()[0].text, Record::ReadError);
    // Counts and lengths that say more than there is.
    std::vector<Record> list;
    // The count says 2147483647 records and none follow.
    EXPECT_THROW(QZBinaryReader("\xFF\xFF\xFF\x7F").Array(list), StreamError);
    // In turn: two bytes promised and one there, a huge length, one with all 32 bits set, and one
    // that runs over 32 bits.
    for (const char* length : {"\x02x", "\xFF\xFF\xFF\x7F", "\xFF\xFF\xFF\xFF\x0F", "\xFF\xFF\xFF\xFF\xFF\x01"})
        EXPECT_THROW(QZBinaryReader(length).Read<std::string>(), StreamError);
    // Whoever catches an error on the way doesn't make a good stream of it.
    auto careless = [](QZBinaryReader& reader) {
        try {
            reader.Read<std::int64_t>();
        } catch (const StreamError&) {}
    };
    // Three bytes are too few for an int64. The reader remembers the failure even though the
    // exception was swallowed.
    EXPECT_FALSE(InitFromStream(careless, Base64::Encode("abc")));
    // A writer that throws halfway gives no text at all, not the part that was written.
    EXPECT_FALSE(GetSaveStream([](QZBinaryWriter& to) {
        to(1);
        throw std::runtime_error("no");
    }));
    Log::SetSilent(false);
}

// What is damaged is set aside; this isn't.
TEST(Stream, WhatThereIsNoMemoryForIsNotDamaged) {
    // Lack of memory goes through to the caller instead of becoming a false like other errors.
    EXPECT_THROW(InitFromStream([](QZBinaryReader&) { throw std::bad_alloc(); }, Base64::Encode("garden")),
                 std::bad_alloc);
}

TEST(Stream, Base64) {
    for (auto [bytes, text] : std::map<std::string, std::string>{
             {"", ""}, {"a", "YQ=="}, {"ab", "YWI="}, {"abc", "YWJj"}, {"\xFF\xEF\xBE", "/+++"}}) {
        EXPECT_EQ(Base64::Encode(bytes), text);
        EXPECT_EQ(Base64::Decode(text), bytes);
    }
    // Padding that is missing, followed by more, alone or too long is refused, and so is a blank.
    for (const char* wrong : {"YQ", "YQ=a", "Y Q=", "====", "YQ==="}) EXPECT_FALSE(Base64::Decode(wrong)) << wrong;
}
} // namespace
