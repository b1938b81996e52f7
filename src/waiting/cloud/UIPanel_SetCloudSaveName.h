#pragma once
#include "ui/MessagePanel.h"

// A name for a copy of the garden in the cloud; nothing uses it yet, as there is one that saves itself. Until the
// player types another it is the date and time that it is for him:
//     UIManager::OpenUIPanel<UIPanel_SetCloudSaveName>({.saveCallback = [](const std::string& name) { ... }});
class UIPanel_SetCloudSaveName : public MessagePanel {
public:
    struct Data {
        std::function<void(const std::string& name)> saveCallback;
    } data;
    void InitPanel() override;
};
