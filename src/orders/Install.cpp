#include "orders/Install.h"
#include "board/DrawnObject.h"
#include "hud/MainScreen.h"
#include "objects/NPCObject.h"
#include "objects/TapCalls.h"
#include "orders/OrderHarvest.h"
#include "orders/OrderWarehourse.h"
#include "orders/UIPanel_Orders.h"

void InstallOrders() {
    OrderWarehourse::Install();
    OrderPage::Install();
    TapCalls::Add("CustomCall_OrderHarvestTapped", OrderHarvest::TryGetOrderHarvest);
    Templates::Add<UIPanel_Orders>();
    Templates::Add<UIPanel_Orders_TipPanel>();
    MainScreen::AddIcon({.icon = "icon_Orders",
                         .name = "btn_Order",
                         .title = "screen.main.orders",
                         .place = MainScreen::Place::LowerRight,
                         .rank = 20,
                         .open = [] { return !DrawnObject::GetAllParts<NPCObject>().empty(); },
                         .dot = OrderPage::AnyReady,
                         .tap = "UIPanel_Orders"});
    NPCObject::OnAsked->Connect(UIPanel_Orders::OpenBy);
}
