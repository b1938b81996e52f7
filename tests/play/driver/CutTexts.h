#pragma once
#include "engine/Pch.h"

// Texts on the screen of which a part is missing, or that are too small to be read, with their widgets.
std::vector<std::string> CutTexts();
