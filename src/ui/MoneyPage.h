#pragma once
#include "engine/widgets/Rect.h"

class Panel;

// Testers earn, pay and are given things. What found no room on the board is listed at the foot.
void BuildMoneyPage(Panel& container, Rect room);
// Opens so many chests of each kind, and holds what came out against what their rows say.
void BuildChestsPage(Panel& container, Rect room);
