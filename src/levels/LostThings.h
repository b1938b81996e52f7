#pragma once

// Some things are the player's for good: his neighbours, and the mine and the castle of each land of home that he
// opened. One that a save has lost comes back when he is home.
namespace LostThings {
void GiveBack();
} // namespace LostThings
