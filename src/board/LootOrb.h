#pragma once
#include "engine/Pch.h"

class DrawnObject;

// Where things go that have no place on the board: into the store of what the player is owed in this area. A balloon
// brings them back.
class LootOrb {
public:
    static void Create(const std::string& prefabName);
    static void CreateFromInstance(const DrawnObject& object);
};
