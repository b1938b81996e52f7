#pragma once
#include "engine/drawing/Raster.h"

struct BoxStyle;

// How far a box's shadow reaches beyond it, and how far its corners and lines reach inside.
int BoxMargin(const BoxStyle& style);
int BoxEdge(const BoxStyle& style);
// The box of that size, with the margin around it.
Raster PaintBox(const BoxStyle& style, int width, int height);
