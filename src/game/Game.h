#pragma once
#include <string>

enum class GameStateID : int { None, Loading, LoadingLevel, InLevel };

// What everybody asks of the game: which area this is, and whether it runs.
class Game {
public:
    static GameStateID State();
    // "Level_Home"; empty before the first one.
    static const std::string& CurrentLevelID();
    static bool InAHomeArea();
    static bool InAnEventArea();
    static bool InAnNpcEventArea();
    static bool InAnZooArea();
    // Whether the world stands still: an ad, a journey, a panel that asks for it.
    static bool IsSimulationPaused();
};
