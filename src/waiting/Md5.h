#pragma once
#include <string>
#include <string_view>

// For servers that ask for such a sum; nothing uses it yet.
//
// The MD5 sum of a text in 32 upper-case digits; nothing that must be safe rests on it.
std::string CalculateMD5Hash(std::string_view text);
