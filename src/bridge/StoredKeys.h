#pragma once
#include "engine/Run.h"
#include <optional>
#include <string_view>

// Where each value belongs that LocalStore keeps. game/Boot.cpp lists all of them by their keys, so what goes online
// with a garden is just what makes room when another garden comes.
struct StoredKeys {
    enum class Home : std::uint8_t {
        Garden,  // whoever plays it has it, on whichever device
        Account, // what he bought and watched: that has a record of its own online
        Device   // it stays here, whatever is played, and nobody else gets it
    };
    // Keys with a blank between them; "Tutor_*" stands for all that begin so.
    static void List(Home home, std::string_view keys);
    // None for one that nobody has listed.
    static std::optional<Home> Find(std::string_view key);
    // So does what only another version of the game knows.
    static bool GoesWithGarden(std::string_view key) { return Find(key).value_or(Home::Garden) == Home::Garden; }
    // Throws for a key that nobody has listed: its value would be with the wrong player one day.
    static void Check(std::string_view key);

private:
    inline static const PerRun<std::vector<std::pair<std::string, Home>>> all;
};
