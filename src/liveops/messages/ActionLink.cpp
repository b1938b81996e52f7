/*
 * Cuts a link into its target and its named values, which are then asked for by name; the texts
 * are taken as they stand, with nothing decoded.
 */
#include "liveops/messages/ActionLink.h"
#include "engine/Text.h"
#include <set>
#include <stdexcept>

ActionLink::ActionLink(std::string_view text) {
    constexpr std::string_view mark = "://";
    const std::size_t scheme = text.find(mark), question = std::min(text.find('?'), text.size());
    if (scheme < question) target = text.substr(scheme + mark.size(), question - scheme - mark.size());
    if (question == text.size()) return;
    for (const std::string_view piece : Text::Split(text.substr(question + 1), '&')) {
        const std::size_t equals = piece.find('=');
        // Pieces without "=" or without a name are dropped.
        if (equals != piece.npos && equals > 0) pairs.emplace_back(piece.substr(0, equals), piece.substr(equals + 1));
    }
}
std::string ActionLink::operator[](std::string_view name) const {
    const auto found = std::ranges::find(pairs, name, &Pair::first);
    return found == pairs.end() ? "" : found->second;
}
void ActionLink::DemandEachOnce() const {
    std::set<std::string_view> names;
    for (const auto& [name, value] : pairs)
        if (!names.insert(name).second) throw std::invalid_argument("it says " + name + " twice");
}
