#pragma once
#include "purchases/OfferPanel.h"

// One pack: offers of the shop, holiday packs, packs of events.
class UIPanel_GiftBag : public OfferPanel {
public:
    struct Data {
        OfferLook offer;
        PremiumCurrencyPackDefinition pack; // one to four things
        bool isLimited = false;             // it comes once a week
        bool isBought = false;
        std::function<void()> closed; // the player goes without it
    } data;
    void InitPanel() override;
    void OnRefresh() override;
    void CloseBtnClickedEvent() override;
    // That pack was bought. The order may come late, when the player looks at another.
    static void CloseAfter(const PremiumCurrencyPackDefinition& bought);

    // ---- Nothing uses it yet
    // Asks before a weekly one is closed: it comes again only next week.
    void AskToClose();
};
