#pragma once
#include "ui/PopupUIBase.h"

// For testers: the values that the server tunes. What is written here counts from the next start on; an empty line
// brings the server's own back.
void BuildRemotePage(Panel& container, Rect room);
