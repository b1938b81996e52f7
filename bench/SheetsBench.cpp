/*
 * Times the loading of all definition sheets, filled up to 2,000 things. FullContent copies the
 * content to a temporary folder, adds an area of varied rows, and keeps the rows of all areas in
 * memory too. AllSheets loads from that folder; AllSheetsOfTheServer first stores the same rows as
 * a saved config document. Both go through LoadTables, each pass in a new GameRun.
 */
#include "definitions/BranchDefinition.h"
#include "definitions/ConfigService.h"
#include "definitions/LootTable.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/MatchRecipe.h"
#include "engine/Files.h"
#include "engine/RunSettings.h"
#include "persistence/Prefs.h"
#include <benchmark/benchmark.h>

namespace {
// The content, and a further area with as many things as make it 2,000.
struct FullContent {
    Files::Path folder = std::filesystem::temp_directory_path() / "hollowby-bench-content";
    std::map<std::string, Json> sheets; // the rows of all areas
    FullContent() {
        const Files::Path content = RunSettings::FindContent();
        // Leftovers of a broken run would otherwise mix with the new copy.
        std::filesystem::remove_all(folder);
        std::filesystem::copy(content, folder, std::filesystem::copy_options::recursive);
        Json areas = Files::ReadJson(content / "areas.json"), more;
        for (const Json& area : areas.Items())
            for (const auto& file : std::filesystem::directory_iterator(content / area.ToText())) {
                const std::string name = file.path().stem();
                if (file.path().extension() != ".json" || !std::isupper(name[0])) continue;
                for (const Json& row : Files::ReadJson(file.path()).Items()) sheets[name].Add(row);
            }
        Json& things = sheets["Object_Definitions_Pellimar"];
        const std::size_t count = things.Items().size();
        // Only the original rows are copied, as i % count stays below count. With 900 of them, i
        // runs from 0 to 1099: row 0 is copied at 0 with the chain suffix _0 and again at 900 with
        // _1. So the copies of one pass stay together in chains of their own, while each Prefab
        // gets a number of its own.
        for (std::size_t i = 0; things.Items().size() < 2000; ++i) {
            Json row = things[i % count];
            row.Set("Prefab", row.GetString("Prefab") + "_" + std::to_string(i));
            row.Set("Key - Chain", row.GetString("Key - Chain") + "_" + std::to_string(i / count));
            more.Add(row);
            things.Add(std::move(row));
        }
        areas.Add("more");
        // With the new area in the list, the folder holds the same things that sheets has in
        // memory.
        Files::Write(folder / "areas.json", areas.Write());
        Files::Write(folder / "more" / "Object_Definitions_Pellimar.json", more.Write());
    }
    ~FullContent() { std::filesystem::remove_all(folder); }
};

void LoadTables(benchmark::State& state, const FullContent& content) {
    // Those that no table reads yet are parsed all the same.
    for (const auto& [sheet, rows] : content.sheets)
        if (sheet != "Object_Definitions_Pellimar" && !Sheets::ReadNewer(sheet)) Sheets::Read(sheet, true);
    LootTable::LoadData();
    MatchRecipe::LoadData();
    BranchDefinition::LoadData();
    MatchObjectDefinition::LoadData();
    // Lost rows would make the loading look faster than it is.
    if (MatchObjectDefinition::GetMap().size() < 2000) state.SkipWithError("rows are missing");
}

void AllSheets(benchmark::State& state) {
    const FullContent content;
    Log::SetSilent(true);
    for (auto _ : state) {
        GameRun run;
        // Set anew in each pass, after the new run has begun and before a table is read.
        RunSettings::Instance().content = content.folder;
        LoadTables(state, content);
    }
    Log::SetSilent(false);
}
BENCHMARK(AllSheets)->Unit(benchmark::kMillisecond);

// The same as they were kept of the content server's last answer.
void AllSheetsOfTheServer(benchmark::State& state) {
    const FullContent content;
    Json document = Json::Object{{"version", 2}};
    for (const auto& [sheet, rows] : content.sheets) document.Set(sheet, rows);
    const std::string text = document.Write();
    Log::SetSilent(true);
    for (auto _ : state) {
        GameRun run;
        RunSettings::Instance().content = content.folder;
        // The 2 stands here, in the key below and in the document, so they have to change
        // together. Both entries must be stored before Initialize runs; the check after it makes
        // sure that the kept document is the one in use.
        SaveUtils::SetLong("net_config_lastversion", 2);
        SaveUtils::SetString("net_config_2", text);
        ConfigService::Initialize();
        if (ConfigService::Version() != 2) state.SkipWithError("what was kept isn't used");
        LoadTables(state, content);
    }
    Log::SetSilent(false);
}
BENCHMARK(AllSheetsOfTheServer)->Unit(benchmark::kMillisecond);
} // namespace
