/*
 * Turns the name of a fog group into its number and back over one table of series. A row's numbers
 * have no gaps, so a letter's distance from A is added to the row's first number.
 */
#include "foundation/FogGroupID.h"
#include "foundation/Convert.h"

namespace {
// The groups of a series differ by one letter, which stands between the two parts of the name.
struct Series {
    std::string_view before, after;
    FogGroupID first, last;
};
constexpr Series all[]{{"", "", FogGroupID::A, FogGroupID::Z},
                       {"", "2", FogGroupID::A2, FogGroupID::Z2},
                       {"", "3", FogGroupID::A3, FogGroupID::Z3},
                       {"", "4", FogGroupID::A4, FogGroupID::Z4},
                       {"", "5", FogGroupID::A5, FogGroupID::Z5},
                       {"", "6", FogGroupID::A6, FogGroupID::Z6},
                       {"Key_", "", FogGroupID::Key_A, FogGroupID::Key_O}};
} // namespace

FogGroupID ToFogGroupID(std::string_view name) {
    for (const Series& series : all) {
        if (name.size() != series.before.size() + 1 + series.after.size()) continue;
        if (!name.starts_with(series.before) || !name.ends_with(series.after)) continue;
        // The length check above makes sure that this letter exists. "C4" fits the row with "4"
        // behind: C is 2, so 94 + 2 gives 96. "Key_P" gives 15, past the 14 of Key_O, and ends as
        // NONE.
        const int letter = name[series.before.size()] - 'A';
        if (letter >= 0 && letter <= int(series.last) - int(series.first))
            return FogGroupID(int(series.first) + letter);
    }
    // An empty name and "NONE" both mean no group, so they aren't reported.
    if (!name.empty() && name != "NONE") ConvertExtensions::ReportEnum(name, "FogGroupID");
    return FogGroupID::NONE;
}

std::string NameOf(FogGroupID group) {
    for (const Series& series : all)
        if (group >= series.first && group <= series.last)
            return std::string(series.before) + char('A' + int(group) - int(series.first)) + std::string(series.after);
    return "NONE";
}
