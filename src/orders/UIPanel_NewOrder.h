#pragma once
#include "ui/MessagePanel.h"

class OrderDefinition;

// What neighbours may ask for since the player reached his level, when the celebration of that hasn't told him.
class UIPanel_NewOrder : public MessagePanel {
public:
    struct Data {
        std::vector<const OrderDefinition*> orders;
    } data;
    static void Open(const std::vector<const OrderDefinition*>& orders);
    static void Install();
    void InitPanel() override;
    void OnOpened() override;
};
