#pragma once
#include "engine/drawing/Painter.h"
#include "engine/drawing/Raster.h"
#include <functional>

// What is made from finished pictures.

// Recoloured, glowing, locked, or only an outline.
Raster WithLook(Raster picture, const Tint& tint);
// The picture's outline laid flat on the ground, away from the light, and a dark patch at its foot. Twice as wide and
// a quarter higher than the picture, which stands in the upper left corner.
Bitmap GroundShadow(const Raster& picture, Colour colour);
constexpr Colour GrassShadow{0.14f, 0.325f, 0.11f};
// A scene that lies behind a panel: blurred, and under a veil. The work has many parts, that may be done at once.
using ShareWork = std::function<void(std::size_t count, const std::function<void(std::size_t)>& part)>;
Bitmap BehindPanel(const Bitmap& scene, Colour veil, const ShareWork& share);
