/*
 * Fills pictures from the rows of their sheet, and finds them in order or by the thing that opens
 * them.
 */
#include "definitions/ProfileDefinition.h"

void ProfileDefinition::Read(const SheetRow& cell) {
    cell("Index", index);
    // A written 0 is refused like a missing one.
    if (index == 0) throw BadRow("has no \"Index\"");
    cell("Icon_Name", iconName);
    cell.OrNone("Unlock_Type", unlockType);
    cell("Unlock_Prefab", unlockPrefab);
}

std::vector<const ProfileDefinition*> ProfileDefinition::ProfileDefinitionList() {
    auto pictures = Table<ProfileDefinition>::All();
    std::ranges::stable_sort(pictures, {}, &ProfileDefinition::index);
    return pictures;
}
const ProfileDefinition* ProfileDefinition::TryGetValueByUnlockPrefab(std::string_view prefabName) {
    const auto& all = Table<ProfileDefinition>::All();
    const auto found = std::ranges::find(all, prefabName, &ProfileDefinition::unlockPrefab);
    // An empty name would otherwise match the first picture without an unlockPrefab.
    return prefabName.empty() || found == all.end() ? nullptr : *found;
}
