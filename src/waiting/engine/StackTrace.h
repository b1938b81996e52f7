#pragma once
#include <string>

// For reports of errors; nothing uses it yet.
//
// Who has called this, and who has called him, a line each, the nearest first.
std::string GetStackTrace();
