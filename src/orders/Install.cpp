#include "orders/Install.h"
#include "objects/TapCalls.h"
#include "orders/OrderHarvest.h"

void InstallOrders() {
    TapCalls::Add("CustomCall_OrderHarvestTapped", OrderHarvest::TryGetOrderHarvest);
}
