/*
 * Finds testers' commands, states and places by name and runs or unfolds them. A command's variant
 * decides which argument it accepts, and Run picks the matching call or throws with a reason.
 * States are functions, so their values are worked out when somebody asks.
 */
#include "foundation/DevTools.h"
#include "engine/Text.h"
#include "foundation/Nearest.h"

namespace {
const Registry<std::function<Json()>> state{"testers' state"};
}

void DevTools::Run(std::string_view line) {
    line = Text::Trim(line);
    // Without a blank, find gives npos and the whole line is the name.
    const std::string_view name = line.substr(0, line.find(' '));
    const std::string rest(Text::Trim(line.substr(name.size())));
    const auto found =
        std::ranges::find_if(commands, [&](const auto& command) { return Text::SameLetters(command.first, name); });
    if (found == commands.end()) {
        std::vector<std::string> names;
        for (const auto& [known, command] : commands) names.push_back(known);
        throw std::invalid_argument("there is no command \"" + std::string(name) + "\"; the nearest is \"" +
                                    Nearest(name, names) + "\"");
    }

    const auto& call = found->second.call;
    const auto number = Text::ToWhole<int>(rest);
    // Each kind accepts only a fitting rest: a command that takes nothing refuses any argument,
    // and one for a number refuses other text.
    if (const auto* takesNothing = std::get_if<0>(&call); takesNothing && rest.empty()) return (*takesNothing)();
    if (const auto* takesNumber = std::get_if<1>(&call); takesNumber && number) return (*takesNumber)(*number);
    if (const auto* takesText = std::get_if<2>(&call); takesText && !rest.empty()) return (*takesText)(rest);
    if (const auto* takesBoth = std::get_if<3>(&call)) {
        // Splits at the last blank, so the text may hold blanks itself: "level 12 30" gives "level
        // 12" and 30. Without a blank, min turns npos into the length and the text part isn't
        // split off.
        const std::size_t end = std::min(rest.rfind(' '), rest.size());
        const auto last = Text::ToWhole<int>(std::string_view(rest).substr(end));
        if (last && end > 0) return (*takesBoth)(std::string(Text::Trim(std::string_view(rest).substr(0, end))), *last);
    }
    throw std::invalid_argument("\"" + rest + "\" can't be used for " + found->first);
}

void DevTools::AddState(std::string name, std::function<Json()> tell) {
    state.Enter(std::move(name), std::move(tell));
}
Json DevTools::State() {
    Json::Object all;
    for (const auto& [name, tell] : state) all.emplace_back(name, tell());
    return all;
}
Json DevTools::State(std::string_view member) {
    const auto* tell = state.Find(member);
    // An unknown member gives an empty Json instead of throwing.
    return tell ? (*tell)() : Json();
}

// Steps that name a place are replaced by that place's own way, in order. If "home" is A, B, then
// "home", "level 12" becomes A, B, "level 12". A place must not lie on its own way, or the
// recursion has no end.
std::vector<std::string> DevTools::WayTo(std::string_view place) {
    const Place* found = places.Find(place);
    if (!found) throw std::invalid_argument("there is no place \"" + std::string(place) + "\"");
    std::vector<std::string> way;
    for (const std::string& step : found->way)
        if (places.Find(step))
            std::ranges::copy(WayTo(step), std::back_inserter(way));
        else
            way.push_back(step);
    return way;
}
