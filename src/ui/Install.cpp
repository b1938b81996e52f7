#include "ui/Install.h"
#include "ui/DevPages.h"
#include "ui/PartsPage.h"
#include "ui/UIManager.h"

void InstallUI() {
    UIManager::Instance();
    Templates::Add<UIPanel_DevPages>();
    DevPages::Add("Parts", BuildPartsPage);
}
