/*
 * Joins the orders to the rest of the game: tap calls, panel templates, the icon on the main
 * screen, and the answer to the fog's question for a maker. InstallOrders only registers; the
 * functions handed over run later, when a tap, the screen or the fog calls for them.
 */
#include "orders/Install.h"
#include "board/DrawnObject.h"
#include "engine/Random.h"
#include "fog/Component_FogArea.h"
#include "hud/MainScreen.h"
#include "objects/NPCObject.h"
#include "objects/TapCalls.h"
#include "orders/OrderHarvest.h"
#include "orders/OrderWarehourse.h"
#include "orders/SeasonChange.h"
#include "orders/UIPanel_NewOrder.h"
#include "orders/UIPanel_Orders.h"
#include "orders/UIPanel_Orders_TipPanel.h"
#include "orders/UIPanel_SeasonOrder.h"
#include "ui/GuideGate.h"

namespace {
// Who has an order that the player can fill now: it brings light against the fog.
Ref<DrawnObject> FindMaker() {
    // Pages without a neighbour, or not ready yet, are passed over. Among the rest chance decides,
    // and with none the answer is null.
    std::vector<Ref<DrawnObject>> makers;
    for (const Ref<OrderPage>& page : OrderPage::OrderPages())
        if (const Ref<NPCObject> npc = page->GetProducter(); npc && page->IsReady()) makers.push_back(npc->Thing());
    return makers.empty() ? nullptr : Random::Looks().Pick(makers);
}
} // namespace

void InstallOrders() {
    OrderWarehourse::Install();
    OrderPage::Install();
    TapCalls::Add("CustomCall_OrderHarvestTapped", OrderHarvest::TryGetOrderHarvest);
    Templates::Add<UIPanel_Orders>();
    Templates::Add<UIPanel_Orders_TipPanel>();
    // The icon shows only while three things hold: the guide doesn't lock orders, isRunFiveTwo is
    // false, and at least one NPCObject exists. Its tap names the panel whose template is added
    // above.
    MainScreen::AddIcon({.icon = "icon_Orders",
                         .name = "btn_Order",
                         .title = "screen.main.orders",
                         .place = MainScreen::Place::LowerRight,
                         .rank = 20,
                         .open =
                             [] {
                                 return !GuideGate::IsLegal_Local(SoftGuideType::lockOrder) &&
                                        !GuideGate::isRunFiveTwo() && !DrawnObject::GetAllParts<NPCObject>().empty();
                             },
                         .ends = OrderPage::NextEnd,
                         .dot = OrderPage::Waiting,
                         .tap = "UIPanel_Orders"});
    SeasonChange::Install();
    Templates::Add<UIPanel_SeasonOrder>();
    Templates::Add<UIPanel_SeasonOrder_Recipe>();
    UIPanel_NewOrder::Install();
    NPCObject::OnAsked->Connect(UIPanel_Orders::OpenBy);
    Component_FogArea::FindMaker.Answer(FindMaker);
}
