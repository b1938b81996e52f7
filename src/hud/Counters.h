#pragma once

// What stands in the upper corners of the main screen: the level, money, energy, workers, the player's picture.
void AddCounters();
