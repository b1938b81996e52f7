/*
 * Names of new pictures live in one list, stored as a counter and a numbered key for each name.
 * The constructor reads them, and each change to the list writes it out whole and asks for a
 * commit. Adding a name also raises the pip flag, and removing lowers it once the list is empty.
 */
#include "books/PlayerCharacterData.h"
#include "definitions/ProfileDefinition.h"
#include "persistence/Commit.h"
#include "persistence/Prefs.h"

namespace {
constexpr const char* Count = "PlayerAvatorCount";
constexpr int Most = 1000; // more there can't be, whatever the file says
std::string KeyOf(std::size_t i) {
    return "PlayerAvator_" + std::to_string(i);
}
} // namespace

PlayerCharacterData::PlayerCharacterData() {
    // A negative count reads nothing. Empty and repeated names are dropped, so the list may be
    // shorter than the count.
    for (int i = 0, count = std::min(SaveUtils::GetInt(Count), Most); i < count; ++i)
        if (std::string name = SaveUtils::GetString(KeyOf(std::size_t(i))); !name.empty() && !Has(name))
            characterAvatorList.push_back(std::move(name));
}
bool PlayerCharacterData::Has(const std::string& name) const {
    return Contains(characterAvatorList, name);
}
void PlayerCharacterData::Save() const {
    // The stored count is still the old one here and shows which keys are left over. Going from
    // three names to one writes key 0, deletes keys 1 and 2, and only then stores 1.
    const auto count = std::size_t(std::clamp(SaveUtils::GetInt(Count), 0, Most));
    for (std::size_t i = 0; i < characterAvatorList.size(); ++i) SaveUtils::SetString(KeyOf(i), characterAvatorList[i]);
    for (std::size_t i = characterAvatorList.size(); i < count; ++i) SaveUtils::DeleteKey(KeyOf(i));
    SaveUtils::SetInt(Count, int(characterAvatorList.size()));
    AutoCommit::Soon();
}

void PlayerCharacterData::AddCharacterAvatorList(const std::string& name) {
    // The name may be that of the icon or of the thing that unlocks it.
    const bool hasPicture = std::ranges::any_of(ProfileDefinition::ProfileDefinitionList(), [&](const auto* picture) {
        return picture->iconName == name || picture->unlockPrefab == name;
    });
    if (name.empty() || !hasPicture || IsNew(name)) return;
    Instance().characterAvatorList.push_back(name);
    *canShowAvatorPip = true;
    Instance().Save();
}
void PlayerCharacterData::RemoveCharacterAvatorList(const std::string& avatorName, const std::string& iconName) {
    const auto isIt = [&](const std::string& name) { return name == avatorName || name == iconName; };
    if (std::erase_if(Instance().characterAvatorList, isIt) > 0) Instance().Save();
    if (Instance().characterAvatorList.empty()) *canShowAvatorPip = false; // nothing is left to be seen there
}
