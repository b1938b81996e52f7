/*
 * Tells whether the own thing's bundle holds something, and grants the kind's step reward at the
 * thing's place when LootTaken() is called.
 */
#include "objects/LootBearer.h"
#include "board/DrawnObject.h"
#include "definitions/EconTypes.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/Rewards.h"
#include "objects/LootBundle.h"

bool LootBearer::HasLoot() const {
    const Ref<LootBundle> loot = Thing().Part<LootBundle>();
    return loot && loot->HasLoot();
}
RewardItem LootBearer::StepReward() const {
    return Thing().OriginalDefinition()->StepReward;
}
void LootBearer::LootTaken() {
    Rewards::Grant({StepReward()}, EnumEconEarnType::STEP_REWARD, Thing().Position2D());
}
