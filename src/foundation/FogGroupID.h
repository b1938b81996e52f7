#pragma once
#include <cstdint>
#include <string>
#include <string_view>

// The parts that an area's fog is cleared in. Six alphabets and the groups that open with a key; a cell's group is
// saved as one byte.
enum class FogGroupID : std::uint8_t {
    NONE = 0,
    A = 1,
    Z = 26,
    A2 = 27,
    Z2 = 52,
    A3 = 53,
    Z3 = 78,
    Key_A = 79,
    Key_O = 93,
    A4 = 94,
    F4 = 99,
    Z4 = 119,
    A5 = 120,
    Z5 = 145,
    A6 = 146,
    Z6 = 171
};

// By name: "C", "C4", "Key_C". Anything else gives NONE, and a line in the log.
FogGroupID ToFogGroupID(std::string_view name);
// Its name; "NONE" for none.
std::string NameOf(FogGroupID group);
