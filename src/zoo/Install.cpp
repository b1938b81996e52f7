#include "zoo/Install.h"
#include "zoo/ZooButtons.h"
#include "zoo/ZooPanels.h"
#include "zoo/ZooStories.h"
#include "zoo/ZooSystem.h"

void InstallZoo() {
    ZooSystem::Install();
    InstallZooButtons();
    InstallZooPanels();
    InstallZooStories();
}
