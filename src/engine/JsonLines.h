#pragma once
#include "engine/Json.h"

// For people who read it: each item and member in a line of its own, moved in by 4 blanks.
std::string WriteLines(const Json& json);
