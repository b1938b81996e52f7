#include "objects/Install.h"
#include "objects/LootBundle.h"
#include "objects/Obstacle.h"
#include "objects/OnTapBehavior.h"

// What a thing carries is taken before anything else that a tap would do.
void InstallObjects() {
    ObjectParts::Enter<LootBundle>("LootBundle", {}, LootBundle::IsIn);
    ObjectParts::Enter<Obstacle>("Obstacle", Obstacle::IsOf);
    ObjectParts::Enter<Component_OnTapBehavior>("Component_OnTapBehavior", Component_OnTapBehavior::IsOf);
}
