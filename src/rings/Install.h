#pragma once

// The ring puzzles.
void InstallRings();
