#pragma once

// The board: enters what the tables below it ask of it.
void InstallBoard();
