#pragma once
#include "ui/Parts.h"

// The developers' page that shows every part of the look, to be held against others.
void BuildPartsPage(Panel& container, Rect room);
