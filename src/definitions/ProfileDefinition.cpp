#include "definitions/ProfileDefinition.h"

void ProfileDefinition::Read(const SheetRow& cell) {
    cell("Index", Index);
    if (Index == 0) throw BadRow("has no \"Index\"");
    cell("Icon_Name", IconName);
    cell("Atlas_Name", AtlasName);
    cell.OrNone("Unlock_Type", UnlockType);
    cell("Unlock_Prefab", UnlockPrefab);
}

std::vector<const ProfileDefinition*> ProfileDefinition::ProfileDefinitionList() {
    auto pictures = Table<ProfileDefinition>::All();
    std::ranges::stable_sort(pictures, {}, &ProfileDefinition::Index);
    return pictures;
}
const ProfileDefinition* ProfileDefinition::GetByUnlockPrefab(const std::string& prefabName) {
    const auto& all = Table<ProfileDefinition>::All();
    const auto found = std::ranges::find(all, prefabName, &ProfileDefinition::UnlockPrefab);
    return prefabName.empty() || found == all.end() ? nullptr : *found;
}
