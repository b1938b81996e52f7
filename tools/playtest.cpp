#include "play/driver/Script.h"
#include <fstream>
#include <iostream>

// Plays the game by steps from a file, or from the standard input; stops at the first that fails.
int main(int count, char** words) {
    const std::string file = count == 2 ? words[1] : "";
    if (file.empty() || file == "--help") {
        std::cout << "playtest FILE, or - for the standard input. A step a line:\n\n" << Script::Help();
        return file.empty() ? 2 : 0;
    }
    std::ifstream opened(file);
    std::istream& steps = file == "-" ? std::cin : opened;
    if (!steps) {
        std::cerr << file << " can't be read\n";
        return 1;
    }
    Script script;
    std::string line;
    for (int number = 1; std::getline(steps, line); ++number) {
        try {
            const std::string found = script.Do(line);
            if (!found.empty()) std::cout << found << std::endl;
        } catch (const std::exception& error) {
            std::cerr << "line " << number << ", " << line << ": " << error.what() << "\n";
            return 1;
        }
    }
    return 0;
}
