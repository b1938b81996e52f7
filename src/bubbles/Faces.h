#pragma once
#include "engine/Space.h"

class DrawnObject;

// The neighbours and helpers who stand on the board: what hangs over it leaves their faces free, if it can.
namespace Faces {
// Whether something there would lie on one. But: whom it belongs to, and who is clear of it.
bool IsOnOne(WorldPoint at, Vec2 half, const DrawnObject* but = nullptr);
} // namespace Faces
