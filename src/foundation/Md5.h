#pragma once
#include <string>
#include <string_view>

// The MD5 sum of a text in 32 upper-case digits, for servers that ask for it; nothing that must be safe rests on it.
std::string CalculateMD5Hash(std::string_view text);
