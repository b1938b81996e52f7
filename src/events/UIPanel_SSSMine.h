#pragma once
#include "ui/MessagePanel.h"

// A golden find has turned up at home, and is gone again soon.
class UIPanel_SSSMine : public MessagePanel {
public:
    struct Data {
        std::string mine;
        DateTime liftTime;
        std::function<void()> find; // the view glides there
        std::function<void()> closed;
    } data;
    void InitPanel() override;
    void OnRemove() override {
        if (data.closed) data.closed();
    }
};
