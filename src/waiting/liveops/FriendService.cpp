/*
 * Answers who is shown in a list and how many gifts are left. The gift queries share
 * GiftRecipients and GiftResetTime. Nothing here empties the list when the window ends, so those
 * that care about the present ask the clock first.
 */
#include "waiting/liveops/FriendService.h"
#include "foundation/Terms.h"

SocialUser SocialUser::Me() {
    SocialUser me;
    static_cast<QZUserModel&>(me) = QZUserModel::Player::Instance();
    me.Tag = "perfect";
    me.Score = 100;
    return me;
}
std::string SocialUser::CampName() const {
    return Name.empty() ? Say("UI/Main/GardenName") : Name;
}
std::string SocialUser::ToString() const {
    return "Id: " + Id + ", Tag: " + Tag + ", Name: " + Name;
}

Friend::Friend(const SocialUser& user) : SocialUser(user) {
    curentLevel = 1;
}
bool Friend::ShouldAppear(bool editMode) const {
    return editMode ? IsBlocked && ProfileType != Profile::Fixed : !IsHidden && !IsBlocked;
}

int FriendService::GetGiftsRemaining() const {
    // The size is unsigned, so it's cast before the subtraction: with six recipients 5 - 6 gives
    // -1, and max makes that 0.
    return std::max(0, GiftsInAWindow - int(GiftRecipients.size()));
}
bool FriendService::HasUserBeenSentGift(const SocialUser& user) const {
    return !IsGiftingCooldownExpired() && Contains(GiftRecipients, user.Id);
}
bool FriendService::IsGiftingInCooldown() const {
    return !GiftRecipients.empty() && !IsGiftingCooldownExpired();
}
int FriendService::GetNumberOfGiftsLeftToSend() const {
    return IsGiftingCooldownExpired() ? GiftsInAWindow : GetGiftsRemaining();
}
int FriendService::GetIDHashCode(std::string_view id) {
    std::uint32_t sum = 0;
    // "ab" and "a-b" both give 97 * 31 + 98 = 3105. The unsigned sum may wrap on long ids, and the
    // mask keeps the result from being negative.
    for (const char letter : id)
        if (letter != '-') sum = sum * 31 + std::uint8_t(letter);
    return int(sum & INT32_MAX);
}
