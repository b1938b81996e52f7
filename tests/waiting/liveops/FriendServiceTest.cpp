/*
 * Checks how the list of gift recipients and its reset time together limit gifts, and which
 * friends appear in the open and blocked lists.
 */
#include "waiting/liveops/FriendService.h"
#include "QuietRun.h"

namespace {
TEST(FriendService, FiveFriendsGetAGiftInEachWindow) {
    const QuietRun run;
    FriendService& service = FriendService::Instance();
    SocialUser ann = SocialUser::Me();
    ann.Id = "u1";
    ann.Name = "Ann";
    EXPECT_EQ(ann.ToString(), "Id: u1, Tag: perfect, Name: Ann");
    EXPECT_FALSE(service.IsGiftingInCooldown());
    for (const char* id : {"u1", "u2", "u3", "u4", "u5"}) service.GiftRecipients.push_back(id);
    service.GiftResetTime = TimerService::UtcNow() + 60;
    // Five recipients use up the allowance while the reset time lies ahead.
    EXPECT_TRUE(service.HasUserBeenSentGift(ann) && service.IsGiftingInCooldown());
    EXPECT_EQ(service.GetNumberOfGiftsLeftToSend(), 0);
    // With the reset time in the past, the same five entries no longer count, though nobody has
    // removed them here.
    service.GiftResetTime = TimerService::UtcNow() - 60;
    EXPECT_FALSE(service.HasUserBeenSentGift(ann) || service.IsGiftingInCooldown());
    EXPECT_EQ(service.GetNumberOfGiftsLeftToSend(), 5);
    // Dashes don't count in an id.
    EXPECT_EQ(FriendService::GetIDHashCode("a-b-c"), FriendService::GetIDHashCode("abc"));

    Friend known(ann);
    EXPECT_TRUE(known.ShouldAppear(false) && !known.ShouldAppear(true));
    known.IsBlocked = true;
    EXPECT_TRUE(!known.ShouldAppear(false) && known.ShouldAppear(true));
}
} // namespace
