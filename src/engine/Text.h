#pragma once
#include <charconv>
#include <concepts>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Texts taken apart and put together, and the one form of numbers in files: "." before the fraction.
namespace Text {
// For unordered maps that are asked with any kind of text, beside std::equal_to<>.
struct Hash : std::hash<std::string_view> {
    using is_transparent = void;
};
std::string_view Trim(std::string_view text);
std::string Lower(std::string_view text); // letters A to Z
bool SameLetters(std::string_view a, std::string_view b);
// Empty parts count; a text without the mark is one part.
std::vector<std::string_view> Split(std::string_view text, char mark);
std::string Replace(std::string text, std::string_view what, std::string_view by);

// Without blanks and a leading "+".
std::string_view TrimNumber(std::string_view text);
// Blanks around it and one sign, then digits alone. None for anything else, or when it doesn't fit.
template <class T> std::optional<T> ToWhole(std::string_view text) {
    text = TrimNumber(text);
    T value{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (text.empty() || error != std::errc() || end != text.data() + text.size()) return {};
    return value;
}
// With "," between the digits before the point, a fraction, an exponent: "1,000.5". For double and float; none for what
// is too large for it.
template <class T = double> std::optional<T> ToDecimal(std::string_view text);
// "x", "true", "t" and "1", however written. Nothing else is.
bool IsTrue(std::string_view text);

inline std::string Of(std::string_view text) {
    return std::string(text);
}
template <std::integral T> std::string Of(T number) {
    if constexpr (std::same_as<T, bool>)
        return number ? "True" : "False";
    else
        return std::to_string(number);
}
// As short as it can be read back, without an exponent; 3, not 3.0.
std::string Of(double number);
std::string Of(float number);
std::string FormatWithCommas(std::int64_t number); // "1,234,567"
// A decimal number with exactly so many places, cut and not rounded: "3.14".
std::string TruncateFloatString(std::string text, int places);
} // namespace Text
