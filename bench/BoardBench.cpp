/*
 * Times how long a board takes to come up from a map file written here: the definition tables are
 * loaded once, the map goes to a temporary folder, and each pass loads it into a new Board and
 * runs the pending starts. Clearing the scene is left out of the time.
 */
#include "board/Board.h"
#include "definitions/LootTable.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/MatchRecipe.h"
#include "engine/RunSettings.h"
#include <benchmark/benchmark.h>
#include <fstream>

namespace {
// A whole area of 60 x 60 cells with 1,500 things, from its file to a board that can be played.
void AnAreaStands(benchmark::State& state) {
    GameRun run;
    LootTable::LoadData();
    MatchRecipe::LoadData();
    MatchObjectDefinition::LoadData();
    const auto folder = std::filesystem::temp_directory_path() / "board-bench";
    std::filesystem::create_directories(folder);
    // The map names its tilesets by relative paths, so their folder has to stand beside it.
    std::filesystem::copy(RunSettings::Instance().content / "maps" / "Tileset", folder / "Tileset",
                          std::filesystem::copy_options::recursive | std::filesystem::copy_options::overwrite_existing);
    std::ofstream map(folder / "map.xml");
    map << "<map><tileset firstgid='1' source='Tileset/TilesetGround.xml'/>"
           "<tileset firstgid='1001' source='Tileset/Tileset_ts_element.xml'/>";
    const auto layer = [&](const char* name, auto numberOf) {
        map << "<layer name='" << name << "' width='60' height='60'><data tiles='" << numberOf(0);
        for (int i = 1; i < 3600; ++i) map << ',' << numberOf(i);
        map << "'/></layer>";
    };
    const char* kinds[]{"PR_C1", "PR_C2", "OB1_A", "Soft1", "A1"};
    layer("Ground", [](int) { return 1; });
    layer("Death", [](int i) { return i == 0 ? 2 : 0; });
    // Five of every twelve cells get a thing, 3600 / 12 * 5 = 1500. The test also keeps the index
    // into kinds below 5.
    layer("Entities",
          [&](int i) { return i % 12 < 5 ? 1001 + MatchObjectDefinition::GetDefinition(kinds[i % 12])->Code : 0; });
    map << "</map>";
    // Closing flushes the stream; without it the board could read a map that lacks its end.
    map.close();

    for (auto _ : state) {
        Board& board = Scene::Instance().Create("Board").Add<Board>();
        board.LoadNewBoard(MapData(folder / "map.xml"));
        Scene::Instance().RunPendingStarts();
        state.PauseTiming();
        state.counters["things"] = double(3600 - int(board.EmptyLivingCells().size()));
        Scene::Instance().Clear();
        state.ResumeTiming();
    }
    std::filesystem::remove_all(folder);
}
BENCHMARK(AnAreaStands)->Unit(benchmark::kMillisecond);
} // namespace
