#pragma once
#include "ui/Parts.h"

// Leads to where pictures from the village are posted. Nobody sees it yet, and a yes opens nothing.
class ShareButton : public PushButton {
public:
    ShareButton();
    void Start() override { Show(false); }
};
