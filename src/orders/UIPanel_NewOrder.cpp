/*
 * Gathers newly opened dishes in untold and passes them on once, either in a popup of its own or
 * to the level-up panel. Whichever asks first empties the list, so the other finds nothing and no
 * dish is told twice.
 */
#include "orders/UIPanel_NewOrder.h"
#include "definitions/LvDefinition.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/OrderDefinition.h"
#include "foundation/Terms.h"
#include "hud/UIPanel_LevelUP.h"
#include "ui/AudioManager.h"
#include "ui/Popups.h"
#include "ui/UIManager.h"

namespace {
using Orders = std::vector<const OrderDefinition*>;
PerRun<Orders> untold;
} // namespace

void UIPanel_NewOrder::Open(const Orders& orders) {
    // Added to those still waiting, as Open may be called again before the popup has had its turn.
    untold->insert(untold->end(), orders.begin(), orders.end());
    Popups::Ask("new dishes", [] {
        // The list is taken only when the popup's turn comes. If the level-up panel has emptied it
        // by then, null is returned and no panel opens.
        Data now{std::exchange(*untold, {})};
        return now.orders.empty() ? nullptr
                                  : UIManager::OpenUIPanel<UIPanel_NewOrder>(std::move(now), UILayer::Popup,
                                                                             ShowUIType::AddFirst, false);
    });
}
void UIPanel_NewOrder::Install() {
    Templates::Add<UIPanel_NewOrder>();
    LvDefinition::OnNewOrders->Connect(Open);
    UIPanel_LevelUP::TakeNewDishes.Answer([] {
        std::vector<std::string> dishes;
        for (const OrderDefinition* order : std::exchange(*untold, {})) dishes.push_back(order->PrefabName);
        return dishes;
    });
}
void UIPanel_NewOrder::InitPanel() {
    // Dishes without a definition on the board are left out, as their name comes from there.
    std::vector<Goods> dishes;
    for (const OrderDefinition* order : data.orders)
        if (const auto* kind = MatchObjectDefinition::GetDefinition(order->PrefabName))
            dishes.push_back({.name = kind->Name(), .picture = order->PrefabName});
    const Rect room = AddMessage({.title = Say("screen.orders.new"), .more = 250});
    Container().Add<GoodsRow>("grid_Entity", room, std::move(dishes));
    AddAnswer("btn_OK", Look::Leaf, Say("common.button.ok"));
}
void UIPanel_NewOrder::OnOpened() {
    AudioManager::Play(AudioPlayID::NewOrder);
}
