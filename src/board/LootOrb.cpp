#include "board/LootOrb.h"
#include "board/DrawnObject.h"
#include "definitions/BringSceneRewards.h"
#include "definitions/Rewards.h"

void LootOrb::Create(const std::string& prefabName) {
    BringSceneRewards::Instance().AddItemToSavedBringRewards({prefabName, 1, Rewards::CurrentArea()});
}
void LootOrb::CreateFromInstance(const DrawnObject& object) {
    Create(object.GetPrefabName());
}
