#pragma once

// Coins, gems, morning light and energy lie on the board until they are tapped.
void InstallCurrencyPieces();
