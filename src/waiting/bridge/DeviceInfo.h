#pragma once
#include <string>

// For servers that want to know the device; nothing uses it yet.
//
// The hardware address of the first network interface that has one, in digits alone: "0A1B2C3D4E5F". Empty without.
std::string GetMacAddress();
