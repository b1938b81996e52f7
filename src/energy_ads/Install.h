#pragma once

// Energy for waiting, coins and films, and all that films give.
void InstallEnergyAds();
