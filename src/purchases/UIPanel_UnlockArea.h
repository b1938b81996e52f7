#pragma once
#include "definitions/Catalogue.h"
#include "purchases/OfferPanel.h"

// Land that is sold: the player looks down on it while the clouds make way. As long as he hasn't got far enough, they
// stay, and so does the lock.
class UIPanel_UnlockArea : public OfferPanel {
public:
    struct Data {
        std::string title, text, picture;
        std::string waitsFor;               // what is missing still; none: he can have it
        PremiumCurrencyPackDefinition pack; // the store sells it,
        PrefabItem price;                   // or it costs this
        std::function<void()> buy = [] {};
    } data;
    void InitPanel() override;
    void OnOpened() override;

private:
    std::vector<Ref<Widget>> clouds;
};
