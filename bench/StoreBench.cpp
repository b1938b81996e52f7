#include "engine/Moments.h"
#include "persistence/Commit.h"
#include "persistence/LevelRecord.h"
#include "persistence/SavedModules.h"
#include <benchmark/benchmark.h>

// A whole game: a board of 60 x 50 with 1,500 things, and 40 features with a stream each.
namespace {
struct Progress {
    std::filesystem::path folder = std::filesystem::temp_directory_path() / "hollowby-bench";
    SaveData_Level level;
    int changes = 0;

    Progress() {
        std::filesystem::remove_all(folder);
        level.board.fogMap = {60, 50, std::vector<FogGroupID>(3000, FogGroupID::A)};
        for (int i = 0; i < 3000; ++i) level.board.cells.push_back({i / 50, i % 50});
        for (int i = 0; i < 1500; ++i) {
            SaveData_DrawnObject thing{.guid = std::uint64_t(i), .prefabName = "PR_C" + std::to_string(i % 12)};
            thing.position = Vec3(float(i), float(-i), 0);
            thing.taps = {i, 5};
            if (i % 5 == 0) thing.kind = SaveData_BuildObject{std::uint64_t(i), 1, true};
            level.drawnObjects.push_back(std::move(thing));
        }
    }
    ~Progress() { std::filesystem::remove_all(folder); }

    void Begin() {
        LocalStore::Instance().Open(folder);
        std::vector<std::string> order{"level"};
        for (int i = 0; i < 40; ++i) order.push_back("mk_" + std::to_string(i));
        Moments::Define("full load", order);
        Moments::Define("full save", order);
        for (int i = 0; i < 40; ++i)
            SavedModules::Add({.key = "mk_" + std::to_string(i), .save = [this](QZBinaryWriter& writer) {
                                   writer.Array(std::vector<int>(500, changes));
                               }});
        SavedModules::Add({.key = "level", .saveValues = [this] { SaveCustomStream(level, "Level_Home"); }});
        SavedModules::Load();
    }
    void Change() {
        ++changes;
        for (int i = 0; i < 50; ++i) PlayerDataPrefs::Instance().SetInt("value" + std::to_string(i), changes);
        level.drawnObjects[std::size_t(changes) % 1500].taps->left = -changes;
    }
};

void CommitOfAWholeGame(benchmark::State& state) {
    Progress progress;
    GameRun run;
    progress.Begin();
    for (auto _ : state) {
        progress.Change();
        if (!Commit()) state.SkipWithError("nothing was saved");
    }
}
BENCHMARK(CommitOfAWholeGame)->Unit(benchmark::kMillisecond);

void LoadOfAWholeGame(benchmark::State& state) {
    Progress progress;
    {
        GameRun run;
        progress.Begin();
        Commit();
    }
    for (auto _ : state) {
        GameRun run;
        progress.Begin();
        SaveData_Level level;
        if (!LoadCustomStream(level, "Level_Home")) state.SkipWithError("nothing was read");
    }
}
BENCHMARK(LoadOfAWholeGame)->Unit(benchmark::kMillisecond);
} // namespace
