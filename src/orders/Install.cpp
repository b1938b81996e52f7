#include "orders/Install.h"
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
    NPCObject::OnAsked->Connect(UIPanel_Orders::OpenBy);
}
