#pragma once
#include "definitions/Catalogue.h"
#include "foundation/FogGroupID.h"
#include "purchases/OfferPanel.h"

// Land that is sold: the player looks down on it while the clouds make way, and below it lies all that he gets. As long
// as he hasn't got far enough, the clouds stay, and so does the lock.
class UIPanel_UnlockArea : public OfferPanel {
public:
    struct Data {
        std::string title, text;
        FogGroupID land = FogGroupID::NONE; // the fog over it
        std::string waitsFor;               // what is missing still; none: he can have it
        PremiumCurrencyPackDefinition pack; // the store sells it,
        PrefabItem price;                   // or it costs this
        std::function<void()> buy = [] {};
    } data;
    void InitPanel() override;
    void OnOpened() override;
    Routine HidePopupTween() override;

private:
    void AddContents(Rect row, const std::vector<RewardItem>& contents);
    void AddLand(Rect room, const std::vector<std::pair<int, int>>& cells);
    void AddBuyButton();
    Ref<Widget> land;
    std::vector<Ref<Widget>> clouds;
};
