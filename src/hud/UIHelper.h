#pragma once
#include "engine/Pch.h"
#include "engine/Ref.h"

class DrawnObject;

// What panels and lessons ask of the board and of the main screen.
namespace UIHelper {
// The nearest thing to the middle of the screen that the test takes. Nothing below fog is found.
Ref<DrawnObject> FindDrawnObjectByCondition(const std::function<bool(const DrawnObject&)>& test);
// So little is left of a wait that one gem ends it.
constexpr bool CanUseOneGemToSkip(int secondsLeft) {
    return secondsLeft > 30 && secondsLeft <= 60;
}
// One line over the board, below the counters: until CloseShowText, or for some seconds. It breathes.
void ShowText(const std::string& text, float seconds = 0);
// The same at a quicker pace, for what goes on at the board. Told again, it just stays.
void ShowTopMatchText(const std::string& text);
void CloseShowText();
} // namespace UIHelper
