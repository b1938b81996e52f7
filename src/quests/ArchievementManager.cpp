/*
 * Reports achievements to the platform's SDK, each as wholly done, by looking up a prefab name, a
 * level or a merge count in the definition's tables. A thing created, a merge and a level-up tell
 * only of themselves. Entry into a home area tells anew of the castles and neighbours on the board
 * and of the levels up to the player's own. What has no entry in its table ends quietly in Tell.
 */
#include "quests/ArchievementManager.h"
#include "board/DrawnObject.h"
#include "bridge/TarvoSdkBase.h"
#include "definitions/ArchievementDefinition.h"
#include "engine/Moments.h"
#include "foundation/Convert.h"
#include "foundation/Game.h"
#include "objects/CastleObject.h"
#include "objects/NPCObject.h"
#include "persistence/Player.h"

namespace {
using Achievements = ArchievementDefinition;

void Tell(const char* about, const Achievements::Ids& ids, const std::string& what) {
    constexpr int whole = 100; // per cent
    const auto found = ids.find(what);
    if (found == ids.end()) return;
    TarvoSdk::Instance().UpdateArchievement(found->second, whole);
    Log::Information("update archieve " + std::string(about) + " " + found->second);
}
void TellOf(const DrawnObject& thing) {
    std::string name = thing.GetPrefabName();
    Tell("castle", Achievements::Instance().CastleData, name);
    // Neighbours are looked up in upper case, castles just before as the prefab is spelt, so this
    // order matters. The unsigned char keeps toupper defined for bytes above 127.
    std::ranges::transform(name, name.begin(), [](unsigned char letter) { return char(std::toupper(letter)); });
    Tell("npc", Achievements::Instance().NpcData, name);
}
void TellOfLevel(const std::string& level) {
    Tell("level", Achievements::Instance().LevelData, level);
}
} // namespace

void ArchievementManager::CheckAllAchievementUpload() {
    for (const Ref<CastleObject>& castle : DrawnObject::GetAllParts<CastleObject>()) TellOf(castle->Thing());
    for (const Ref<NPCObject>& npc : DrawnObject::GetAllParts<NPCObject>()) TellOf(npc->Thing());
    for (const auto& [level, id] : Achievements::Instance().LevelData)
        if (ConvertExtensions::Int(level) <= PlayerLevel()) TellOfLevel(level);
}
void ArchievementManager::Install() {
    DrawnObject::OnCreated->Connect([](const DrawnObject& thing) { TellOf(thing); });
    DrawnObject::OnMerged->Connect([](const DrawnObject::Merge& merge) {
        // Exactly five: a merge of six things tells nothing.
        if (merge.inputs == 5)
            Tell("merge", Achievements::Instance().MergeData, std::to_string(Achievements::Instance().MergeFiveCount));
    });
    Moments::Enter("level-up", "analytics", [] { TellOfLevel(std::to_string(PlayerLevel())); });
    Moments::Enter("area entry", "analytics", [] {
        if (Game::InAHomeArea()) CheckAllAchievementUpload();
    });
}
