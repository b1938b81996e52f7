/*
 * Keeps reminders under "notices" in ServiceMemory and reports each one that comes due. Push,
 * Cancel and TakeDue each read that list, change it and write it back; TakeDue runs on OnSecond
 * and when the game resumes. On pause, StartWaiting hands a sorted copy to a thread that shows the
 * reminders on the desktop and leaves the kept list alone, so TakeDue still finds them there after
 * the return. The mutex, the flag and the condition variable serve only to end that thread early.
 */
#include "bridge/local/LocalNotices.h"
#include "bridge/local/Offers.h"
#include "bridge/local/ServiceMemory.h"
#include "engine/RunSettings.h"
#include "foundation/TimeStamp.h"
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

namespace {
TimeStamp DueOf(const Json& notice) {
    return TimeStamp(notice.GetLong("due"));
}
} // namespace

LocalNotices::LocalNotices(LocalServices& services) {
    services.Offer("pushLocalMessage",
                   [this](const std::string& key, const std::string& title, const std::string& text, int seconds,
                          int interval) { Push(key, title, text, seconds, interval); });
    services.Offer("cancelLocalMessage", [this](const std::string& key) { Cancel(key); });
    services.Offer("onPause", [this] { StartWaiting(); });
    services.Offer("onResume", [this] {
        StopWaiting();
        TakeDue();
    });
    services.OnSecond.Connect([this] { TakeDue(); });
}

void LocalNotices::Push(const std::string& key, const std::string& title, const std::string& text, int seconds,
                        int interval) {
    // A key stands in the list once at most, so pushing it again replaces the earlier reminder.
    Cancel(key);
    Json notices = ServiceMemory::Get("notices");
    // The moment itself is kept, not the delay, so the time left stays right across a restart. The
    // cast to 32 bits picks the constructor that takes a delay, while DueOf passes a 64-bit
    // moment.
    notices.Add(Json::Object{{"key", key},
                             {"title", title},
                             {"text", text},
                             {"due", std::int64_t(TimeStamp(std::int32_t(seconds)).GetTime())},
                             {"interval", interval}});
    ServiceMemory::Keep("notices", std::move(notices));
}
void LocalNotices::Cancel(const std::string& key) {
    Json::List notices = ServiceMemory::Get("notices").Items();
    // erase_if gives the number of notices removed, so an unknown key causes no write.
    if (std::erase_if(notices, [&](const Json& one) { return one["key"] == Json(key); }))
        ServiceMemory::Keep("notices", std::move(notices));
}
void LocalNotices::TakeDue() {
    Json::List left;
    bool changed = false;
    for (Json notice : ServiceMemory::Get("notices").Items()) {
        TimeStamp due = DueOf(notice);
        if (due.Done()) {
            changed = true;
            AddLine("notices.log", notice["key"].ToText() + " " + notice["title"].ToText());
            // Without an interval the notice is spent and drops out of the list. With one, say
            // 3600, it gets a new due time and stays.
            if (notice.GetInt("interval") <= 0) continue;
            due.Appointment_MakeCurrent(notice.GetInt("interval"));
            notice.Set("due", std::int64_t(due.GetTime()));
        }
        left.push_back(std::move(notice));
    }
    // This runs about once a second, so it writes only when something came due.
    if (changed) ServiceMemory::Keep("notices", std::move(left));
}

void LocalNotices::StartWaiting() {
    // Assigning to a std::thread that is still joinable ends the program, so an earlier wait must
    // be over first. It also means that no thread reads isBack while it is reset below.
    StopWaiting();
    if (RunSettings::Instance().headless) return;
    std::vector<Notice> notices;
    for (const Json& one : ServiceMemory::Get("notices").Items())
        notices.push_back({one["title"].ToText(), one["text"].ToText(), double(DueOf(one).SecondsLeft())});
    // Wait sleeps from one notice to the next and relies on this rising order.
    std::ranges::sort(notices, {}, &Notice::wait);
    isBack = false;
    waiting = std::thread([this, notices = std::move(notices)] { Wait(notices); });
}
void LocalNotices::StopWaiting() {
    if (!waiting.joinable()) return;
    {
        // The flag changes under the mutex, or the thread could test it, miss the signal and sleep
        // on. The lock must be gone before join, because the thread needs it to wake up.
        std::lock_guard lock(mutex);
        isBack = true;
    }
    woken.notify_all();
    waiting.join();
}
// The desktop shows it, if it has the usual program for that. Nobody waits for its end: it may take its time.
void LocalNotices::ShowOnDesktop(const Notice& notice) {
    // waitpid gives 0 while a child still runs; an ended child or an error gives something else
    // and leaves the list. Without this call ended children would stay behind as zombies.
    std::erase_if(shown, [](pid_t one) { return waitpid(one, nullptr, WNOHANG) != 0; });
    // The "--" ends the options, so a title that begins with a dash is still taken as text.
    const char* const words[] = {"notify-send",        "--app-name=Hollowby", "--",
                                 notice.title.c_str(), notice.text.c_str(),   nullptr};
    pid_t child = 0;
    // The program is searched for in PATH. If it can't be started, the notice is just not shown.
    if (posix_spawnp(&child, words[0], nullptr, nullptr, const_cast<char**>(words), environ) == 0)
        shown.push_back(child);
}
void LocalNotices::Wait(std::vector<Notice> notices) {
    double waited = 0;
    for (const Notice& notice : notices) {
        std::unique_lock lock(mutex);
        // Waits count from the start of the thread, so only the difference is slept: 10, 10 and 25
        // seconds become 10, 0 and 15. An overdue notice has nothing left to wait for and is shown
        // at once.
        const std::chrono::duration<double> rest(std::max(notice.wait - waited, 0.0));
        if (woken.wait_for(lock, rest, [this] { return isBack; })) return;
        lock.unlock();
        waited = std::max(waited, notice.wait);
        ShowOnDesktop(notice);
    }
}
