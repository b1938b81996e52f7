#pragma once

// The areas of the game, and how they are saved.
void InstallLevels();
