#pragma once
#include "engine/drawing/Art.h"

class Canvas;

// What wind and light do to the pictures that stand in the world, as their recipes have it. It follows from the time
// and the place alone, so nothing has to be kept for it, and what isn't drawn costs nothing.
namespace Weather {
// How hard it blows there, from 0 to 1. Gusts travel over the land, and between them it is calm.
float Wind(WorldPoint at);
// Smoke out of its chimney, and light on its water: of a picture with its middle there.
void Draw(Canvas& canvas, const Recipe& recipe, WorldPoint middle, float size);
} // namespace Weather
