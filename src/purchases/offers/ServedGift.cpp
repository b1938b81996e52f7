/*
 * Filters emptied loot bundles down to those on obstacles; the level is compared at the emptying,
 * not when connecting.
 */
#include "purchases/offers/ServedGift.h"
#include "board/DrawnObject.h"
#include "objects/LootBundle.h"
#include "objects/ObstacleObject.h"
#include "persistence/Player.h"

void CallWhenClearing(int level, void (*call)()) {
    LootBundle::OnEmptied->Connect([=](DrawnObject& thing) {
        if (PlayerLevel() == level && thing.Part<ObstacleObject>()) call();
    });
}
