/*
 * Turns rooms in the cloud folder into chat messages by comparing. For each room that the game
 * listens to, the last known state is kept; Look reads the room again, tells the differences and
 * makes the new state the known one. This happens on OnSecond and at once when a room is added.
 */
#include "bridge/local/CloudFolder.h"
#include "bridge/local/LocalServices.h"
#include "bridge/local/Offers.h"
#include "bridge/local/ServiceSettings.h"

namespace {
using Rooms = std::map<std::string, Json>; // as the game knows them

// The message is taken by value, since the id and the room are written into it before it goes out.
void Tell(LocalServices& services, const char* what, const std::string& room, const std::string& id, Json message) {
    message.Set("_id", id);
    message.Set("path", room);
    services.Say(what, LocalServices::Field(message));
}
// What has changed since then, also while there was no connection.
void Look(LocalServices& services, Rooms& rooms) {
    // The known states stay untouched here, so the first look afterwards tells everything that
    // changed in between.
    if (ServiceSettings::IsOffline() || !ServiceSettings::Get("cloud").empty()) return;
    for (auto& [room, known] : rooms) {
        Json now;
        // A room that can't be read keeps its known state and is tried again next time. The others
        // go on.
        if (!LocalServices::Succeeds("read " + room, [&] { now = CloudFolder::Read(room); })) continue;
        // If a and b were known and now there are a changed b and a new c, then a is removed, b
        // changed and c new. What is removed goes out with its last known content.
        for (const auto& [id, message] : known.Members())
            if (!now.Find(id)) Tell(services, "onChatMessageRemoved", room, id, message);
        for (const auto& [id, message] : now.Members()) {
            const Json* before = known.Find(id);
            if (!before || *before != message)
                Tell(services, before ? "onChatMessageChanged" : "onChatMessage", room, id, message);
        }
        known = std::move(now);
    }
}
} // namespace

void OfferChats(LocalServices& services) {
    const auto rooms = std::make_shared<Rooms>();
    services.Offer("listen", [&services, rooms](const std::string& address, const std::string& room) {
        // The room is used as a path in the cloud folder, so each part between the slashes must
        // pass as a name.
        if (!room.starts_with("chats/") || !std::ranges::all_of(Text::Split(room, '/'), CloudFolder::IsName))
            throw std::invalid_argument("the cloud has no such room");
        (*rooms)[room] = Json(); // whoever listens anew is told all of it
        Look(services, *rooms);
    });
    services.OnSecond.Connect([&services, rooms] { Look(services, *rooms); });
}
