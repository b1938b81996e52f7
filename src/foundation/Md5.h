#pragma once
#include <string>
#include <string_view>

// The MD5 sum of a text in 32 upper-case digits: a short name for a long one, and for servers that ask for it. Nothing
// that must be safe rests on it.
std::string CalculateMD5Hash(std::string_view text);
