#include "energy_ads/Install.h"

void InstallEnergyAds() {}
