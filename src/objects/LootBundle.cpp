#include "objects/LootBundle.h"
#include "board/DrawnObject.h"
#include "motion/Effects.h"
#include "motion/ObjectAnim.h"
#include "objects/ThingMark.h"
#include "persistence/ObjectRecord.h"

void LootBundle::AddPrefabLoot(std::string name) {
    AddLoot(std::move(name));
    ++originCount;
}
void LootBundle::AddLoot(std::string name) {
    PrefabLoot.push_back(std::move(name));
    Thing().WakeUp();
}
void LootBundle::Clear() {
    PrefabLoot.clear();
    originCount = 0;
    Thing().WakeUp();
}

bool LootBundle::HasShowLoot() const {
    return HasLoot() && Thing().GetMetaCell() && Thing().OnLivingLand();
}
void LootBundle::UpdateObject() {
    LootMark::Show(mark, Thing(), HasShowLoot() && Thing().IsRightMetaCell() ? PrefabLoot.front() : "", Ready());
}

Ref<DrawnObject> LootBundle::CreateAndSwoopAndSetCustomLootBundle(const std::string& prefabName,
                                                                  WorldPoint creationPoint, const std::string& loot,
                                                                  bool isCloseOffset) {
    Ref<DrawnObject> made = DrawnObject::Create(prefabName);
    made->Add<LootBundle>().AddLoot(loot);
    made->SetRootPosition(isCloseOffset ? creationPoint : creationPoint + Vec2{0, 4.5f});
    ObjectAnim::PlayProgressionAppear(*made, 3);
    Effects::Play("SwordHitGreenCritical_Pink", made->Position2D());
    if (!isCloseOffset) made->SwoopOffGridTo(creationPoint + Vec2{0, 1.25f}, false, 0.2f);
    return made;
}

bool LootBundle::IsIn(const SaveData_DrawnObject& record) {
    return record.customLoot.has_value();
}
void LootBundle::FillRecord(SaveData_DrawnObject& record) const {
    if (HasLoot()) record.customLoot = {PrefabLoot, originCount};
}
void LootBundle::ApplyRecord(SaveData_DrawnObject& record) {
    if (auto loot = std::exchange(record.customLoot, {})) {
        PrefabLoot = std::move(loot->lootPrefabNames);
        originCount = loot->originCount;
    }
}
