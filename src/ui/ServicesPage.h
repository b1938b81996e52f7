#pragma once
#include "ui/PopupUIBase.h"

// For testers: how the device's services behave, some things to ask of them, and what they say. A message can be typed
// in as the services would send it: "onGameMessage promote|...".
void BuildServicesPage(Panel& container, Rect room);
