/*
 * Passes two kinds of messages from the services to whoever listens for their word. An in-app
 * event is JSON whose "action" is a link, and goes by the link's "type"; if nobody has listened
 * for that type yet, its first link is kept until somebody does. A game message is a word and its
 * data with a "|" between them; without a listener for the word, the whole text may be shown to
 * the player.
 */
#include "liveops/messages/InAppMessageEvent.h"
#include "bridge/TarvoSdkListener.h"
#include "engine/Json.h"
#include "foundation/Game.h"
#include "foundation/Terms.h"
#include "ui/Messages.h"

namespace {
struct Listeners {
    std::map<std::string, Signal<const ActionLink&>> events;
    std::map<std::string, ActionLink> early;
    std::map<std::string, Signal<const std::string&>> messages;
};
PerRun<Listeners> listeners;

// What nobody knows as a word for the game is one for the player.
void Hear(const std::string& message) {
    const std::size_t mark = message.find('|');
    // An empty message ends here too: size() - 1 wraps round to npos, which is also what find()
    // gave.
    if (mark == 0 || mark == message.size() - 1) return Log::Warning("The services want something, but not what");
    const auto heard = listeners->messages.find(message.substr(0, mark));
    // A known word without "|" brings no data, so it isn't given to its listener.
    if (mark != message.npos && heard != listeners->messages.end())
        heard->second.Raise(message.substr(mark + 1));
    else if (Game::State() == GameStateID::InLevel)
        UIPanel_EasyPopup::Open({.title = Say("common.message.message"), .content = message});
}
} // namespace

void InAppMessageEvent::Listen(const std::string& type, Listener listener) {
    listeners->events[type].Connect(std::move(listener));
    // Connected first, so that the new listener hears it; extract() takes it out, so that later
    // ones don't.
    if (const auto early = listeners->early.extract(type)) Raise(early.mapped());
}
void InAppMessageEvent::Raise(const ActionLink& link) {
    const std::string type = link["type"];
    if (type.empty()) throw std::invalid_argument("it says nothing");
    const auto heard = listeners->events.find(type);
    if (heard == listeners->events.end())
        listeners->early.emplace(type, link);
    else
        heard->second.Raise(link);
}

void InAppMessageEvent::Install() {
    TarvoSdkListener::OnInAppMessageEvent->Connect(
        [](const std::string& message) { Raise(ActionLink(Json::Parse(message)["action"].ToText())); });
}

void GameMessageUtil::Listen(const std::string& type, Listener listener) {
    listeners->messages[type].Connect(std::move(listener));
}
void GameMessageUtil::Install() {
    TarvoSdkListener::OnGameMessage->Connect(Hear);
    Listen("promote", [](const std::string& link) { TarvoSdk::Instance().OpenUrl(link); });
}
