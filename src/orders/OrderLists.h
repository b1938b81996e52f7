#pragma once
#include "ui/Parts.h"

// The order board's other pages.
namespace OrderLists {
// All that the neighbours ever ask for, by seasons: first what they may ask for now, then what others bring.
void ShowRecipes(Panel& page, const Rect& room);
// The goods in the warehouse.
void ShowLarder(Panel& page, const Rect& room);
} // namespace OrderLists
