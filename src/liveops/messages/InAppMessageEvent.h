#pragma once
#include "liveops/messages/ActionLink.h"
#include <functional>

// Messages that offer nothing: the game hears of something by its word, and does what it likes.
//     InAppMessageEvent::Listen("news", [](const ActionLink& link) { Toast::ShowTip(link["text"]); });
class InAppMessageEvent {
public:
    using Listener = std::function<void(const ActionLink&)>;
    static void Raise(const ActionLink& link);
    static void Install();

    // ---- Nothing uses it yet
    // What came before is heard now: the first message of each word waits for whoever listens first.
    static void Listen(const std::string& type, Listener listener);
};

// Words from the services with something to do at once: "promote|https://...". Who knows one listens to it; the player
// reads all others.
struct GameMessageUtil {
    using Listener = std::function<void(const std::string& data)>;
    static void Listen(const std::string& type, Listener listener);
    static void Install();
};
