#pragma once
#include "ui/Parts.h"

// A page for whoever makes the content: every chain with its things, as the game has read them.
void BuildChainsPage(Panel& container, Rect room);
