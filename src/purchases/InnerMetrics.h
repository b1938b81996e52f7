#pragma once
#include "engine/Pch.h"
#include "foundation/TimeStamp.h"

// What the player has spent and watched in all the time that he plays.
class InnerMetrics : public Singleton<InnerMetrics> {
public:
    static void Install();
    // Something was bought and handed out, for so many dollars.
    void OnPurchase(float price);
    // Films that were seen, or gems that were spent.
    inline static PerRun<Signal<>> OnCounted;

    std::int32_t GemsSpent = 0, GemsPurchased = 0, NumPurchasesMade = 0, NumAdsWatched = 0, NumInterstitialWatched = 0;
    float TotalPurchasePrice = 0;
    TimeStamp FirstSession, MostRecentSpend;
    TimeStamp TimeStamp_BottleExpireEnd; // the next film in a bottle

    template <class Archive> void Fields(Archive& archive) {
        if (archive.Version(std::uint8_t(1)) == 0) return;
        archive(GemsSpent, GemsPurchased, NumPurchasesMade, NumAdsWatched, MetricsOn, FirstSession);
        if (NumPurchasesMade > 0) archive(MostRecentSpend);
        archive(MostRecentAdDialog, DollarsSpent, HasEverFailedIapVerification, eventSentLevel10Complete,
                eventSentLevel20Complete, eventSentLevel30Complete, eventSentLevel100Complete, eventSentFirstPurchase,
                eventSentDay30, eventSentDay7, DollarsSpentVerified);
        if (Archive::Reads && DollarsSpentVerified == 0) DollarsSpentVerified = std::max(0, DollarsSpent) / 2;
        archive(eventSentLevel1Complete, eventSentLevel5Complete, eventSentHomeUnlocked, ChestOpenWithGem,
                EventSent5PlusChestsOpenedWithGem, EventSent7PlusChestsOpenedWithGem, TotalPurchasePrice,
                NumInterstitialWatched, TimeStamp_BoatExpireEnd, TimeStamp_BottleExpireEnd);
    }

private:
    // True the first time. These are told once in a player's life.
    bool NoteFirst(const std::string& event);
    bool eventSentFirstPurchase = false, eventSentDay30 = false, eventSentDay7 = false, eventSentHomeUnlocked = false,
         EventSent5PlusChestsOpenedWithGem = false, EventSent7PlusChestsOpenedWithGem = false;
    std::int32_t ChestOpenWithGem = 0;

    // Older versions counted these; they keep their places in the stream.
    bool MetricsOn = true, HasEverFailedIapVerification = false;
    bool eventSentLevel1Complete = false, eventSentLevel5Complete = false, eventSentLevel10Complete = false,
         eventSentLevel20Complete = false, eventSentLevel30Complete = false, eventSentLevel100Complete = false;
    std::int32_t DollarsSpent = 0, DollarsSpentVerified = 0;
    TimeStamp MostRecentAdDialog, TimeStamp_BoatExpireEnd;
};
