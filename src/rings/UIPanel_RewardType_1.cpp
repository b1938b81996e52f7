/*
 * Shows what a solved puzzle gives and calls back when the window is removed, however that comes
 * about. The prize is only displayed here: giving it is left to the callback.
 */
#include "rings/UIPanel_RewardType_1.h"
#include "foundation/Terms.h"
#include "objects/NPCObject.h"
#include "ui/AudioManager.h"
#include "ui/GiveReward.h"
#include "ui/UIManager.h"

void UIPanel_RewardType_1::Open(Data data) {
    UIManager::OpenUIPanel<UIPanel_RewardType_1>(std::move(data), UILayer::Tip); // the puzzle gives way to it
}
void UIPanel_RewardType_1::InitPanel() {
    const RewardItem& item = data.prize.item;
    const std::string picture = UIGlobal::GetGiftRewardShowPrefabName(item);
    const Rect goods = AddMessage({.title = Say("screen.tasks.done"),
                                   .text = Say("window.orders.button.convert"),
                                   .look = Look::Sun,
                                   .picture = picture,
                                   .isPrize = true,
                                   .more = 180,
                                   .hasCross = false});
    // After AddMessage, because AddMayor looks for the prize's "texture" and takes place and size
    // from it.
    if (!data.prize.isOfLesson) AddMayor();
    Container().Add<GoodsRow>("goods", goods,
                              std::vector<Goods>{{.name = std::to_string(item.Num), .picture = picture}});
    AddAnswer("btn", Look::Leaf, Say("common.button.claim"));
}
// She stands beside the prize, behind the window.
void UIPanel_RewardType_1::AddMayor() {
    const Ref<Object> prize = Container().GetObject().Find("texture");
    const Widget& place = *prize->Get<Widget>();
    const Vec2 at = prize->Local().position.XY();
    // As large as the prize and moved left by 0.9 of its width: 180 for a prize 200 wide.
    auto& mayor =
        Container().Add<Component_UIDrawnObjectIcon>("icon_npc", Rect(at, place.size).Moved(-place.size.x * 0.9f, -36));
    mayor.alignToBottom = true;
    mayor.Set(NPCObject::SkinOf("NPC_A_Dialog"));
    mayor.GetObject().SetOrder(1); // before the rays
}
void UIPanel_RewardType_1::OnOpened() {
    AudioManager::Play(AudioPlayID::TaskComplete);
}
void UIPanel_RewardType_1::OnRemove() {
    // Taken out before the call, so that it can't run twice, even if it leads back here.
    if (const auto call = std::exchange(data.callback, {})) call();
}
