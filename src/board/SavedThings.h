#pragma once

struct SaveData_DrawnObject;

// What is saved of things, and how it finds its way back to the board.
namespace SavedThings {
// The place where it was saved is land, and free. Else it takes another one.
bool FindsItsPlace(const SaveData_DrawnObject& record);
// There is no way back now: it goes into the next record of the area as it is.
void Keep(const SaveData_DrawnObject& record);
} // namespace SavedThings
