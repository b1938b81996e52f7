#pragma once

// The zoo: animals that eat, grow and rest in a pack, and the land that opens for them.
void InstallZoo();
