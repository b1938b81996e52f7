#pragma once
#include "ui/PopupUIBase.h"

// For testers: what each clock says, when energy comes back, and whether the game is saved.
void BuildTimePage(Panel& container, Rect room);
