#pragma once

// The land that a neighbour sells on his island, for as long as his event lasts.
void InstallEventLand();
