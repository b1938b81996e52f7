#pragma once
#include "ui/MessagePanel.h"

// The store has a newer game than this one.
namespace VersionUpdate {
// "1.10.0" is newer than "1.9.2". Versions of other forms can't be compared.
bool IsNewer(std::string_view there, std::string_view here);
// Tells the player, who may go on all the same.
void CheckNewVersion();
void OpenStore();

// ---- Nothing uses these yet
// Also "1.2.1" is newer than "1.2"; and with "equal" the same version counts, too.
bool CompareLargeLocalVersion(std::string_view version, bool equal = false);
// If it is newer, the player can't go on before he has fetched it, and nothing is saved any more.
bool ForceUpdateVersion(std::string_view version);
} // namespace VersionUpdate

class UIPanel_VersionUpdate : public MessagePanel {
public:
    void InitPanel() override;
};
