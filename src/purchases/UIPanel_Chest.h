#pragma once
#include "ui/MessagePanel.h"

class DrawnObject;

// A humming chest: what it holds, and for how many gems it opens.
class UIPanel_Chest : public MessagePanel {
public:
    struct Data {
        Ref<DrawnObject> chest;
    } data;
    void InitPanel() override;
};
