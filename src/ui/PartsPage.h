#pragma once
#include "ui/Parts.h"

// The developers' pages that show all parts of the look, to be held against others: one by one, and as they stand
// together in a shop.
void BuildPartsPage(Panel& container, Rect room);
void BuildShopPage(Panel& container, Rect room);
