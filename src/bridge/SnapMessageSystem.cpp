/*
 * Hands the members of a cloud document to listeners and takes out those that are dealt with.
 * Whenever the document arrives, it is kept together with the user id of that moment, and Look
 * raises OnMessages before it asks the listeners about single members. What is taken out or left
 * gathers in one change, which Write sends and empties. Nothing is heard before Install, which
 * alone brings messages in.
 */
#include "bridge/SnapMessageSystem.h"
#include "bridge/CloudDocument.h"
#include "bridge/TarvoSdkBase.h"
#include "foundation/Clock.h"
#include <regex>

namespace {
constexpr const char *Document = "messages", *Time = "time";

struct Listener {
    std::string key;
    std::optional<std::regex> pattern; // in place of the key
    SnapMessageSystem::Hear hear;
};
const PerRun<std::vector<Listener>> listeners;

// Whether somebody has dealt with it, and nobody needs it any more.
bool IsDone(const std::string& key, const Json& message) {
    int heard = 0, notYet = 0;
    // The copy lets a listener add others while it is being called. If two fit and one returns
    // false, heard is 2 and notYet 1, so the message stays; it also stays when nobody fits.
    for (const bool byPattern : {false, true})
        for (const Listener& listener : std::vector(*listeners)) {
            if (listener.pattern.has_value() != byPattern) continue;
            if (byPattern ? !std::regex_search(key, *listener.pattern) : listener.key != key) continue;
            ++heard;
            bool isDone = true; // one that can't be read will never be
            Guarded("SnapMessageSystem " + key, [&] { isDone = listener.hear(key, message); });
            if (!isDone) ++notYet;
        }
    return heard > 0 && notYet == 0;
}
} // namespace

void SnapMessageSystem::Listen(const std::string& key, Hear hear) {
    listeners->push_back({key, {}, std::move(hear)});
}
void SnapMessageSystem::ListenTo(const std::string& pattern, Hear hear) {
    listeners->push_back({{}, std::regex(pattern), std::move(hear)});
}

// Member by member: the server may have written others meanwhile.
void SnapMessageSystem::TakeOut(const std::vector<std::string>& keys, Json::Object left) {
    SnapMessageSystem& self = Instance();
    for (const std::string& key : keys) {
        self.change.Set(key, Json());
        self.messages.Set(key, Json()); // until the cloud tells anew
    }
    // Set after the nulls, so a key both taken out and left keeps its new value.
    for (auto& [key, value] : left) self.change.Set(key, std::move(value));
    if (!self.isLooking) self.Write();
}
void SnapMessageSystem::Write() {
    // Otherwise the time alone would be sent.
    if (change.IsNullOrEmpty()) return;
    change.Set(Time, QZDate::UtcNow().ToString());
    CloudDocument::Change(Document, std::exchange(change, {}));
}
void SnapMessageSystem::Look() {
    SnapMessageSystem& self = Instance();
    const Json all = self.messages;
    // A Look from within a listener does nothing, and messages that came for one account aren't
    // heard under another.
    if (self.isLooking || all.IsNullOrEmpty() || self.account != TarvoSdk::Instance().GetFirebaseUserId()) return;
    self.isLooking = true;
    OnMessages->Raise(all);
    for (const auto& [key, message] : all.Members())
        if (key != Time && !message.IsNull() && IsDone(key, message)) TakeOut({key});
    self.isLooking = false;
    self.Write();
}
void SnapMessageSystem::Install() {
    CloudDocument::Watch(Document, [](const Json& document) {
        Instance().messages = document;
        Instance().account = TarvoSdk::Instance().GetFirebaseUserId();
        Look();
    });
}
