#pragma once
#include "ui/PopupUIBase.h"

// For whoever makes the sounds: every effect at a tap, every track, and what is done to the music.
void BuildSoundPage(Panel& container, Rect room);
