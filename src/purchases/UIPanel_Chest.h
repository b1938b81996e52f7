#pragma once
#include "purchases/OfferPanel.h"

class DrawnObject;

// A humming chest: what it holds, and for how many gems it opens.
class UIPanel_Chest : public OfferPanel {
public:
    struct Data {
        Ref<DrawnObject> chest;
    } data;
    void InitPanel() override;
};
