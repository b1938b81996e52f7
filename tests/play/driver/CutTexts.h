#pragma once
#include "engine/Pch.h"

// Texts on the screen of which a part is missing, that are too small to be read, or in which a word is torn apart, with
// their widgets.
std::vector<std::string> CutTexts();
