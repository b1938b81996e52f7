/*
 * Reads the platform's achievement IDs by keyword into one map for each group, and carries the
 * count of big merges to and from the prefs.
 */
#include "definitions/ArchievementDefinition.h"
#include "definitions/Sheet.h"
#include "persistence/Prefs.h"

ArchievementDefinition::ArchievementDefinition() {
    Json groups;
    // Without a readable config the maps stay empty.
    if (!ConvertExtensions::TryDeserializeObject(Sheets::Config("achievement"), groups)) return;
    for (const auto& [group, ids] :
         {std::pair("npc", &NpcData), {"building", &CastleData}, {"level", &LevelData}, {"merge", &MergeData}})
        for (const Json& entry : groups[group].Items()) {
            const std::string keyword = entry.GetString("Keyword"), id = entry.GetString("ID");
            if (keyword.empty() || id.empty()) continue;
            // The first entry of a keyword stays; a second one is only logged.
            if (!ids->emplace(keyword, id).second)
                Log::Error("ArchievementDefinition Parse error!!" + keyword + " stands twice in " + group);
        }
}

void ArchievementDefinition::Save() {
    PlayerDataPrefs::Instance().SetInt("merge_five_count", Instance().MergeFiveCount);
}
void ArchievementDefinition::Load() {
    Instance().MergeFiveCount = PlayerDataPrefs::Instance().GetInt("merge_five_count");
}
