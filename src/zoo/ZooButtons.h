#pragma once

// What the zoo hangs on the main screen: its level, the thanks of those who were fed, the food, the house for animals
// that find no room on the land, and the exchange.
void InstallZooButtons();
