#pragma once
#include "board/DrawnObject.h"

// So many things of a kind the player can find there.
inline int OnBoard(const std::string& kind) {
    return int(DrawnObject::GetDefObject(kind).size());
}
