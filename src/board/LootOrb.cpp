/*
 * Books one piece as owed in the current area, with its position if an object is given.
 */
#include "board/LootOrb.h"
#include "board/DrawnObject.h"
#include "definitions/Rewards.h"

void LootOrb::Create(const std::string& prefabName) {
    Rewards::Owe({prefabName, 1, Rewards::CurrentArea()});
}
void LootOrb::CreateFromInstance(const DrawnObject& object) {
    Rewards::Owe({object.GetPrefabName(), 1, Rewards::CurrentArea()}, object.Position2D());
}
