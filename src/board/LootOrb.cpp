#include "board/LootOrb.h"
#include "board/DrawnObject.h"
#include "definitions/BringSceneRewards.h"
#include "game/Game.h"

void LootOrb::Create(const std::string& prefabName) {
    const auto here = Game::InAnEventArea()      ? RewardTargetType::Level
                      : Game::InAnZooArea()      ? RewardTargetType::Zoo
                      : Game::InAnNpcEventArea() ? RewardTargetType::NpcEvent
                                                 : RewardTargetType::Garden;
    BringSceneRewards::Instance().AddItemToSavedBringRewards({prefabName, 1, here});
}
void LootOrb::CreateFromInstance(const DrawnObject& object) {
    Create(object.GetPrefabName());
}
