/*
 * Keeps listeners in one list and calls those of a type, the latest added first. Adding returns a
 * reference such as "coins#1", which is needed to remove the listener; an empty one means that
 * nothing was added.
 */
#include "foundation/EventDispatcher.h"

std::string EventDispatcher::AddEventListener(const std::string& type, EventDispatchAction callback, bool once) {
    if (type.empty() || !callback) return {};
    auto& self = Instance();
    std::string reference = type + "#" + std::to_string(++self.lastReference);
    self.listeners.push_back({type, reference, std::move(callback), once});
    return reference;
}
void EventDispatcher::RemoveEventListener(const std::string& type, const std::string& reference) {
    std::erase_if(Instance().listeners, [&](const Listener& l) { return l.type == type && l.reference == reference; });
}
bool EventDispatcher::Known(const std::string& reference) const {
    return Contains(listeners, reference, &Listener::reference);
}
void EventDispatcher::DispatchEvent(const std::string& type, const Payload& payload) {
    // On the list as it is now; one that a listener removes meanwhile is no longer called.
    const std::vector<Listener> heard = Instance().listeners;
    // Listeners added during the calls wait for the next dispatch, as they aren't in the copy.
    for (std::size_t i = heard.size(); i-- > 0;) {
        const Listener& l = heard[i];
        if (l.type != type || !Instance().Known(l.reference)) continue;
        // Removed before its call, so a dispatch of the same type from within the callback can't
        // call it twice.
        if (l.once) RemoveEventListener(type, l.reference);
        Guarded("EventDispatcher." + type, [&] { l.callback(type, payload); });
    }
}
int EventDispatcher::EventListenerCountByType(const std::string& type) {
    return int(std::ranges::count(Instance().listeners, type, &Listener::type));
}
