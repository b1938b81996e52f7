#pragma once
#include <string>
#include <string_view>
#include <vector>

// What a message wants of the game: "hollowby://event?type=news&from=NPC_A".
struct ActionLink {
    using Pair = std::pair<std::string, std::string>; // the value is all behind the first "="
    std::string target;                               // "event"
    std::vector<Pair> pairs;

    explicit ActionLink(std::string_view text);
    // Empty when it isn't there.
    std::string operator[](std::string_view name) const;
    // Throws when one stands there twice: nobody can say which one counts.
    void DemandEachOnce() const;
};
