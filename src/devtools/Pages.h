#pragma once
#include "engine/widgets/Rect.h"

class Panel;

// The pages for whoever makes or tests the game. Each fills the room in its panel.

// The look, to be held against others: every part by itself, and as they stand together in a shop, on a track of
// rewards, in a list of jobs.
void BuildPartsPage(Panel& container, Rect room);
void BuildShopPage(Panel& container, Rect room);
void BuildTrackPage(Panel& container, Rect room);
void BuildJobsPage(Panel& container, Rect room);
// 500 rows of animals that move.
void BuildMovingPage(Panel& container, Rect room);
// Texts that appear and vanish, things that flash and fade, lights.
void BuildLivelyPage(Panel& container, Rect room);
// Every short message of the game, each by its own button.
void BuildMessagesPage(Panel& container, Rect room);
// What each clock says, when energy comes back, and whether the game is saved.
void BuildTimePage(Panel& container, Rect room);
// The languages, how durations read, and every button with its text.
void BuildWordsPage(Panel& container, Rect room);
// Every effect at a tap, every track, and what is done to the music.
void BuildSoundPage(Panel& container, Rect room);
// The values that the server tunes. What is written here counts from the next start on; an empty line brings the
// server's own back.
void BuildRemotePage(Panel& container, Rect room);
// Every chain with its things, as the game has read them.
void BuildChainsPage(Panel& container, Rect room);
// Opens so many chests of each kind, and holds what came out against what their rows say.
void BuildChestsPage(Panel& container, Rect room);
// Testers earn, pay and are given things. What found no room on the board is listed at the foot.
void BuildMoneyPage(Panel& container, Rect room);
// How the device's services behave, some things to ask of them, and what they say. A message can be typed in as the
// services would send it: "onGameMessage promote|...".
void BuildServicesPage(Panel& container, Rect room);
// What only a developers' build has: the console, money and events at a tap, pictures for the stores, and the gardens
// of other players.
void BuildToolsPage(Panel& container, Rect room);
// Every product of the store, to be bought.
void BuildStorePage(Panel& container, Rect room);
