#pragma once
#include <string>

// Who has called this, and who has called him, a line each, the nearest first: for reports of errors.
std::string GetStackTrace();
