#pragma once
#include "engine/Json.h"
#include "engine/Run.h"

// Through one document of the player's own the server reaches a game that runs: it gives something, hands out a
// purchase again, or says that a letter has come. What was given is confirmed there.
class Snap_Message : public Singleton<Snap_Message> {
public:
    static void Install();

private:
    static void OnSnapMessage(const Json& document);
    static void Apply();
    static void SnapData(const Json& data);
    Json waiting; // until the player can be given something
};
