#include "orders/UIPanel_NewOrder.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/OrderDefinition.h"
#include "foundation/Terms.h"
#include "ui/AudioManager.h"
#include "ui/UIManager.h"

void UIPanel_NewOrder::Open(const std::vector<const OrderDefinition*>& orders) {
    UIManager::OpenUIPanel<UIPanel_NewOrder>({orders}, UILayer::Popup, ShowUIType::AddLast, false);
}
void UIPanel_NewOrder::InitPanel() {
    std::vector<Goods> dishes;
    for (const OrderDefinition* order : data.orders)
        if (const auto* kind = MatchObjectDefinition::GetDefinition(order->PrefabName))
            dishes.push_back({.name = kind->Name(), .picture = order->PrefabName});
    const Rect room = AddMessage({.title = ScriptLocalization::Get("screen.orders.new"), .more = 250});
    Container().Add<GoodsRow>("grid_Entity", room, std::move(dishes));
    AddAnswer("btn_OK", Look::Leaf, ScriptLocalization::Get("common.button.ok"));
}
void UIPanel_NewOrder::OnOpened() {
    AudioManager::Play(AudioPlayID::NewOrder);
}
