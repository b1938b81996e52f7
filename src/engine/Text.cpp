/*
 * Small helpers for text and numbers that don't depend on the locale. Both ways of reading numbers
 * start with TrimNumber, and both forms of Of share Shortest. Trim, Split and TrimNumber return
 * views into the text they are given, so that text must outlive them.
 */
#include "engine/Text.h"
#include <algorithm>
#include <cmath>

namespace {
bool Blank(char c) {
    return c == ' ' || (c >= '\t' && c <= '\r');
}
char LowerLetter(char c) {
    // Bytes outside A to Z stay as they are, so UTF-8 letters keep their bytes.
    return c >= 'A' && c <= 'Z' ? char(c + 32) : c;
}
template <class T> std::string Shortest(T number) {
    if (!std::isfinite(number)) return "0";
    // Without an exponent a double can take more than 300 characters; 400 hold the longest.
    char digits[400];
    return {digits, std::to_chars(digits, digits + sizeof digits, number, std::chars_format::fixed).ptr};
}
} // namespace

std::string_view Text::Trim(std::string_view text) {
    while (!text.empty() && Blank(text.front())) text.remove_prefix(1);
    while (!text.empty() && Blank(text.back())) text.remove_suffix(1);
    return text;
}

std::string Text::Lower(std::string_view text) {
    std::string lower(text);
    std::ranges::transform(lower, lower.begin(), LowerLetter);
    return lower;
}

bool Text::SameLetters(std::string_view a, std::string_view b) {
    return std::ranges::equal(a, b, {}, LowerLetter, LowerLetter);
}

std::vector<std::string_view> Text::Split(std::string_view text, char mark) {
    std::vector<std::string_view> parts;
    parts.reserve(std::size_t(std::ranges::count(text, mark)) + 1);
    for (std::size_t at; (at = text.find(mark)) != text.npos; text.remove_prefix(at + 1))
        parts.push_back(text.substr(0, at));
    parts.push_back(text);
    return parts;
}

std::string Text::Replace(std::string text, std::string_view what, std::string_view by) {
    // The search goes on behind what was put in, so replacing "a" by "aa" comes to an end. An
    // empty text to look for changes nothing.
    for (std::size_t at = 0; !what.empty() && (at = text.find(what, at)) != text.npos; at += by.size())
        text.replace(at, what.size(), by);
    return text;
}

std::string_view Text::TrimNumber(std::string_view text) {
    text = Trim(text);
    // "+-5" keeps its plus, so that from_chars refuses it instead of reading -5.
    if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
    return text;
}

template <class T> std::optional<T> Text::ToDecimal(std::string_view text) {
    text = TrimNumber(text);
    std::string grouped;
    if (const auto comma = text.find(','); comma != text.npos) {
        const auto point = std::min(text.find('.'), text.size());
        // No comma may lead or follow the point. "1,000.5" is split at the point, loses its comma
        // and becomes "1000.5".
        if (comma == 0 || text.find(',', point) != text.npos) return {};
        grouped = text.substr(0, point);
        std::erase(grouped, ',');
        grouped += text.substr(point);
        text = grouped;
    }
    const auto begin = text.find_first_not_of('-');
    // Words for numbers without end are no numbers here.
    if (begin == text.npos || !(text[begin] == '.' || (text[begin] >= '0' && text[begin] <= '9'))) return {};
    T value = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    // Something left over, as in "5kg", counts as failure just like a number out of range.
    if (error != std::errc() || end != text.data() + text.size()) return {};
    return value;
}
// The body is in this file, so only the types named here can be linked.
template std::optional<float> Text::ToDecimal(std::string_view text);
template std::optional<double> Text::ToDecimal(std::string_view text);

bool Text::IsTrue(std::string_view text) {
    return text == "1" || SameLetters(text, "x") || SameLetters(text, "t") || SameLetters(text, "true");
}

std::string Text::Of(double number) {
    return Shortest(number);
}
std::string Text::Of(float number) {
    return Shortest(number);
}

std::string Text::FormatWithCommas(std::int64_t number) {
    std::string text = std::to_string(number);
    const std::size_t sign = number < 0;
    // Goes from the end in threes and stops before the sign: -123456 becomes "-123,456", not
    // "-,123,456".
    for (std::size_t at = text.size(); at > sign + 3;) text.insert(at -= 3, ",");
    return text;
}
std::string Text::TruncateFloatString(std::string text, int places) {
    if (text.find('.') == text.npos) text += '.';
    // The resize cuts or fills up: with two places, "3.14159" becomes "3.14" and "3" becomes
    // "3.00". The places must not be negative.
    text.resize(text.find('.') + 1 + std::size_t(places), '0');
    return text;
}
