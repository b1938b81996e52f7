/*
 * Pins down the bytes in which a level is saved and checks that older and damaged streams are
 * dealt with. Bytes writes a record, Again writes it, reads it and writes it once more, and Thing
 * and FullLevel provide records with many parts filled in. Some tests compare bytes, others write
 * old layouts by hand and check that nothing is left unread. The last one feeds cut and altered
 * streams to the reader.
 */
#include "persistence/LevelRecord.h"
#include "foundation/Base64.h"
#include "persistence/Hex.h"
#include <random>

namespace {
template <class Record> std::string Bytes(const Record& record) {
    QZBinaryWriter writer;
    writer(record);
    return writer.Bytes();
}
// Bytes are compared instead of records, so a field that is lost on the way shows up if its value
// is not the default.
template <class Record> std::string Again(const Record& record) {
    return Bytes(QZBinaryReader(Bytes(record)).Read<Record>());
}

struct LevelRecord : testing::Test {
    GameRun run;
    // Damaged records are read on purpose here, so the log is kept quiet; the destructor turns it
    // on again for other tests.
    LevelRecord() { Log::SetSilent(true); }
    ~LevelRecord() override { Log::SetSilent(false); }
};

// Kinds 1 to 5 carry a part of their own, and 0 is a plain thing. The guid 0x0102 has two
// different bytes, so their order shows in the stream: 02 comes before 01.
SaveData_DrawnObject Thing(int kind) {
    SaveData_DrawnObject thing{.guid = 0x0102, .prefabName = "PR_C1"};
    switch (kind) {
    case 1:
        thing.kind = SaveData_BuildObject{9, 2, true};
        break;
    case 2:
        thing.kind = SaveData_ObstacleObject{3, 9};
        break;
    case 3:
        thing.kind = SaveData_CastleObject{4, 5, 6, 7};
        break;
    case 4:
        thing.kind = SaveData_MineObject{1, 2, 3, 4, true};
        break;
    case 5:
        thing.kind = SaveData_WorkerObject{60};
        break;
    }
    return thing;
}
SaveData_Level FullLevel() {
    SaveData_Level level;
    level.mapVersion = 3;
    level.board.cells = {{1, 2, SaveData_DeathComponent{2, 30, 40, 5}, {}},
                         {-1, 4, {}, SaveData_Keyhole{true, FogGroupID::Key_A, "K"}}};
    level.board.fogMap = {
        2, 3, {FogGroupID(0), FogGroupID(1), FogGroupID(2), FogGroupID(3), FogGroupID(4), FogGroupID(171)}};
    level.camera = {{1, -2, 3}, 8};
    level.goals = {{"g1", 4, true, false}};
    // One thing of each kind, all with their optional parts filled, so that a reader that loses
    // its place in one spoils the next.
    for (int kind = 0; kind < 6; ++kind) {
        SaveData_DrawnObject thing = Thing(kind);
        thing.position = Vec3(1, 2, 3);
        thing.taps = {1, 2};
        thing.limitedTaps = {3, 4};
        thing.customLoot = SaveData_LootBundle{{"PR_C2", "PR_C3"}, 3};
        thing.tapRechargeTimer = 5;
        thing.plantRechargeTime = 6;
        level.drawnObjects.push_back(thing);
    }
    return level;
}

// If one of these fails, saved levels have changed their layout. A new field needs a new version
// and a reader that still takes the old one.
TEST_F(LevelRecord, RecordsHaveTheirBytes) {
    struct Case {
        const char* name;
        std::string bytes, hex;
    };
    // Eighteen digits are nine zero bytes, one for each optional part that a plain thing lacks.
    const std::string flags9(18, '0');
    for (const Case& c : {
             // Four bytes each for version 2, x = 3 and y = 7, lowest byte first, then two zero
             // bytes for the missing death and keyhole parts.
             Case{"cell", Bytes(SaveData_Cell{3, 7}), "0200000003000000070000000000"},
             {"fog", Bytes(FullLevel().board.fogMap),
              "01000000020000000300000006000000"
              "0001020304ab"},
             {"camera", Bytes(SaveData_Camera{{1, 0, 0}, 2}), "010000803f000000000000000000000040"},
             {"goal", Bytes(SaveData_Goal{"a", 2, true, false}), "020000000161020000000100"},
             {"dead land", Bytes(SaveData_DeathComponent{1, 2, 3, 4}), "0100000001000000020000000300000004000000"},
             {"loot", Bytes(SaveData_LootBundle{{}, 5}), "020000000000000005000000"},
             {"obstacle", Bytes(SaveData_ObstacleObject{3, 9}), "02000000030000000900000000000000"},
             {"thing", Bytes(Thing(0)),
              "07000000"
              "0201000000000000"
              "0550525f4331" +
                  flags9 + "00000000"},
             {"worker", Bytes(Thing(5)),
              "07000000"
              "0201000000000000"
              "0550525f4331" +
                  flags9 +
                  "05000000"
                  "020000003c000000"},
             {"empty level", Bytes(SaveData_Level()).substr(4 + 12 + 12 + 17),
              "ffffffff"
              "00000000"
              "00000000"},
         })
        EXPECT_EQ(Hex(c.bytes), c.hex) << c.name;
}

TEST_F(LevelRecord, ComesBackWhole) {
    const SaveData_Level level = FullLevel();
    EXPECT_EQ(Hex(Again(level)), Hex(Bytes(level)));
    SaveData_DrawnObject lost = Thing(0);
    lost.position = Vec3(NAN, 2, INFINITY);
    // Coordinates that aren't finite become 0 one by one, and the good 2 between them stays.
    EXPECT_EQ(QZBinaryReader(Bytes(lost)).Read<SaveData_DrawnObject>().position, Vec3(0, 2, 0));
}

TEST_F(LevelRecord, OlderVersionsAreRead) {
    QZBinaryWriter writer;
    // A cell without the part for keyholes, then the next one.
    writer(1, 5, 6, false, 1, 7, 8, false);
    // A thing without limited taps.
    writer(6, std::uint64_t(1), "PR_C1", false, false, false, false, true, true);
    // Goes on with the same thing: a recharge time of 77, a guide arrow, and 0 for no kind of its
    // own.
    writer(true, std::uint64_t(77), true, 0);
    QZBinaryReader reader(writer.Bytes());
    EXPECT_EQ(reader.Read<SaveData_Cell>().yIndex, 6);
    // Right only if the first cell took exactly its own bytes. Looking for a keyhole in a cell of
    // version 1 would shift all that follows.
    EXPECT_EQ(reader.Read<SaveData_Cell>().xIndex, 7);
    const auto thing = reader.Read<SaveData_DrawnObject>();
    EXPECT_EQ(thing.plantRechargeTime, 77u);
    EXPECT_TRUE(thing.hasGuideArrow);
    EXPECT_EQ(reader.Left(), 0u);
}

// Before the board had its present size, everything lay ten columns farther left and two rows higher.
TEST_F(LevelRecord, TheOldestBoardsAreRead) {
    // An empty stream gives no board at all instead of an empty one.
    QZBinaryReader nothing("");
    EXPECT_FALSE(SaveData_Board::ReadOldStream(nothing));
    for (const std::uint8_t version : {1, 2}) {
        QZBinaryWriter writer;
        const auto byte = [](int value) { return std::uint8_t(value); };
        writer(version, std::uint16_t(0), std::uint16_t(0), version, byte(3), byte(4), 0);
        // Twelve groups for 3 columns of 4, each holding its own index, so a value tells where it
        // came from.
        for (int i = 0; i < 12; ++i) writer(byte(i));
        writer(2, byte(0), byte(5), byte(0), true, byte(0), byte(2), 30, 40, 5, 1.5f, false);
        writer(byte(1), byte(6), byte(0), false, true, true, byte(79), "K");
        QZBinaryReader reader(writer.Bytes());
        const auto board = SaveData_Board::ReadOldStream(reader);
        ASSERT_TRUE(board);
        EXPECT_EQ(reader.Left(), 0u);
        // Only version 1 is shifted; version 2 has the same layout with its positions already
        // right.
        const bool moved = version < 2;
        // The cell was written at (0, 5): ten columns to the right and two rows down make it (10,
        // 3).
        EXPECT_EQ(board->cells[0].GUID(), moved ? "10_3" : "0_5");
        EXPECT_EQ(board->cells[0].death->HP_Target, 30);
        EXPECT_EQ(board->cells[1].keyhole->keyedFogGroupId, FogGroupID::Key_A);
        const SaveData_FogMap& fog = board->fogMap;
        EXPECT_EQ(std::pair(fog.width, fog.height), moved ? std::pair(50, 38) : std::pair(3, 4));
        // Groups lie column after column. In version 2, (2, 3) is 2 * 4 + 3 = 11; in version 1 the
        // same group is found at (12, 1).
        const auto at = [&](int x, int y) { return int(fog.groups[std::size_t(x * fog.height + y)]); };
        EXPECT_EQ(moved ? at(12, 1) : at(2, 3), 11);
        // In the moved map this corner lies outside the old board and is filled with group 0.
        EXPECT_EQ(at(0, 0), 0);
    }
}

TEST_F(LevelRecord, ADamagedOneFailsAndAsksForNothingHuge) {
    const std::string whole = Bytes(FullLevel());
    // Cut at whatever length, from nothing to one byte short, a level has to be refused and not
    // read in part.
    for (std::size_t length = 0; length < whole.size(); ++length) {
        SaveData_Level read;
        ASSERT_FALSE(InitFromStream(read, Base64::Encode(whole.substr(0, length)))) << length;
    }

    // Two seconds, or as many as HOLLOWBY_FUZZ says.
    const char* longer = std::getenv("HOLLOWBY_FUZZ");
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(longer ? std::atoi(longer) : 2);
    // A fixed seed gives the same sequence in each run, though the speed of the machine decides
    // how far it gets.
    std::mt19937 random(1);
    while (std::chrono::steady_clock::now() < end) {
        // Three times out of four the stream keeps its whole length; otherwise it is cut at a
        // random place.
        std::string damaged = whole.substr(0, random() % 4 ? whole.size() : random() % whole.size());
        // Up to seven bytes are changed, and a third of them become 0xFF, which turns a count into
        // a huge number.
        for (auto changes = random() % 8; changes > 0 && !damaged.empty(); --changes)
            damaged[random() % damaged.size()] = char(random() % 3 ? random() : 0xFF);
        SaveData_Level read;
        // The answer doesn't matter, as a changed byte may still give a readable level.
        InitFromStream(read, Base64::Encode(damaged));
        // An entry takes at least one byte, so there can't be more entries than bytes. A reader
        // that believed a damaged count would break this.
        ASSERT_LE(read.drawnObjects.size() + read.board.cells.size() + read.goals.size(), damaged.size());
        ASSERT_LE(read.board.fogMap.groups.size(), damaged.size());
        // Emptied in each round, so that errors don't pile up over thousands of them.
        run.errors.Clear();
    }
}
} // namespace
