#include "purchases/Install.h"
#include "purchases/StrengthChestManager.h"
#include "purchases/UIPanel_Chest.h"
#include "ui/Templates.h"

void InstallPurchases() {
    StrengthChestManager::Install();
    Templates::Add<UIPanel_Chest>();
}
