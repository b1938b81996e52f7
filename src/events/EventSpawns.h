#pragma once

// What comes to life on an event's island by itself: a lantern that was just made calls guests, and the wind brings the
// beginnings of whatever already lies there.
void InstallEventSpawns();
