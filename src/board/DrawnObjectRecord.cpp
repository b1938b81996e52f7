// What is saved of a thing, and how it comes back.
#include "board/Board.h"
#include "board/DrawnObject.h"
#include "definitions/MatchObjectDefinition.h"
#include "persistence/ObjectRecord.h"

std::vector<SaveData_DrawnObject> DrawnObject::GetSaveDataForAllDrawnObjects() {
    std::vector<SaveData_DrawnObject> records = Board::NotRestored();
    for (const auto& object : GetAllDrawnObjects())
        if (!object->InFog() && object->ShouldSave()) records.push_back(object->GetSaveDataObject());
    return records;
}
bool DrawnObject::ShouldSave() const {
    const bool leaving = removed || state == MatchStateID::Dying || state == MatchStateID::Death || IsIcon();
    return !leaving && (temporaryInfo || definition->Saves);
}

SaveData_DrawnObject DrawnObject::GetSaveDataObject() const {
    // What isn't known now may be known again later.
    if (temporaryInfo) return *temporaryInfo;
    SaveData_DrawnObject record;
    record.guid = guid;
    record.prefabName = GetPrefabName();
    record.isOriginalObjectInitialized = isOriginalObjectInitialized;
    record.position = Vec3(PlaceToSave(), Root().Local().position.z);
    record.onTapCostPaid = onTapCostPaid;
    record.hasGuideArrow = hasGuideArrow;
    if (originalDefinition && originalDefinition->NumTaps.Max != 0) record.taps = {tapsLeft, startingTaps};
    if (originalDefinition && originalDefinition->OnTapLimit.Max != 0)
        record.limitedTaps = {tapsLimitLeft, startingLimitTaps};
    if (RechargesTaps() && tapRechargeTimer) record.tapRechargeTimer = tapRechargeTimer->GetStamp().GetTime();
    if (plantRechargeTime) record.plantRechargeTime = plantRechargeTime->GetTime();
    if (customLootBundle.HasLoot()) record.customLoot = {customLootBundle.PrefabLoot, customLootBundle.originCount};
    FillRecord(record);
    return record;
}
// On the board its place counts, wherever it is on its way. One that is just being merged into another shares the place
// of that one; in the record it needs one of its own. So does a key that hasn't opened its keyhole yet.
WorldPoint DrawnObject::PlaceToSave() const {
    if (!RequiresCellPlacement() || !metaCell) return Position2D();
    const Ref<Cell> anchor = metaCell.Anchor();
    if (metaCell.IsOverlapObject(*this) || (anchor && anchor->IsLocked()))
        if (const MetaCell free = Board::Current()->GetEmptyMetaCellNear(metaCell, metaCell.Width(), metaCell.Height()))
            return free.Center();
    return metaCell.Center();
}

void DrawnObject::LoadFromSave_Entity(const SaveData_DrawnObject& record) {
    const std::string& name = record.prefabName;
    if (name.empty()) return;
    if (const MatchObjectDefinition* kind = MatchObjectDefinition::GetDefinition(name)) {
        if (kind->IsUnique && IsExists(name))
            return Log::Error("1.Save file contains prefab that repeat unique exists: " + name);
        if (kind->IsUnique && kind->HasCategory(CategoryID::building)) {
            if (IsUnique(kind->DelayFinishTo) && IsExists(kind->DelayFinishTo))
                return Log::Error("2.Save file DelayFinishTo prefab that unique exists: " + name);
            if (IsUnique(name + "Fake") && IsExists(name + "Fake")) {
                DestroyDrawnObjectListsElement(name + "Fake", DeathReasonID::Error);
                Log::Error("3.Save file relation Fake prefabs that unexists: " + name);
            }
        }
        if (!kind->IsUnique && name.starts_with("Temporary_Object_")) return;
    }
    const Ref<DrawnObject> made = Create(name);
    try {
        made->InitFromSaveData(record);
    } catch (...) {
        made->DestroyDrawnObject_Immediate(DeathReasonID::Error);
        throw;
    }
}

void DrawnObject::InitFromSaveData(const SaveData_DrawnObject& record) {
    if (temporary) temporaryInfo = std::make_shared<SaveData_DrawnObject>(record);
    loadedFromSave = true;
    guid = record.guid;
    isOriginalObjectInitialized = record.isOriginalObjectInitialized;
    onTapCostPaid = record.onTapCostPaid;
    hasGuideArrow = record.hasGuideArrow;
    if (record.position) {
        const WorldPoint place(record.position->XY());
        SetRootPosition(RequiresCellPlacement() ? place : Board::Current()->WideLevelBoundsCheck(place));
    }

    RollTaps();
    if (record.taps) {
        const bool product = IsCategoryProduct();
        tapsLeft = product ? 0 : record.taps->left;
        startingTaps = product ? 0 : record.taps->starting;
    }
    if (record.limitedTaps) {
        tapsLimitLeft = record.limitedTaps->left;
        startingLimitTaps = record.limitedTaps->starting;
    }
    if (RechargesTaps()) {
        const float whole = originalDefinition->TapBehavior->RechargeTapEveryNSeconds;
        tapRechargeTimer = Timer(whole);
        // Below 0 when it ran out while the game was closed; above the whole when the device's clock was set back.
        if (record.tapRechargeTimer)
            tapRechargeTimer->TimeTravelTo(std::min(whole, float(TimeStamp(*record.tapRechargeTimer).SecondsLeft())));
    }
    if (record.plantRechargeTime) plantRechargeTime = TimeStamp(*record.plantRechargeTime);
    if (record.customLoot) customLootBundle = {record.customLoot->lootPrefabNames, record.customLoot->originCount};
    ApplyRecord(record);
    MainInitialization();
}

// ---- What a new thing begins with

bool DrawnObject::IsCategoryProduct() const {
    return definition &&
           (definition->HasCategory(CategoryID::product) || definition->HasCategory(CategoryID::zooproduct));
}
bool DrawnObject::RechargesTaps() const {
    return originalDefinition && originalDefinition->TapBehavior && originalDefinition->TapBehavior->RechargesTaps;
}
void DrawnObject::RollTaps() {
    if (!originalDefinition) return;
    tapsLeft = startingTaps = originalDefinition->NumTaps.Random();
    tapsLimitLeft = startingLimitTaps = originalDefinition->OnTapLimit.Random();
}
void DrawnObject::InitLocalDataFromDefinition_Universal() {
    RollTaps();
    if (!RechargesTaps()) return;
    if (tapsLimitLeft >= 1 && IsCategoryProduct())
        plantRechargeTime = TimeStamp();
    else
        tapRechargeTimer = Timer(originalDefinition->TapBehavior->RechargeTapEveryNSeconds);
}
