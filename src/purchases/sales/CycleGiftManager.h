#pragma once
#include "purchases/Offer.h"
#include "purchases/sales/Garland.h"

class UIPanel_CycleGift : public GarlandPanel {
public:
    void OnOpened() override;
};

// A garland of gifts that are taken in their order: some are free, some come for a film, some are sold. It begins anew
// with each turn.
class CycleGiftManager : public Offer<CycleGiftManager> {
public:
    static constexpr Row row{.seller = "cycle gift",
                             .key = "mk_cyclegift",
                             .pack = "CycleGift",
                             .button = "activity_CycleGift",
                             .picture = "icon_CycleGift",
                             .scenery = Scenery::Night,
                             .showsDaily = true,
                             .area = MainScreen::Home | MainScreen::Neighbours,
                             .doubles = false,
                             .isLaidDown = true,
                             .staysOpen = true};
    using Panel = UIPanel_CycleGift;

    int Limit() const; // so many gifts
    TimeWindow Window() const;
    UIPanel_CycleGift::Data Now() const;
    // It hangs there until its turn ends, also when all are taken.
    bool HasMore() const { return Limit() > 0 && bought >= Limit() && TimerService::UtcNow() < Time().end; }
    // The next one costs nothing.
    int Ready() const;
    void Count(const PaidPack& pack);

    template <class Archive> void Fields(Archive& archive) {
        archive.Version(std::uint8_t(1));
        archive(bought);
        std::string text = end.ToGeneralString() + " +00:00";
        archive(text);
        if constexpr (Archive::Reads) {
            bought = std::max(0, bought);
            end = DateTime::Parse(text).value_or(DateTime());
        }
    }

private:
    Garland Gifts() const;
    void GoOn();
};
