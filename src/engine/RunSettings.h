#pragma once
#include "engine/Run.h"
#include <cstdint>
#include <filesystem>
#include <string>

// What a run starts with: where the player's things are kept, what is played, and whether anybody looks.
// The shell fills it in before anything else is made.
struct RunSettings : Singleton<RunSettings> {
    // Everything that is kept for the player. Empty: nothing may be written, and nothing is there to be read.
    std::filesystem::path profile;
    // Sheets, maps, texts, recipes of art and sound.
    std::filesystem::path content = FindContent();
    // Of the device, as "de_AT"; empty: nobody knows.
    std::string language;
    // The area in which it begins; empty: where the player was.
    std::string level;
    bool headless = true;
    // Puts up the tools of those who make and test the game. Only their own programs are linked with them.
    void (*tools)() = nullptr;
    bool developer = false; // and opens their doors
    // Quests and areas tell their stories. Without them everything goes on undisturbed, and quests pay at once.
    bool stories = true;
    std::uint64_t seed = 1;
    int width = 1280, height = 720;

    // The folder "content" beside the program, or beside a folder that it lies in.
    static std::filesystem::path FindContent();
};
