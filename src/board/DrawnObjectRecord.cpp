// What is saved of a thing, and how it comes back.
#include "board/Board.h"
#include "board/DrawnObject.h"
#include "board/LootOrb.h"
#include "board/SavedThings.h"
#include "definitions/CategoryID.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/Parcel.h"
#include "foundation/Game.h"
#include "persistence/LevelRecord.h"
#include "persistence/Prefs.h"
#include <bit>

std::vector<SaveData_DrawnObject> DrawnObject::GetSaveDataForAllDrawnObjects() {
    const std::vector<Ref<DrawnObject>> all = GetAllDrawnObjects();
    std::vector<SaveData_DrawnObject> records = Board::NotRestored();
    records.reserve(records.size() + all.size());
    for (const auto& object : all)
        if (!object->InFog() && object->ShouldSave()) try {
                records.push_back(object->GetSaveDataObject());
            } catch (...) {
                ReportError("DrawnObject.GetSaveDataObject " + object->GetPrefabName());
                records.push_back(object->LastRecord());
            }
    return records;
}
// As it was saved before; a new one keeps its place at least.
SaveData_DrawnObject DrawnObject::LastRecord() const {
    SaveData_Level before;
    InitFromStream(before, PlayerDataPrefs::Instance().GetString(Game::CurrentLevelID()));
    const auto mine = std::ranges::find(before.drawnObjects, guid, &SaveData_DrawnObject::guid);
    SaveData_DrawnObject record;
    if (mine != before.drawnObjects.end()) record = *mine;
    record.guid = guid;
    record.prefabName = GetPrefabName();
    record.position = Vec3(PlaceToSave(), Root().Local().position.z);
    return record;
}
bool DrawnObject::ShouldSave() const {
    const bool leaving = state == MatchStateID::Dying || IsGone() || IsIcon();
    const bool isKept =
        IsTemporary() ? unknownRecord || createdDuringFreshMapLoad : definition->Saves || loadedFromSave;
    return !leaving && isKept && !AnyPart([](const ObjectPart& part) { return !part.ShouldSave(); });
}

namespace {
// Its own strength stands where other things keep what can still be taken from them: twice the same, if it is whole;
// else the second is the float itself.
SaveData_Taps TapsOf(float strength) {
    const int whole = int(strength);
    return {whole, float(whole) == strength ? whole : std::bit_cast<int>(strength)};
}
float StrengthOf(const SaveData_Taps& taps) {
    const float strength = taps.left == taps.starting ? float(taps.left) : std::bit_cast<float>(taps.starting);
    return strength > 0 && strength <= 1e9f ? strength : 0;
}
} // namespace

SaveData_DrawnObject DrawnObject::GetSaveDataObject() const {
    SaveData_DrawnObject record;
    if (unknownRecord) record = *unknownRecord;
    if (unknownRecord && IsTemporary()) return record;
    record.guid = guid;
    record.prefabName = GetPrefabName();
    record.isOriginalObjectInitialized = !IsTemporary();
    record.position = Vec3(PlaceToSave(), Root().Local().position.z);
    if (dynamicStrength > 0) record.taps = TapsOf(dynamicStrength);
    EachPart([&](const ObjectPart& part) { part.FillRecord(record); });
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

namespace {
// Large things stand where four cells meet.
const MatchObjectDefinition& KindOf(const SaveData_DrawnObject& record) {
    if (const auto* kind = MatchObjectDefinition::GetDefinition(record.prefabName)) return *kind;
    const auto isBetween = [](float at) { return std::abs(at - std::round(at)) < 0.1f; };
    const GridPoint at = record.position ? Board::MapWorldToGrid(WorldPoint(record.position->XY())) : GridPoint();
    return Parcel::Kind(isBetween(at.x) && isBetween(at.y));
}
} // namespace

bool SavedThings::FindsItsPlace(const SaveData_DrawnObject& record) {
    const MatchObjectDefinition& kind = KindOf(record);
    if (!kind.RequiresCellPlacement) return true;
    if (!record.position) return false;
    const WorldPoint at(record.position->XY());
    const MetaCell place = Board::Current()->GetMetaCell_CenteredOn(at, kind.WidthInTiles, kind.HeightInTiles);
    return place && !place.Occupied() && !place.Anchor()->Fogged() && (place.Center() - at).Length() < Board::TileW;
}
void DrawnObject::LoadFromSave_Entity(const SaveData_DrawnObject& record) {
    const std::string& name = record.prefabName;
    if (name.empty()) return Log::Error("m_prefabName is null!");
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
    } else
        Log::Error("Couldn't find definition for " + name);
    const Ref<DrawnObject> made = Create(name);
    if (const MatchObjectDefinition& kind = KindOf(record); &kind != made->definition) { // a large parcel
        made->SetDefinition(&kind);
        made->GetPicture()->name = kind.PrefabName;
        made->GetPicture()->size *= float(kind.WidthInTiles);
        made->GetPicture()->offset.y *= float(kind.HeightInTiles);
    }
    try {
        made->InitFromSaveData(record);
    } catch (...) {
        made->DestroyDrawnObject_Immediate(DeathReasonID::Error);
        throw;
    }
    if (made->metaCell || !made->RequiresCellPlacement() || made->IsGone()) return;
    // There is no room. What is more than its name comes at a later start; the rest by balloon.
    if (made->IsTemporary() || record.HasLoot() || record.kind.index() != 0)
        SavedThings::Keep(record);
    else
        LootOrb::CreateFromInstance(*made);
    made->DestroyDrawnObject_Immediate();
}

void DrawnObject::InitFromSaveData(SaveData_DrawnObject record) {
    loadedFromSave = true;
    guid = record.guid;
    if (record.position) {
        const WorldPoint place(record.position->XY());
        SetRootPosition(RequiresCellPlacement() ? place : Board::Current()->WideLevelBoundsCheck(place));
    }
    if (!IsTemporary()) {
        for (const ObjectParts::Entry* entry : ObjectParts::Of(record)) AddPart(*entry);
        if (originalDefinition->UsesDynamicStrength && record.taps)
            dynamicStrength = StrengthOf(*std::exchange(record.taps, {}));
        EachPart([&](ObjectPart& part) { part.ApplyRecord(record); });
    }
    // What isn't known now may be known again later.
    if (IsTemporary() || record.HasShares()) unknownRecord = std::make_shared<SaveData_DrawnObject>(std::move(record));
    MainInitialization();
}
