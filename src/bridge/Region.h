#pragma once
#include "engine/Pch.h"

// Whether the game is played in China, where other servers and rules hold.
class ServerlessConnect {
public:
    static bool IsCN();
    // A server knows better than the device; the last one counts.
    static void SetCountry(std::string_view country);

private:
    inline static PerRun<std::string> forcedCountry;
};
