#pragma once
#include "foundation/IntVector2.h"

// A stone of the zoo that lies somewhere else in later versions of its map: gardens that are older get it moved.
struct StoneChangeInfo {
    std::string stoneName;
    IntVector2 beforePos, afterPos; // its lower left cell

    // All that still lie where they were. What lies in the new place changes with the stone; larger things go to the
    // balloon store. They stand in zoo/config/stones.json: [{"stone": "Hard3", "x": 30, "y": 40, "toX": 31, "toY": 40}]
    static void ChangeStoneAndItemPos();

private:
    void Change() const;
};
