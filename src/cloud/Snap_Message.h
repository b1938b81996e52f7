#pragma once
#include "engine/Json.h"

// What the server gives a player while he plays, hands out again, or tells him: members of his document "messages"
// that belong together. What was given is confirmed there.
class Snap_Message {
public:
    static void Install();

private:
    static void Apply(const Json& messages);
    static void SnapData(const Json& data);
};
