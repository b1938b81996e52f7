#pragma once
#include "purchases/sales/Garland.h"

// Gifts that a message has brought.
class UIPanel_GiftsInARow : public GarlandPanel {
public:
    static void Install();
};
