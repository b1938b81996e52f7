#include "zoo/Install.h"
#include "zoo/ZooButtons.h"
#include "zoo/ZooPanels.h"
#include "zoo/ZooSystem.h"
#include "zoo/ZooStories.h"

void InstallZoo() {
    InstallZooStories();
    ZooSystem::Install();
    InstallZooButtons();
    InstallZooPanels();
}
