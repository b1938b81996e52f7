#pragma once
#include "foundation/Clock.h"
#include "persistence/Player.h"

// For friends who send each other gifts; nothing uses it yet.

// Somebody who plays, as the others find him in their lists.
class SocialUser : public QZUserModel {
public:
    std::string Tag, RezezezadId;
    int Score = 0;

    // The player himself.
    static SocialUser Me();
    // That of his garden. One who has chosen none gets the usual one.
    std::string CampName() const;
    std::string ToString() const; // "Id: u1, Tag: t, Name: n"
};

// Another one, with whom the player has to do: whatever is known of him but his level.
class Friend : public SocialUser {
public:
    enum class Profile : std::int32_t { Usual, Fixed };
    bool IsHidden = false, IsBlocked = false;
    Profile ProfileType = Profile::Usual;

    Friend() = default;
    explicit Friend(const SocialUser& user);
    // Whether a list has him. The one in which the player lets somebody in again has those whom he has blocked.
    bool ShouldAppear(bool editMode) const;
};

// The gifts that the player may send: so many until a window ends, each to somebody else.
class FriendService : public Singleton<FriendService> {
public:
    static constexpr int GiftsInAWindow = 5;
    std::vector<std::string> GiftRecipients;
    DateTime GiftResetTime; // when the window ends

    bool HasUserBeenSentGift(const SocialUser& user) const;
    bool IsGiftingInCooldown() const;
    int GetNumberOfGiftsLeftToSend() const;
    // Of this window, also when it is over.
    int GetGiftsRemaining() const;

    // A number for an account, whether its id is written with "-" or without.
    static int GetIDHashCode(std::string_view id);

private:
    bool IsGiftingCooldownExpired() const { return GiftResetTime < TimerService::UtcNow(); }
};
