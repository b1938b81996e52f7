#pragma once
#include "play/driver/GamePlay.h"

// Playing written as texts, a step a line: "drag-cell 24 6 25 6".
class Script {
public:
    // Does one step and returns what it finds. What can't be done, or isn't as expected, is thrown.
    // Empty lines, and lines that begin with "#", do nothing.
    std::string Do(const std::string& line);
    // Every step with what it does.
    static std::string Help();

private:
    void GoOnWith(const std::string& folder);
    void BeginIn(const std::string& folder, std::uint64_t seed, const std::string& place);
    void PlayIn(const std::string& folder, std::uint64_t seed, const std::string& place, bool isFresh);
    std::unique_ptr<GamePlay> play;
};
