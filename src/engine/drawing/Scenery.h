#pragma once
#include "engine/drawing/Raster.h"

// Pictures of the world that fill whatever size they are given.

// One cloud of the fog, in one of three shapes. Those at the fog's edge are shaded; of those that have others before
// them only the upper part is painted, as nothing else is seen; thin ones let the land through.
enum class CloudPlace { Edge, Inside, Behind, Thin };
// Over land that sleeps, over land that is sold, on the islands of events; what covers another one; and over the zoo,
// where thin ones hide little of what waits below; on the islands where it is night.
enum class CloudKind { Sleepy, Golden, Rosy, Dusky, Hazy, Moonlit };
void PaintCloud(Raster& on, int shape, CloudPlace place, CloudKind kind = CloudKind::Sleepy);
// The ground of a cell, as wide and high as the picture. Some of its corners are round: the first one lies below, the
// others follow against the clock.
void PaintTile(Raster& on, int roundCorners, Colour colour);
// A small crest on the sea.
void PaintWave(Raster& on);
// Warm light from the upper left, a cool shade towards the corners: one of so many strips of the screen, from the top.
void PaintDaylight(Raster& on, int strip, int strips);
