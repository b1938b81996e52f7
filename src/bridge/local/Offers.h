#pragma once
#include <string>

// The services of a desktop that keep nothing in memory: each enters its operations.
class LocalServices;

// Who made the game, what the server tunes, pages to read, the clipboard, friends, the way out.
void OfferDevice(LocalServices& services);
// Everything that is reported stands in the profile, a line each: analytics.log, errors.log.
void OfferReports(LocalServices& services);
void OfferAds(LocalServices& services);
// The store. What was paid for stays open until the game has consumed it.
void OfferPayments(LocalServices& services);

// What the server tells all players while they play: "global_notify/messages" in the cloud.
void OfferMessages(LocalServices& services);
// Rooms in which players talk: "chats/ROOM" in the cloud, each message under its id. Anybody may write there.
void OfferChats(LocalServices& services);

// What the player has achieved, for him and his friends to see.
void OfferBoards(LocalServices& services);

// A value that the server tunes: a text, or JSON. Empty: there is none.
std::string GetRemoteValue(const std::string& key);
// Adds a line with its time to a file of the profile; a long file makes room.
void AddLine(const char* file, std::string line);
