#pragma once
#include "ui/MessagePanel.h"

// The store has a newer game than this one.
namespace VersionUpdate {
// "1.10.0" is newer than "1.9.2". Versions of other forms can't be compared.
bool IsNewer(std::string_view there, std::string_view here);
// Tells the player, who may go on all the same.
void CheckNewVersion();
void OpenStore();
} // namespace VersionUpdate

class UIPanel_VersionUpdate : public MessagePanel {
public:
    void InitPanel() override;
};
