#pragma once
#include <string>

// A name that nobody else will ever get, whatever the run's seed: "0f8fad5b-d9cb-469f-a165-70867728950e".
std::string NewGuid();
constexpr std::size_t GuidLength = 36;
