#include "liveops/Install.h"

void InstallLiveOps() {}
