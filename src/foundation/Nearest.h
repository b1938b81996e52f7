/*
 * Finds the name with the smallest edit distance to the one meant, counting letters added, left
 * out or exchanged.
 */
#pragma once
#include <algorithm>
#include <numeric>
#include <string>
#include <string_view>
#include <vector>

// For who misspelt a name: the one that takes the fewest letters to change.
inline std::string Nearest(std::string_view meant, const std::vector<std::string>& names) {
    const auto distance = [meant](std::string_view name) {
        std::vector<std::size_t> row(name.size() + 1);
        std::iota(row.begin(), row.end(), std::size_t(0));
        for (std::size_t i = 1; i <= meant.size(); ++i) {
            // One row stands for the whole table, so corner saves the diagonal value before it is
            // overwritten.
            std::size_t corner = std::exchange(row[0], i);
            for (std::size_t j = 1; j <= name.size(); ++j) {
                const std::size_t change = corner + (meant[i - 1] != name[j - 1]);
                corner = row[j];
                row[j] = std::min({row[j] + 1, row[j - 1] + 1, change});
            }
        }
        return row.back();
    };
    // Of equally near names the first wins; an empty list gives an empty text.
    const auto best = std::ranges::min_element(names, {}, distance);
    return best == names.end() ? "" : *best;
}
