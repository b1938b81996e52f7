/*
 * Keeps a list of keys with their homes, which List fills and both Find and Check go through.
 */
#include "bridge/StoredKeys.h"
#include "engine/Text.h"
#include <algorithm>
#include <stdexcept>

void StoredKeys::List(Home home, std::string_view keys) {
    for (const std::string_view key : Text::Split(keys, ' ')) all->emplace_back(key, home);
}
std::optional<StoredKeys::Home> StoredKeys::Find(std::string_view key) {
    // The first row that fits decides, so an exact key must be listed before a pattern that covers
    // it with another home.
    const auto row = std::ranges::find_if(*all, [key](const auto& listed) {
        const std::string_view name = listed.first;
        return name.ends_with('*') ? key.starts_with(name.substr(0, name.size() - 1)) : key == name;
    });
    return row == all->end() ? std::nullopt : std::optional(row->second);
}
void StoredKeys::Check(std::string_view key) {
    const bool isGame = !all->empty(); // else somebody tries the store alone
    if (isGame && !Find(key)) throw std::logic_error("saved values: nobody lists " + std::string(key));
}
