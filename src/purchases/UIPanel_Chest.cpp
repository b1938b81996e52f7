#include "purchases/UIPanel_Chest.h"
#include "board/DrawnObject.h"
#include "foundation/Terms.h"
#include "purchases/StrengthChestManager.h"

void UIPanel_Chest::InitPanel() {
    StrengthChestManager& chests = StrengthChestManager::Instance();
    const ChestInfo* info = data.chest ? chests.ClickStrengthChest(*data.chest) : nullptr;
    if (!info) return;
    std::vector<Goods> goods;
    for (const RewardItem& item : info->regularRewardItems)
        goods.push_back(
            {.name = "x" + std::to_string(item.Num), .picture = UIUtils::GetCurrencyOrPrefabIconName(item.PrefabName)});
    const Rect room = AddMessage({.title = ScriptLocalization::Get("window.codex.CH_Energy"),
                                  .look = Look::Sky,
                                  .picture = data.chest->GetPrefabName(),
                                  .more = 200});
    Container().Add<GoodsRow>("items", room, std::move(goods));
    AddAnswer("btn_Pay", PrefabItem("Gems", info->gemsNum)).onClick = [this, &chests] {
        if (!data.chest || chests.Open(*data.chest)) CloseBtnClickedEvent();
    };
}
