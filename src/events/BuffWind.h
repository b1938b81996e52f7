#pragma once

// While their buffs last, the wind brings energy, and sacks full of seeds, to the garden.
void InstallBuffWind();
