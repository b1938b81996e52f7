#pragma once
#include "engine/widgets/Views.h"

// The developer's corner of the screen: the last thing that went wrong in this run, how often, and how many others
// there were. Players never see it.
class ErrorCorner : public Label {
public:
    static void Install();
    void Update() override;

private:
    int shown = 0;
};
