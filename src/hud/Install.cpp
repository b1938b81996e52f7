#include "hud/Install.h"
#include "foundation/DevTools.h"
#include "hud/PipManager.h"

void InstallHud() {
    DevTools::AddState("dots", [] { return Json(PipManager::AllOn()); });
}
