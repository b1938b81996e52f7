#pragma once

// What is sold in the game, for gems or for money.
void InstallPurchases();
