#pragma once
#include "engine/Pch.h"
#include "engine/Ref.h"

class DrawnObject;

// What panels and lessons ask of the board and of the main screen.
namespace UIHelper {
// The nearest thing to the middle of the screen that the test takes; one that a castle hides only if there is no other.
// Nothing below fog is found.
Ref<DrawnObject> FindDrawnObjectByCondition(const std::function<bool(const DrawnObject&)>& test);
} // namespace UIHelper
