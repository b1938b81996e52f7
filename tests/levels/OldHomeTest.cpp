/*
 * Writes gardens value by value in the old binary form, stores them as Base64 under mk_home, and
 * checks what OldHome makes of them. The first test compares a converted garden with a record
 * built by hand, then tries cut and damaged texts. The second starts the whole game on a still
 * older garden, whose board lies under a second key. The order and width of the values written are
 * the format itself, so a Byte may not become an int.
 */
#include "levels/OldHome.h"
#include "board/Board.h"
#include "foundation/Base64.h"
#include "persistence/LevelRecord.h"
#include "persistence/Prefs.h"
#include "play/driver/GamePlay.h"
#include "QuietRun.h"
#include <random>

namespace {
using Byte = std::uint8_t;
using Short = std::uint16_t;
using Stamp = std::uint64_t;

// Byte, Short and Stamp fix how wide a value is written. After a Thing follows what its kind adds,
// and last of all the flag for its guide arrow.
struct Stream : QZBinaryWriter {
    // One thing without anything of its own, up to what its kind adds.
    void Thing(const char* name, Byte version, Vec3 position) {
        (*this)(name, version, Stamp(5), true, position, false, false, false, 0, 0, Stamp(0));
        if (version > 3) (*this)(Stamp(0));
    }
    std::string Text() const { return Base64::Encode(Bytes()); }
};

TEST(OldHome, ComesBackInTodaysForm) {
    const Silence silence;
    GamePlay play;
    play.Boot();
    Stream home;
    home(Byte(1), 7, 0);
    // The board: its fog, a cell of dead land, and a keyhole.
    home(Byte(2), Short(0), Short(0), Byte(2), Byte(2), Byte(3), 0);
    // One group for each cell of the 2 by 3 map, all different, so that a wrong order shows.
    for (int i = 0; i < 6; ++i) home(Byte(i));
    // Two cells: (0, 5) has dead land and no keyhole, (1, 2) a keyhole and no dead land. A flag
    // before each part says whether it follows.
    home(2, Byte(0), Byte(5), Byte(1), true, Byte(0), Byte(3), 10, 20, 30, 1.f, false);
    home(Byte(1), Byte(2), Byte(0), false, true, true, Byte(4), "PR_C1");
    // The things: one with all that it can have, one of each kind, and one that nobody knows any more.
    home(8, "PR_A1", Byte(3), Stamp(9), true, Vec3(1, 2, 3), true, 4, 5, true);
    home(true, Byte(0), Short(2), "PR_C1", "PR_C2", Short(3), 6, 7, Stamp(8), true);
    home.Thing("PR_A1", 2, {});
    home(false);
    home.Thing("Boost_WR", 4, {});
    home(Byte(0), 60, false);
    home.Thing("A6Fake", 4, {});
    home(Byte(2), Stamp(11), Byte(3), true, true, false);
    home.Thing("AM", 4, {});
    home(Byte(0), Byte(0), 12, Stamp(13), Stamp(14), false);
    home.Thing("ETM1", 4, {});
    home(Byte(1), Byte(1), Byte(2), Stamp(15), Stamp(16), true, false);
    home.Thing("OB1_TT", 4, {});
    home(Byte(0), Byte(2), Stamp(17), false);
    home.Thing("Unheard", 4, {});
    home(true);
    home(SaveData_Camera{{1, 2, 3}, 4});
    home(1, "goal", Byte(0), 3, true, false);

    PlayerDataPrefs& prefs = PlayerDataPrefs::Instance();
    prefs.SetString("mk_home", home.Text());
    ASSERT_TRUE(OldHome::CheckOldHomeDataConvert("Level_Old"));
    SaveData_Level read;
    ASSERT_TRUE(LoadCustomStream(read, "Level_Old"));

    SaveData_Level expected;
    expected.mapVersion = 7;
    expected.board.cells = {{0, 5, SaveData_DeathComponent{3, 10, 20, 30}, {}},
                            {1, 2, {}, SaveData_Keyhole{true, FogGroupID(4), "PR_C1"}}};
    expected.board.fogMap = {2, 3};
    for (int i = 0; i < 6; ++i) expected.board.fogMap.groups.push_back(FogGroupID(i));
    expected.camera = {{1, 2, 3}, 4};
    expected.goals = {{"goal", 3, true, false}};
    const auto thing = [&](const char* name) -> SaveData_DrawnObject& {
        SaveData_DrawnObject& made = expected.drawnObjects.emplace_back();
        made.guid = 5;
        made.prefabName = name;
        made.position = Vec3();
        made.isOriginalObjectInitialized = true;
        return made;
    };
    SaveData_DrawnObject& full = thing("PR_A1");
    full.guid = 9;
    full.position = Vec3(1, 2, 3);
    full.taps = {4, 5};
    full.limitedTaps = {6, 7};
    full.customLoot = SaveData_LootBundle{{"PR_C1", "PR_C2"}, 3};
    full.tapRechargeTimer = full.plantRechargeTime = 8;
    full.onTapCostPaid = full.hasGuideArrow = true;
    // Written at the origin in version 2, it comes back moved by this offset, while the things of
    // versions 3 and 4 keep their place.
    thing("PR_A1").position = Vec3(12.395749f, 7.18335f, 0);
    thing("Boost_WR").kind = SaveData_WorkerObject{60};
    thing("A6Fake").kind = SaveData_BuildObject{11, 3, true};
    thing("AM").kind = SaveData_CastleObject{1, 12, 13, 14};
    thing("ETM1").kind = SaveData_MineObject{1, 2, 15, 16, false};
    thing("OB1_TT").kind = SaveData_ObstacleObject{2, 17};
    thing("Unheard").hasGuideArrow = true;
    // Compared as the streams they are saved as, so a difference in any saved field shows.
    EXPECT_EQ(GetSaveStream(read), GetSaveStream(expected));

    // A text cut anywhere, even one byte short of the whole, must be refused and not give half a
    // garden.
    for (std::size_t length = 1; length < home.Bytes().size(); ++length) {
        prefs.SetString("mk_home", Base64::Encode(home.Bytes().substr(0, length)));
        ASSERT_FALSE(OldHome::CheckOldHomeDataConvert("Level_Cut")) << length;
    }
    // The seed is fixed, so a failure can be repeated. Up to three bytes change, and the answer is
    // ignored because such a text may still be readable; it only has to be survived.
    std::mt19937 random(1);
    for (int i = 0; i < 3000; ++i) {
        std::string damaged = home.Bytes();
        for (int changes = 3; changes > 0; --changes) damaged[random() % damaged.size()] = char(random());
        prefs.SetString("mk_home", Base64::Encode(damaged));
        OldHome::CheckOldHomeDataConvert("Level_Damaged");
    }
    EXPECT_FALSE(prefs.HasLevelData("Level_Cut"));
}

// A garden of the first version, with its board under a key of its own, as the game finds it.
TEST(OldHome, IsPlayedWhereItWas) {
    const Silence silence;
    GamePlay play;
    play.Boot();
    // The middle of cell (26, 5). A thing of version 1 is moved when it is read, so the offset is
    // taken off beforehand.
    const WorldPoint there = Board::MapGridToWorld({26.5f, 5.5f});
    const Vec3 place(there.x - 12.395749f, there.y - 7.18335f, 0);
    Stream home, board;
    // In this version no board follows the header; the count of things comes at once.
    home(Byte(0), 1, 0, 1);
    home.Thing("PR_A2", 1, place);
    home(SaveData_Camera{{}, 5}, 0);
    board(Byte(1), Short(0), Short(0), Byte(1), Byte(1), Byte(1), 0, Byte(0));
    board(1, Byte(16), Byte(2), Byte(0), false, false);
    PlayerDataPrefs& prefs = PlayerDataPrefs::Instance();
    prefs.ClearLevelData("Level_Home");
    prefs.SetString("mk_home", home.Text());
    prefs.SetString("mk_homeborad", board.Text());
    LocalStore::Instance().Commit();
    play.Kill();
    EXPECT_EQ(play.At(26, 5), "PR_A2");
    play.Restart();
    EXPECT_EQ(play.At(26, 5), "PR_A2");
    EXPECT_EQ(PlayerDataPrefs::Instance().GetString("mk_home"), home.Text());

    PlayerDataPrefs::Instance().ClearLevelData("Level_Home");
    // Forty characters of Base64 are 30 bytes, so the garden breaks off. Saving must still be held
    // in the second run after that.
    PlayerDataPrefs::Instance().SetString("mk_home", home.Text().substr(0, 40));
    LocalStore::Instance().Commit();
    play.Kill();
    play.Kill();
    EXPECT_TRUE(PlayerDataPrefs::Instance().SavingHeld()) << "it waits for a game that can read it";
}
} // namespace
