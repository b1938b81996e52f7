#pragma once
#include "persistence/LevelRecord.h"

// What the player does on the board, told to everybody who counts it; and the goals of an area that count what is
// there.
namespace LevelGoals {
void Install();
// Of the area that begins, with what was saved of them.
void Begin(const std::vector<SaveData_Goal>& saved);
// None at home: its fogs only ask how many wands there are.
std::vector<SaveData_Goal> GetSaveDataObjects();
// How many parts of the fog are open.
int GetUnLockFogCount();
} // namespace LevelGoals
