/*
 * Compares the real areas with the maps that they are built from, and with themselves after a kill
 * and a restart. The tests work on the board of the current area, so the area is set first and the
 * fog cleared where things under it are to be looked at. Homes of animals get tests of their own:
 * one that was lost comes back, and thin clouds show it.
 */
#include "board/Board.h"
#include "board/DrawnObject.h"
#include "definitions/BringSceneRewards.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/Rewards.h"
#include "foundation/Game.h"
#include "OnBoard.h"
#include "play/driver/GamePlay.h"

namespace {
// Goes group by group over the current board, so the area has to be chosen before.
void ClearAllFog() {
    Board& board = *Board::Current();
    for (const FogGroupID group : board.Fog().Groups()) board.ClearFog(group);
}
// The cell, written as text, is the key. Two of these are equal only if the same things lie in the
// same cells.
std::map<std::string, std::string> Things(const GamePlay& play) {
    std::map<std::string, std::string> things;
    for (const Json& thing : play.State("objects").Items()) things[thing["cell"].Write()] = thing.GetString("name");
    return things;
}

TEST(Areas, StandWholeAndStaySo) {
    for (const char* area : {"Level_Home", "Level_Zoo"}) {
        GamePlay play;
        play.Boot();
        play.Set("area", area);
        ClearAllFog();
        play.Wait(3);
        const MapData& map = Board::Current()->Map();
        std::map<int, int> sizes; // things by the cells that they cover
        for (int x = 0; x < map.Width(); ++x)
            for (int y = 0; y < map.Height(); ++y) {
                if (Board::IsMistLand(x, y)) continue;
                // A cell exists exactly where the map has ground.
                EXPECT_EQ(bool(Board::Current()->GetCell(x, y)), map.Tile(MapTileLayerID::Ground, x, y) != nullptr);
                const TiledTile* tile = map.Tile(MapTileLayerID::Entities, x, y);
                if (!tile) continue;
                // An ASSERT, because the next line takes the thing on this cell for granted.
                ASSERT_EQ(play.At(x, y), tile->PrefabName()) << x << "," << y;
                const DrawnObject& thing = ThingOn(x, y);
                const MatchObjectDefinition& kind = *thing.Definition();
                // The map names a thing once, at its anchor. From there it must cover its whole
                // width and height, with no cell of it held by something else.
                EXPECT_EQ(thing.GetMetaCell(), MetaCell(x, y, kind.WidthInTiles, kind.HeightInTiles));
                EXPECT_TRUE(thing.GetMetaCell().IsFullyOccupiedBy(thing, true)) << tile->PrefabName();
                ++sizes[kind.AreaInTiles()];
            }
        // Without these bounds an empty map would pass, since the loop would have nothing to
        // compare.
        EXPECT_GT(sizes[1], 250) << area;
        EXPECT_GE(sizes[4], 4) << area;

        // Whoever comes home takes in the workers that stand about.
        for (const Ref<DrawnObject>& worker : std::vector(DrawnObject::GetDefObject("Worker1"))) worker->Tapped();
        play.Wait(2);
        const auto before = Things(play);
        play.Kill();
        EXPECT_EQ(Game::CurrentLevelID(), area);
        EXPECT_EQ(Things(play), before);
        play.Restart();
        EXPECT_EQ(Things(play), before);
        EXPECT_EQ(GameRun::Current().errors.Count(), 0);
    }
}

// Nobody can take a home of animals away, so one that is missing was lost.
TEST(Areas, ALostHomeOfAnimalsComesAgain) {
    GamePlay play;
    play.Boot();
    play.Set("area", "Level_Zoo");
    EXPECT_EQ(play.At(8, 36), "HB_Q") << "it stands under the fog already";
    EXPECT_TRUE(Board::Current()->GetCell(8, 36)->Fogged());
    ASSERT_EQ(play.At(35, 43), "HB_E");
    ThingOn(35, 43).DestroyDrawnObject_Immediate();
    // The animal stands where the home belongs, which covers 36,44 as well as 35,43. On the
    // restart the home takes its ground back, and the animal isn't lost but owed to this area.
    play.Set("CR_A1", "36,44");
    play.Restart();
    EXPECT_EQ(play.At(35, 43), "HB_E");
    EXPECT_EQ(play.At(36, 44), "HB_E");
    const auto owed = BringSceneRewards::Instance().GetRewardsByTarget(Rewards::CurrentArea());
    ASSERT_EQ(owed.size(), 1u);
    EXPECT_EQ(owed[0].PrefabName, "CR_A1");
}

TEST(Areas, ThinCloudsShowTheHomesOfAnimalsInTheirColours) {
    GamePlay play("zoo");
    play.Boot();
    // Counts the homes under fog that is thin, or under fog that isn't. On the way it checks each
    // picture: shown only under thin fog, and not greyed.
    const auto count = [](bool thin) {
        int homes = 0;
        for (const Ref<DrawnObject>& home : DrawnObject::GetCategoryObjects("habitat")) {
            if (!home->InFog() || Board::IsShownThin(home->GetMetaCell().Anchor()->FogGroup()) != thin) continue;
            ++homes;
            EXPECT_EQ(home->GetPicture()->Enabled(), thin) << home->GetPrefabName();
            EXPECT_EQ(home->GetPicture()->tint.grey, 0) << home->GetPrefabName();
        }
        return homes;
    };
    EXPECT_GT(count(false), 10);
    play.Set("zooexperience", "4000");
    play.Wait(10);
    EXPECT_GT(count(true), 0);
    // Which fog is thin has to be found again after loading, not only when experience is gained.
    play.Restart();
    EXPECT_GT(count(true), 0);
}
} // namespace
