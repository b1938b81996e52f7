#pragma once
#include <string>
#include <vector>

// The program around the game: the words it is started with, its window, and the runs in it, one after the other.
class Shell {
public:
    // The exit code. With tools it is the program of those who make and test the game.
    static int Main(const std::vector<std::string>& words, void (*tools)() = nullptr);
};
