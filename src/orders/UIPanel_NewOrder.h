#pragma once
#include "ui/MessagePanel.h"

class OrderDefinition;

// What neighbours may ask for since the player reached his level.
class UIPanel_NewOrder : public MessagePanel {
public:
    struct Data {
        std::vector<const OrderDefinition*> orders;
    } data;
    // It waits until those that are open have closed.
    static void Open(const std::vector<const OrderDefinition*>& orders);
    void InitPanel() override;
    void OnOpened() override;
};
