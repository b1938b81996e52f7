#include "objects/LootBundle.h"
#include "board/Board.h"
#include "board/DrawnObject.h"
#include "board/Drops.h"
#include "board/MasterObjectMover.h"
#include "definitions/MatchObjectDefinition.h"
#include "foundation/Terms.h"
#include "motion/Effects.h"
#include "motion/ObjectAnim.h"
#include "objects/LootBearer.h"
#include "objects/ThingMark.h"
#include "persistence/ObjectRecord.h"
#include "ui/Toast.h"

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

bool LootBundle::Tapped() {
    if (!HasShowLoot()) return false;
    DropAll();
    return true;
}
bool LootBundle::DropAll() {
    DrawnObject& thing = Thing();
    const Ref<LootBearer> bearer = thing.Part<LootBearer>();
    const bool isUsedUp = bearer ? bearer->IsUsedUp() : thing.OriginalDefinition()->IsChest();
    const WorldPoint at = thing.Position2D();
    while (HasLoot()) {
        const std::string name = PrefabLoot.front();
        const MatchObjectDefinition* kind = MatchObjectDefinition::GetDefinition(name);
        // The last treasure takes the place of what held it.
        const bool isLast = isUsedUp && Count() == 1 && kind && thing.Definition()->IsSameSize(*kind);
        if (!isLast && kind && Board::Current()->BoardTooFullFor(kind)) {
            Toast::ShowScreenFlyTip(ScriptLocalization::Get("message.error.freeSpace"));
            MasterObjectMover::Instance().DeselectIfActiveObject(thing, false);
            return false;
        }
        PrefabLoot.erase(PrefabLoot.begin());
        if (isLast) {
            if (bearer) bearer->LootTaken();
            return bool(thing.DestroyAndReplaceWith(*kind));
        }
        if (!kind) continue;
        const Ref<DrawnObject> made = DrawnObject::Create(name);
        made->SetRootPosition(at);
        Effects::Play("SwordSpinYellow", at);
        Drops::FlyDropToFreeMetaCell(*made);
    }
    if (bearer) bearer->LootTaken();
    if (isUsedUp) thing.DestroyDrawnObject(DeathReasonID::ReachedTarget);
    return true;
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
