#pragma once
#include "definitions/Table.h"

// A picture that the player may choose for himself: open from the start, with a thing that he has, or from an event.
class ProfileDefinition {
public:
    enum class ProfileUnlockType : std::int32_t { Unlock, Prefab, Event };

    int index = 0;
    std::string iconName;
    ProfileUnlockType unlockType = ProfileUnlockType::Unlock;
    std::string unlockPrefab;

    static void LoadData() { Table<ProfileDefinition>::LoadData(); }
    static const ProfileDefinition* GetDefinition(const std::string& icon) {
        return Table<ProfileDefinition>::Find(icon);
    }
    // In the order in which they are shown.
    static std::vector<const ProfileDefinition*> ProfileDefinitionList();

    // Nothing uses it yet: the picture that comes with a thing, or none.
    static const ProfileDefinition* TryGetValueByUnlockPrefab(std::string_view prefabName);

    static constexpr SheetInfo Sheet{.name = "Profile", .repeated = SheetInfo::Repeated::Replaces};
    const std::string& Key() const { return iconName; }
    void Read(const SheetRow& cell);
};
