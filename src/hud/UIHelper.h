#pragma once
#include "engine/Pch.h"
#include "engine/Ref.h"

class DrawnObject;

// What panels and lessons ask of the board and of the main screen.
namespace UIHelper {
// The nearest thing to the middle of the screen that the test takes; one that a castle hides only if there is no other.
// Nothing below fog is found.
Ref<DrawnObject> FindDrawnObjectByCondition(const std::function<bool(const DrawnObject&)>& test);

// ---- Nothing uses these yet

// One line over the board, below the counters: until CloseShowText, or for some seconds. It breathes.
void ShowText(const std::string& text, float seconds = 0);
void CloseShowText();
// The same at a quicker pace, for what goes on at the board. Told again, it just stays.
void ShowTopMatchText(const std::string& text);
void HideTopMatchText();
} // namespace UIHelper
