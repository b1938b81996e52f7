/*
 * Draws one picture for each event start, remembers it, and keeps the list of pictures won.
 * GetNowProfile stores the start and the picture together, and TakeWhatIsLeft relies on that pair
 * later to hand the picture over. Both ways of winning end in AddProfile, which alone extends the
 * list here.
 */
#include "books/EventProfileManager.h"
#include "books/NpcSkinManager.h"
#include "books/PlayerCharacterData.h"
#include "definitions/ProfileDefinition.h"
#include "foundation/RandomUtil.h"
#include "persistence/Commit.h"

namespace {
bool IsWon(const std::string& picture) {
    const ProfileDefinition* row = ProfileDefinition::GetDefinition(picture);
    return row && row->unlockType == ProfileDefinition::ProfileUnlockType::Event;
}
} // namespace

std::string EventProfileManager::GetNowProfile(DateTime eventStart) {
    EventProfileManager& mine = Instance();
    const std::string start = eventStart.ToGeneralString();
    const bool isGone = !mine.lastProfile.empty() && !IsWon(mine.lastProfile); // no sheet has it today
    // The stored picture is returned even if it has been won since, so it doesn't change during an
    // event.
    if (start == mine.lastStartTimeStr && !isGone) return mine.lastProfile;
    std::vector<std::string> missing;
    for (const ProfileDefinition* row : ProfileDefinition::ProfileDefinitionList())
        if (IsWon(row->iconName) && !IsUnlockProfile(row->iconName) && !NpcSkinManager::OfPicture(row->iconName))
            missing.push_back(row->iconName);
    mine.lastStartTimeStr = start;
    mine.lastProfile = missing.empty() ? "" : RandomUtil::RandomElement(missing);
    AutoCommit::Soon();
    return mine.lastProfile;
}
void EventProfileManager::TakeWhatIsLeft(DateTime eventEnd) {
    const auto start = DateTime::Parse(Instance().lastStartTimeStr);
    // A start at or after eventEnd belongs to a later event, whose picture isn't due yet.
    if (start && *start < eventEnd) AddProfile(Instance().lastProfile);
}
bool EventProfileManager::IsUnlockProfile(const std::string& picture) {
    const auto& won = Instance().unlockProfiles;
    return Contains(won, picture);
}
bool EventProfileManager::AddProfile(const std::string& picture) {
    // A picture already won stops here, so TakeWhatIsLeft may be called repeatedly without adding
    // it twice.
    if (!IsWon(picture) || IsUnlockProfile(picture)) return false;
    Instance().unlockProfiles.push_back(picture);
    PlayerCharacterData::AddCharacterAvatorList(picture);
    AutoCommit::Soon();
    return true;
}
