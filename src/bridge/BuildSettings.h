#pragma once
#include <string>

// What whoever builds the game for players decides: addresses of servers, and where players turn to. It stands in
// content/build.json. There is no place for secrets: all that is shipped can be read.
class BuildSettings {
public:
    static std::string Get(const std::string& name); // "feedback_address"; empty: this build has none
};
