#pragma once
#include "bridge/local/LocalServices.h"
#include <condition_variable>
#include <thread>

// Reminders, as a phone keeps them: a list in the profile. What comes due goes to notices.log, and onto the desktop
// while the game's window is away.
class LocalNotices {
public:
    explicit LocalNotices(LocalServices& services);
    ~LocalNotices() { StopWaiting(); }

private:
    struct Notice {
        std::string title, text;
        double wait; // seconds from now
    };
    void Push(const std::string& key, const std::string& title, const std::string& text, int seconds, int interval);
    void Cancel(const std::string& key);
    void TakeDue();
    void StartWaiting();
    void StopWaiting();
    void Wait(std::vector<Notice> notices);
    void ShowOnDesktop(const Notice& notice);

    std::vector<pid_t> shown; // by whichever thread is waiting
    std::thread waiting;
    std::mutex mutex; // guards the flag
    std::condition_variable woken;
    bool isBack = false;
};
