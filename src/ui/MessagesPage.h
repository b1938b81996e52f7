#pragma once
#include "ui/Parts.h"

// A developers' page that shows every short message of the game, each by its own button.
void BuildMessagesPage(Panel& container, Rect room);
