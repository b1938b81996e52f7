#pragma once

// Saving and loading, and the player himself.
void InstallPersistence();
