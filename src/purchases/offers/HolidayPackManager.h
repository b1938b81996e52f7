#pragma once
#include "definitions/EconTypes.h"
#include "purchases/Offer.h"
#include "purchases/offers/UIPanel_GiftBag.h"

class UIPanel_HolidayPack : public UIPanel_GiftBag {};

// Something of the season, from one date to another, and perhaps each year: a coat for a neighbour, with full pockets.
class HolidayPackManager : public Offer<HolidayPackManager> {
public:
    static constexpr Row row{.seller = "holiday pack",
                             .key = "mk_holidaypack",
                             .pack = "Xmas_NPC_A_Skin",
                             .button = "btn_HolidayPack",
                             .picture = "icon_gift",
                             .scenery = Scenery::Snow,
                             .report = "HolidayPack",
                             .showsDaily = true,
                             .isLaidDown = true,
                             .earned = EnumEconEarnType::REWARDED};
    using Panel = UIPanel_HolidayPack;
    int Limit() const;
    TimeWindow Window() const;
    std::string Picture() const;
    void NewTurn() {} // nobody needs the same coat twice
    Panel::Data Now() const;

    template <class Archive> void Fields(Archive& archive) {
        archive.Version(std::int32_t(1));
        archive(bought);
        // When it was offered last. Early records don't say: then it is the turn that goes on.
        if constexpr (Archive::Reads) {
            end = TimerService::UtcNow();
            if (archive.Left() == 0) return;
        }
        SaveAsText(archive, end);
    }
};
