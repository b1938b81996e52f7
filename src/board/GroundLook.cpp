/*
 * Reads one row of the sheet of ground colours into a GroundLook. Colours are written as # and six
 * hex digits; a missing cell leaves the default in place, and a malformed one throws BadRow, which
 * can happen after earlier fields were already set.
 */
#include "board/GroundLook.h"

namespace {
std::uint32_t ToColour(std::string_view text) {
    std::uint32_t colour = 0;
    const char* end = text.data() + text.size();
    // The end pointer is compared because from_chars stops quietly at the first bad digit:
    // "#12G456" would otherwise pass as 0x12.
    if (text.size() != 7 || text[0] != '#' || std::from_chars(text.data() + 1, end, colour, 16).ptr != end)
        throw BadRow("\"" + std::string(text) + "\" is no colour");
    return colour;
}
} // namespace

void GroundLook::Read(const SheetRow& cell) {
    cell("prefab", prefab);
    const auto read = [&](const char* column, std::uint32_t& to) {
        if (cell.Has(column)) to = ToColour(cell.GetString(column));
    };
    read("light", colours.light);
    read("mid", colours.mid);
    read("dark", colours.dark);
    read("rim", colours.rim);
    read("turf", colours.turf);
    read("waterDeep", colours.waterDeep);
    read("waterShallow", colours.waterShallow);
    cell("asleep", colours.asleep);
    read("fence", colours.fence);
    read("pads", colours.pads);
    read("padFlowers", colours.padFlowers);
    if (cell.Has("shadow")) {
        const std::string text = cell.GetString("shadow");
        ToColour(text); // or it is none
        shadow = Colour::Hex(text);
    }
    if (cell.Has("clouds")) {
        if (cell.GetString("clouds") != "Moonlit") throw BadRow("clouds are \"Moonlit\", or not named");
        clouds = CloudKind::Moonlit;
    }
    const auto readAll = [&](const char* column, std::array<std::uint32_t, 3>& to) {
        std::vector<std::string> list;
        cell(column, list);
        // A list of two sets the first two and leaves the third at its default; a fourth entry is
        // ignored unread.
        for (std::size_t i = 0; i < std::min(list.size(), to.size()); ++i) to[i] = ToColour(list[i]);
    };
    readAll("earth", colours.earth);
    readAll("petals", colours.petals);
}
