/*
 * Fills an offer panel with the contents of a chest and a button with its price in gems, both
 * taken from ClickStrengthChest. Without a chest or an offer it adds nothing.
 */
#include "purchases/UIPanel_Chest.h"
#include "board/DrawnObject.h"
#include "foundation/Terms.h"
#include "purchases/StrengthChestManager.h"

void UIPanel_Chest::InitPanel() {
    StrengthChestManager& chests = StrengthChestManager::Instance();
    const ChestInfo* info = data.chest ? chests.ClickStrengthChest(*data.chest) : nullptr;
    if (!info) return;
    AddItems(
        AddOffer(
            {.title = Say("window.codex.CH_Energy"), .hero = data.chest->GetPrefabName(), .scenery = Scenery::Harvest}),
        {info->regularRewardItems.begin(), info->regularRewardItems.end()});
    AddButton<PriceButton>("btn_Pay", PrefabItem("Gems", info->gemsNum)).onClick = [this, &chests] {
        // The panel closes when the chest is gone or has been opened. If Open refuses, it stays.
        if (!data.chest || chests.Open(*data.chest)) CloseBtnClickedEvent();
    };
}
