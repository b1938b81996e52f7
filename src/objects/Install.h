#pragma once

// What things on the board can do.
void InstallObjects();
