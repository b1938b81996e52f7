#include "rings/UIPanel_RewardType_1.h"
#include "engine/Sequence.h"
#include "engine/widgets/Brush.h"
#include "foundation/Terms.h"
#include "ui/AudioManager.h"
#include "ui/UIManager.h"

namespace {
// The blue that darkens what lies behind a panel turns sand to mud.
struct WarmLight : Widget {
    void Draw(const Brush& brush) override { brush.Fill(Area(), Rgb(0xE0913A, 0.7f)); }
};
} // namespace

void UIPanel_RewardType_1::Open(Data data) {
    UIManager::OpenUIPanel<UIPanel_RewardType_1>(std::move(data), UILayer::Tip, ShowUIType::AddFirst, false);
}
void UIPanel_RewardType_1::InitPanel() {
    const RewardItem& item = data.prize.item;
    if (data.isOnSand) { // behind the window, so that it doesn't grow with it
        Object& behind = *GetObject().Find("BgMaskContainer");
        Object& light = Widget::Make<WarmLight>(behind, "light", size * 3).GetObject();
        light.SetAlpha(0);
        Tweens::New(light).Unscaled().Append(light, 0.2f, FadeTo(1));
    }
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
