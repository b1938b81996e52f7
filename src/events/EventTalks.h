#pragma once

// People who meet on a neighbour's island: when the player arrives, or has opened land, they go to a place there and
// talk. Each talk is told once in a turn of the event.
void InstallEventTalks();
