/*
 * Measures how long it takes to commit the progress of a whole game and to load it again. Progress
 * sets up a store in a temporary folder, with one module for the board and 40 with a stream each.
 * These modules hold a pointer to their Progress and ask for the current board when they save, so
 * both must still exist at each Commit.
 */
#include "engine/Moments.h"
#include "persistence/Commit.h"
#include "persistence/LevelRecord.h"
#include "persistence/SavedModules.h"
#include "WideBoard.h"
#include <benchmark/benchmark.h>

// A whole game: a board with 1,500 things, and 40 features with a stream each.
namespace {
struct Progress {
    std::filesystem::path folder = std::filesystem::temp_directory_path() / "hollowby-bench";
    int changes = 0;

    // Files left behind by a run that broke off would otherwise be loaded as progress.
    Progress() { std::filesystem::remove_all(folder); }
    ~Progress() { std::filesystem::remove_all(folder); }

    void Load() {
        LocalStore::Instance().Open(folder);
        std::vector<std::string> order{"board"};
        for (int i = 0; i < 40; ++i) order.push_back("mk_" + std::to_string(i));
        Moments::Define("full load", order);
        Moments::Define("full save", order);
        // Entry 0 of the order is the board, so number i takes entry i + 1: 0 gives mk_0, 39 gives
        // mk_39.
        for (int i = 0; i < 40; ++i)
            SavedModules::Add({.key = order[std::size_t(i) + 1],
                               .save = [this](QZBinaryWriter& to) { to.Array(std::vector<int>(500, changes)); },
                               .load =
                                   [](QZBinaryReader& from) {
                                       std::vector<int> read;
                                       from.Array(read);
                                   }});
        SavedModules::Add({.key = "board", .saveValues = [] {
                               SaveData_Level level;
                               level.board = Board::Current()->GetSaveDataObject();
                               level.drawnObjects = DrawnObject::GetSaveDataForAllDrawnObjects();
                               SaveCustomStream(level, "Level_Home");
                           }});
        SavedModules::Load();
    }
};

void CommitOfAWholeGame(benchmark::State& state) {
    Progress progress;
    WideBoard wide(15);
    wide.Fill();
    progress.Load();
    for (auto _ : state) {
        state.PauseTiming();
        // Each of the 40 streams holds this number 500 times, so they all differ from those of the
        // commit before.
        ++progress.changes;
        for (int i = 0; i < 50; ++i) PlayerDataPrefs::Instance().SetInt("value" + std::to_string(i), progress.changes);
        // Round 1 replaces the thing in column 1, round 100 the one in column 0. Fill leaves no
        // gap in row 1 and Put closes the new one, so there is an occupant in each round.
        wide.board->GetCell(progress.changes % 100, 1)->Occupant()->DestroyDrawnObject_Immediate();
        wide.Put("PR_A2", progress.changes % 100, 1);
        state.ResumeTiming();
        if (!Commit()) state.SkipWithError("nothing was saved");
    }
}
BENCHMARK(CommitOfAWholeGame)->Unit(benchmark::kMillisecond)->UseRealTime();

// From the file to a board on which all things stand.
void LoadOfAWholeGame(benchmark::State& state) {
    Progress progress;
    {
        WideBoard wide(15);
        wide.Fill();
        progress.Load();
        // Has to come while the wide board still stands, since the board's module saves the
        // current one.
        Commit();
    }
    for (auto _ : state) {
        state.PauseTiming();
        GameRun run;
        WideBoard::Load();
        state.ResumeTiming();
        progress.Load();
        // The record must be in place before the board is made, which builds its things from it.
        if (!LoadCustomStream(SaveData_Level::CurrentLoadedData->emplace(), "Level_Home"))
            state.SkipWithError("nothing was read");
        const SmallBoard board(WideBoard::Land(16));
        Scene::Instance().RunPendingStarts();
        if (DrawnObject::GetAllDrawnObjects().size() != 1500) state.SkipWithError("some are missing");
    }
}
BENCHMARK(LoadOfAWholeGame)->Unit(benchmark::kMillisecond)->UseRealTime();
} // namespace
