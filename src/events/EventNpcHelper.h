#pragma once
#include <string_view>

// What is special about the neighbours who invite to their islands.
class EventNpcHelper {
public:
    static bool IsEventNpcID(std::string_view event) { return event.starts_with("event_npc_"); }
};
