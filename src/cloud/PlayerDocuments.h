#pragma once
#include "engine/Json.h"

// The player's own documents in the cloud, made of what is saved on this device, and put back in its place.
class PlayerDocuments {
public:
    // A few words about him; all that he has; what he bought and watched; a second copy, every few days.
    static constexpr const char *BaseInfo = "play_baseinfo", *Garden = "player_data", *Record = "player_record",
                                *Backup = "player_backup";

    // A field that this device can't fill keeps what the cloud has.
    static Json MakeBaseInfo(Json known);
    static Json MakeGarden();
    // As changes, row by row: what other devices bought stays.
    static Json MakeRecord();
    static Json MakeFigures(); // of that: what he has spent and watched in all the time

    // It can be played: the home garden is there, and can be read.
    static bool IsWhole(const Json& garden);
    // Takes the place of what is saved here, in one piece or not at all. It goes on from the save that lies in the
    // cloud as well. The next run plays it.
    static bool Restore(const Json& garden, const Json& baseInfo, const Json& record, const std::string& there);
};
