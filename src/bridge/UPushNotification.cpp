/*
 * Plans reminders on the device when the player leaves and cancels them when he returns. Leave
 * clears the old ones, collects new ones from AddGreetings and from the listeners of OnLeave, who
 * call AddMessage, and then hands the list to the device. The keys it handed over are saved in
 * LocalStore rather than in memory, which lets Return cancel them after a restart too.
 */
#include "bridge/UPushNotification.h"
#include "bridge/LocalStore.h"
#include "bridge/TarvoSdkBase.h"
#include "engine/Text.h"
#include "foundation/Clock.h"
#include "foundation/Game.h"
#include "foundation/Terms.h"

namespace {
// The keys that the device has, joined by ","; and when the player first played in this week.
constexpr const char *Sent = "push_sent", *WeekBegan = "pushtime_login";

// By kind, as the terms of their title and their message have it.
struct Words {
    // The message falls back to the title's term, so the title must stay declared first.
    std::string title, message = title;
};
// Indexed by the number of PushMessageID, so both must keep the same order and length. Row 9,
// BuildMine, has its own title but borrows the message of row 8.
const Words AllWords[] = {{""},
                          {"build.monument.complete"},
                          {"timeout.daily.objectives"},
                          {"restore.market.complete"},
                          {"restore.energy.complete"},
                          {"come.back"},
                          {"restore.free.energy.complete"},
                          {"timeout.free.energy"},
                          {"build.piece.complete"},
                          {"build.mine.complete", "build.piece.complete"},
                          {"remove.obstacle.complete"},
                          {"order.complete"}};
} // namespace

// The name becomes part of the key and must hold no comma, because Return cuts the saved keys
// there.
void UPushNotification::AddMessage(PushMessageID kind, const std::string& name, TimeStamp due, int interval) {
    if (name.empty()) return;
    // Moves to the next time before the check below, so a repeating reminder isn't dropped because
    // its first time has passed.
    if (interval > 0) due.Appointment_MakeCurrent(interval);
    if (due.SecondsLeft() < 15) return;
    const std::string id = Text::Of(int(kind)) + "_" + name;
    auto& messages = Instance().messages;
    // A later reminder with the same key replaces the earlier one.
    std::erase_if(messages, [&](const PushBaseInfo& one) { return one.id == id; });
    messages.push_back({kind, id, due});
}

// Greetings come at the midnight after the week's first day of play, and from then on every second one.
void UPushNotification::AddGreetings() {
    LocalStore& store = LocalStore::Instance();
    const DateTime now = TimerService::UtcNow();
    // Set once a week, so leaving again later in the week doesn't shift the rhythm.
    if (!DateTimeExtensions::IsWeek(DateTime::FromFileTime(store.GetLong(WeekBegan))))
        store.SetLong(WeekBegan, now.FileTime());
    // First play on Wednesday at 15:00 UTC gives Thursday 00:00; whoever leaves on Thursday at
    // noon gets Saturday 00:00.
    const DateTime began = DateTime::FromFileTime(store.GetLong(WeekBegan));
    AddMessage(PushMessageID::ComeBack, "cb", TimeStamp(began.Date() + double(TimeStamp::k_SECONDS_IN_DAY)),
               2 * TimeStamp::k_SECONDS_IN_DAY);
}

void UPushNotification::Leave() {
    // Comes before the checks, so that old reminders vanish even when the player has switched them
    // off.
    Return();
    if (!IsOn() || !Game::StartsAgainIn().empty()) return;
    AddGreetings();
    // Listeners must add their reminders during this call, since the list is taken right after it.
    OnLeave->Raise();
    std::string keys;
    // Takes the list and leaves an empty one, so the next Leave starts afresh.
    for (const PushBaseInfo& message : std::exchange(Instance().messages, {})) {
        const Words& words = AllWords[std::size_t(message.kind)];
        TarvoSdk::Instance().PushLocalNotification(message.id, Say("notifications." + words.title + ".title"),
                                                   Say("notifications." + words.message + ".message"),
                                                   message.due.SecondsLeft());
        keys += (keys.empty() ? "" : ",") + message.id;
    }
    LocalStore::Instance().SetString(Sent, keys);
}
void UPushNotification::Return() {
    LocalStore& store = LocalStore::Instance();
    const std::string keys = store.GetString(Sent);
    if (keys.empty()) return;
    for (const std::string_view key : Text::Split(keys, ','))
        TarvoSdk::Instance().CancelLocalNotification(std::string(key));
    // Deleted last: if the game ends halfway, the keys are still there to be cancelled next time.
    store.DeleteKey(Sent);
}
