#pragma once

// The fog over land that the player hasn't opened yet.
void InstallFog();
