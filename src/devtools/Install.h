#pragma once

// What whoever makes or tests the game sees besides playing.
void InstallDevTools();
