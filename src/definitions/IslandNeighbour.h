#pragma once
#include "foundation/FogGroupID.h"
#include <algorithm>
#include <string>

// The neighbours who invite the player to their islands first, and move in with him then. They come in this order, and
// have a letter in all their names: "NPC_S", "piece.name.NPC_S", "NPC_S_Dialog".
struct IslandNeighbour {
    char letter;

    std::string Chain() const { return std::string("piece.name.NPC_") + letter; }
    static bool HasChain(std::string_view chain);

    // The fog over the land that waits for their belongings.
    static constexpr bool IsPieceFog(FogGroupID group) {
        constexpr int first = int(FogGroupID::A6) + 'H' - 'A', last = int(FogGroupID::A6) + 'U' - 'A';
        return int(group) >= first && int(group) <= last;
    }
    // All of their land at home, with what is open to everybody.
    static constexpr bool IsLandFog(FogGroupID group) {
        constexpr int first = int(FogGroupID::A5) + 'H' - 'A', last = int(FogGroupID::A5) + 'T' - 'A';
        return IsPieceFog(group) || (int(group) >= first && int(group) <= last);
    }
};
inline constexpr IslandNeighbour IslandNeighbours[] = {{'S'}, {'N'}, {'O'}, {'P'}, {'Q'}, {'R'}, {'T'},
                                                       {'U'}, {'V'}, {'W'}, {'X'}, {'Y'}, {'Z'}};
inline bool IslandNeighbour::HasChain(std::string_view chain) {
    return std::ranges::any_of(IslandNeighbours, [&](const IslandNeighbour& one) { return one.Chain() == chain; });
}
