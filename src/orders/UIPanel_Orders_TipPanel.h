#pragma once
#include "orders/OrderPage.h"
#include "ui/MessagePanel.h"

// Some goods are missing: the player may pay for them.
class UIPanel_Orders_TipPanel : public MessagePanel {
public:
    struct Data {
        Ref<OrderPage> page;
    } data;
    void InitPanel() override;
};
