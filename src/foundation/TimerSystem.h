#pragma once
#include "engine/Hook.h"
#include "engine/Pch.h"
#include "foundation/Clock.h"

class Json;

// Keeps the server's time up to date, knows when a new day begins by it (UTC), and has timers that call once.
class TimerSystem : public Component {
public:
    class TimerBase : public Living {
    private:
        friend TimerSystem;
        float left = 0;
        std::optional<DateTime> deadline;
        std::function<void()> finished;
        bool removed = false;
    };

    // Made at its first use, and kept while the areas change.
    static TimerSystem& Instance();
    static DateTime ServerUtcNow() { return TimerService::UtcNow(); } // another name for it

    // Starts to watch the days, and asks for the server's time.
    void InitSystem();
    // Calls at once when the server's time is known, else when it comes. From the fifth bad answer on it failed.
    static void TryExcuteWithServerUtc(std::function<void()> success, std::function<void()> failure = {});
    // {"result": "ok", "value": Unix milliseconds}: the device's own time, unless a server says better.
    static const Hook<std::string()> ServerAnswer;
    static void RequestTime();
    // An answer of that form, also one that comes later, or unasked.
    static void ParseServerUtc(const Json& answer);

    Signal<> OnUpdatePerSecond, OnLateUpdatePerSecond; // seconds of game time
    Signal<> RefreshOnNextDay;

    // At a moment by the server's time, or after seconds of game time. With an owner only while he lives.
    Ref<TimerBase> AddTimer(DateTime deadline, std::function<void()> finished);
    Ref<TimerBase> AddTimer(float seconds, std::function<void()> finished);
    Ref<TimerBase> AddTimer(Living& owner, DateTime deadline, std::function<void()> finished) {
        return AddTimer(deadline, OwnedBy(owner, std::move(finished)));
    }
    Ref<TimerBase> AddTimer(Living& owner, float seconds, std::function<void()> finished) {
        return AddTimer(seconds, OwnedBy(owner, std::move(finished)));
    }
    // False when it has ended already, or was added in this frame: then it still calls. Nothing uses it yet.
    bool RemoveTimer(const Ref<TimerBase>& timer);
    // All but those that were added in this frame. Nothing uses it yet.
    void RemoveAllTimer();

    void Update() override;
    void LateUpdate() override;

private:
    static Routine Retry();
    void RunTimers();
    Ref<TimerBase> Add(std::unique_ptr<TimerBase> timer);
    std::vector<std::unique_ptr<TimerBase>> timers, added;
    float updateSecond = 0, lateSecond = 0;
    int untilAsked = 60; // seconds
    DateTime today;
    bool initialised = false;
};
