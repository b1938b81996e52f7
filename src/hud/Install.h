#pragma once

// What lies over the board in every area.
void InstallHud();
