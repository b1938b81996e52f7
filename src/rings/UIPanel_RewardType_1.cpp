#include "rings/UIPanel_RewardType_1.h"
#include "foundation/Terms.h"
#include "ui/AudioManager.h"
#include "ui/UIManager.h"

void UIPanel_RewardType_1::Open(Data data) {
    UIManager::OpenUIPanel<UIPanel_RewardType_1>(std::move(data), UILayer::Tip, ShowUIType::AddFirst, false);
}
void UIPanel_RewardType_1::InitPanel() {
    const RewardItem& item = data.prize.item;
    const std::string picture = UIHelper::GetPrefabNameByString(item.PrefabName);
    AddMessage({.title = ScriptLocalization::Get("screen.tasks.done"),
                .text = ScriptLocalization::Get("window.orders.button.convert") + " <sprite name=" + picture + ">" +
                        std::to_string(item.Num),
                .look = Look::Sun,
                .picture = picture,
                .isPrize = true,
                .hasCross = false});
    AddAnswer("btn", Look::Leaf, ScriptLocalization::Get("common.button.claim"));
    label_DescUp->caption.style.size = Skin::Heading;
}
void UIPanel_RewardType_1::OnOpened() {
    AudioManager::Play(AudioPlayID::TaskComplete);
}
void UIPanel_RewardType_1::OnRemove() {
    if (const auto call = std::exchange(data.callback, {})) call();
}
