#pragma once
#include <string>

// The hardware address of the first network interface that has one, in digits alone: "0A1B2C3D4E5F". Empty without.
std::string GetMacAddress();
