#include "zoo/Install.h"
#include "zoo/ZooSystem.h"
#include "zoo/ZooStories.h"

void InstallZoo() {
    InstallZooStories();
    ZooSystem::Install();
}
