#pragma once
#include "engine/Hook.h"
#include <string>
#include <vector>

// What the device's services show over the game: a film, the store, a sign-in, a page to read.
struct ServiceQuestion {
    enum class Kind : std::uint8_t { Film, Store, Account, Page };
    Kind kind = Kind::Page;
    std::string title, text, picture;
    std::vector<std::string> choices; // the last one is also what closing means
    float patience = 0;               // seconds until the player may choose
    std::function<void(int choice)> answer;
};

// The user interface, which lies above, asks the player. Without one the first choice is taken.
inline const Hook<void(const ServiceQuestion&)> AskPlayer{[](const ServiceQuestion& question) { question.answer(0); }};
// Something is on its way, or has come.
inline const Hook<void(bool)> ShowWaiting{[](bool) {}};
