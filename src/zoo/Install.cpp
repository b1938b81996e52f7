#include "zoo/Install.h"
#include "zoo/ZooSystem.h"

void InstallZoo() {
    ZooSystem::Install();
}
