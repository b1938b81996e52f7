#pragma once
#include "engine/Pch.h"

// The bus for events that are known by a text alone, such as those of the start-up. Whoever knows the sender connects
// to its signal instead. The newest listener hears first.
class EventDispatcher : public Singleton<EventDispatcher> {
public:
    using Payload = std::map<std::string, std::string>;
    using EventDispatchAction = std::function<void(const std::string& type, const Payload&)>;

    static void RemoveEventListener(const std::string& type, const std::string& reference);
    static void DispatchEvent(const std::string& type, const Payload& payload = {});

    // ---- Nothing uses these yet

    // Gives the reference that removes it again; nothing without a type or a callback.
    static std::string AddEventListener(const std::string& type, EventDispatchAction callback, bool once = false);
    static int EventListenerCountByType(const std::string& type);

private:
    struct Listener {
        std::string type, reference;
        EventDispatchAction callback;
        bool once;
    };
    bool Known(const std::string& reference) const;
    std::vector<Listener> listeners;
    int lastReference = 0;
};
