#pragma once
#include <cstdint>
#include <string>

// Numbers as the player's language writes them.
namespace NumberText {
// "12,480"; "12.480" in German.
std::string Whole(std::int64_t number);
// "12%"; "%12" in Turkish.
std::string Percent(int share);
// Of hundredths of a per cent: "12.50%"; "12,50 %" in French.
std::string PercentExact(int hundredths);
// "2x", "1.75x"; "1,75x" in German. No more than two decimals.
std::string Times(double number);
} // namespace NumberText
