#pragma once
#include "ui/PopupUIBase.h"

// For whoever writes the words: the languages, how durations read, and every button with its text.
void BuildWordsPage(Panel& container, Rect room);
