#pragma once

// What the game is told from outside while it is out: activities, messages, other games.
void InstallLiveOps();
