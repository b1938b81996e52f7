/*
 * Reads ranges from text cells, draws random numbers from them and writes them out. The float and
 * the whole-number range share two templates and differ in the reader they hand over.
 */
#include "foundation/Range.h"
#include "engine/Random.h"
#include "foundation/Convert.h"

namespace {
template <class Range, class Read> void ReadCell(Range& range, std::string_view cell, Read read) {
    const auto parts = Text::Split(cell, ',');
    // More than two parts leave the range at 0 to 0. With one part, front and back are the same,
    // so "3" gives 3 to 3.
    if (parts.size() > 2) return;
    range.Min = read(parts.front(), 0);
    range.Max = read(parts.back(), 0);
}
template <class Read> bool Reads(std::string_view cell, Read read) {
    const auto parts = Text::Split(cell, ',');
    // Stricter than ReadCell: one part that is no number makes the answer false.
    return parts.size() <= 2 && std::ranges::all_of(parts, [&](auto part) { return read(part).has_value(); });
}
} // namespace

RangeF::RangeF(std::string_view cell) {
    ReadCell(*this, cell, ConvertExtensions::Float);
}
bool RangeF::CanRead(std::string_view cell) {
    return Reads(cell, Text::ToDecimal<float>);
}
float RangeF::Random() const {
    return ::Random::Play().Range(Min, Max);
}
std::string RangeF::ToString() const {
    return "RangeF: (" + Text::Of(Min) + ", " + Text::Of(Max) + ")";
}

RangeI::RangeI(std::string_view cell) {
    ReadCell(*this, cell, ConvertExtensions::Int);
}
bool RangeI::CanRead(std::string_view cell) {
    return Reads(cell, Text::ToWhole<int>);
}
int RangeI::Random() const {
    // A range with Min above Max gives Max without a draw.
    return Min > Max ? Max : ::Random::Play().Range(Min, Max);
}
std::string RangeI::ToString() const {
    return "RangeI: [" + Text::Of(Min) + ", " + Text::Of(Max) + "]";
}
std::string RangeI::ToReadableString() const {
    return Min == Max ? Text::Of(Min) : Text::Of(Min) + "-" + Text::Of(Max);
}
