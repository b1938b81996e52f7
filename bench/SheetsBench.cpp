#include "definitions/Install.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/Sheet.h"
#include "engine/Files.h"
#include "engine/Moments.h"
#include "engine/RunSettings.h"
#include <benchmark/benchmark.h>

namespace {
// The content, and a further area with as many things as make it 2,000.
struct FullContent {
    Files::Path folder = std::filesystem::temp_directory_path() / "hollowby-bench-content";
    std::set<std::string> sheets;
    FullContent() {
        const Files::Path content = RunSettings::FindContent();
        std::filesystem::remove_all(folder);
        std::filesystem::copy(content, folder, std::filesystem::copy_options::recursive);
        Json areas = Files::ReadJson(content / "areas.json"), more;
        std::size_t count = 0;
        std::vector<Json> rows;
        for (const Json& area : areas.Items())
            for (const auto& file : std::filesystem::directory_iterator(content / area.ToText())) {
                const std::string name = file.path().stem();
                if (file.path().extension() != ".json" || !std::isupper(name[0])) continue;
                sheets.insert(name);
                if (name != "Object_Definitions_Pellimar") continue;
                for (const Json& row : Files::ReadJson(file.path()).Items()) rows.push_back(row);
            }
        for (std::size_t i = 0; rows.size() + count < 2000; ++i, ++count) {
            Json row = rows[i % rows.size()];
            row.Set("Prefab", row.GetString("Prefab") + "_" + std::to_string(i));
            row.Set("Key - Chain", row.GetString("Key - Chain") + "_" + std::to_string(i / rows.size()));
            more.Add(std::move(row));
        }
        areas.Add("more");
        Files::Write(folder / "areas.json", areas.Write());
        Files::Write(folder / "more" / "Object_Definitions_Pellimar.json", more.Write());
    }
    ~FullContent() { std::filesystem::remove_all(folder); }
};

void AllSheets(benchmark::State& state) {
    const FullContent content;
    Log::SetSilent(true);
    for (auto _ : state) {
        GameRun run;
        RunSettings::Instance().content = content.folder;
        // Those that no table reads yet are parsed all the same.
        for (const std::string& sheet : content.sheets)
            if (sheet != "Object_Definitions_Pellimar") Sheets::Read(sheet, true);
        MatchObjectDefinition::LoadData();
        if (MatchObjectDefinition::GetMap().size() < 2000) state.SkipWithError("rows are missing");
    }
    Log::SetSilent(false);
}
BENCHMARK(AllSheets)->Unit(benchmark::kMillisecond);
} // namespace
