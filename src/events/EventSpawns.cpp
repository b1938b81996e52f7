#include "events/EventSpawns.h"
#include "board/DrawnObject.h"
#include "definitions/DiscoveryChain.h"
#include "definitions/EUtils.h"
#include "definitions/LiveEvent.h"
#include "definitions/LootTable.h"
#include "definitions/PieceDefinitions.h"
#include "engine/Text.h"
#include "events/QZEventManager.h"
#include "objects/LootBundle.h"

namespace {
constexpr const char* SpawnCategories[] = {"spawnA", "spawnB", "spawnC", "spawnD"};

bool IsPieceSpawn(const MatchObjectDefinition& kind) {
    return kind.HasChain && !kind.Template.empty() &&
           std::ranges::any_of(SpawnCategories, [&](const char* category) { return kind.HasCategory(category); });
}
// It holds them for a second: so they are saved with it, and come out before it goes into the next merge. What is left
// over from a merge has done so before.
void DropItemsFromPieceSpawn(DrawnObject& made) {
    if (made.IsLeftoverFromMatch() || !Game::InAnEventArea() || !LiveEvent::IsOnIn(Game::CurrentLevelID()) ||
        !IsPieceSpawn(*made.Definition()))
        return;
    const std::vector<std::string> drops = PieceSpawnDefinition::GetSpawnDrops(*made.Definition());
    if (drops.empty()) return;
    auto& loot = made.Add<LootBundle>();
    for (const std::string& drop : drops) loot.AddPrefabLoot(drop);
    loot.OpenIn(1, true);
}

// Whose things are at home on this island: the word behind "event_" in its type, whatever it is called this time. None:
// all of them.
std::string FamilyHere() {
    const QZEventDefinition* event = QZEventManager::Here();
    if (!event || event->type == event->id)
        return Game::InAnNpcEventArea() ? EUtils::GetCategoriesForNpcEvent() : EUtils::GetCategoriesForEvent();
    constexpr std::string_view start = "event_";
    const std::string type = Text::Lower(event->type);
    return type.starts_with(start) ? type.substr(start.size()) : "";
}
// The first step of each chain that has begun here. When nothing is left of them, those come that came before.
WeightDefinitionList GetSpawnWeightList() {
    static const PerLevel<WeightDefinitionList> last;
    if (!Game::InAnNpcEventArea() && !Game::InAnEventArea()) return {};
    if (!LiveEvent::IsOnIn(Game::CurrentLevelID())) return {};
    const std::string family = FamilyHere();
    WeightDefinitionList list;
    for (const char* category : SpawnCategories)
        for (const Ref<DrawnObject>& thing : DrawnObject::GetCategoryObjects(category)) {
            const MatchObjectDefinition& kind = *thing->Definition();
            if (!kind.HasChain || (!family.empty() && !kind.HasCategory(family))) continue;
            if (const auto* first = DiscoveryChain::GetFirstPosition(kind.EnglishChainName()))
                list.Add(first->PrefabName, 1);
        }
    if (!list.IsNullOrEmpty()) *last = list;
    return *last;
}
} // namespace

void InstallEventSpawns() {
    DrawnObject::OnCreated->Connect(DropItemsFromPieceSpawn);
    LootTable::SetSource("#FlyEventSpawn", GetSpawnWeightList);
}
