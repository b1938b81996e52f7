#pragma once

// What is done whenever the player has arrived in an area, and once when he comes home for the first time.
namespace AreaEntry {
void Install();
}
