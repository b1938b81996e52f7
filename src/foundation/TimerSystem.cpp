#include "foundation/TimerSystem.h"
#include "engine/Time.h"
#include "foundation/Clock.h"

namespace {
PerRun<Ref<TimerSystem>> current;

// The server's time as it was received, and when that was.
struct Heard {
    DateTime time;
    double at;
};
PerRun<std::optional<Heard>> heard;
} // namespace

TimerSystem& TimerSystem::Instance() {
    if (!*current) {
        Object& host = Scene::Instance().Create("TimerSystem");
        host.Keep();
        *current = host.Add<TimerSystem>();
    }
    return **current;
}

DateTime TimerSystem::ServerUtcNow() {
    return *heard ? (*heard)->time + (Clock::Elapsed() - (*heard)->at) : Clock::UtcNow();
}
void TimerSystem::InitSystem() {
    if (std::exchange(initialised, true)) return;
    today = ServerUtcNow().Date();
    TryExcuteWithServerUtc([this] { today = ServerUtcNow().Date(); });
}
void TimerSystem::TryExcuteWithServerUtc(std::function<void()> success, std::function<void()> failure) {
    if (!*heard) *heard = Heard{Clock::UtcNow(), Clock::Elapsed()};
    if (success) success();
}

Ref<TimerSystem::TimerBase> TimerSystem::Add(std::unique_ptr<TimerBase> timer) {
    added.push_back(std::move(timer));
    return *added.back();
}
Ref<TimerSystem::TimerBase> TimerSystem::AddTimer(DateTime deadline, std::function<void()> finished) {
    auto timer = std::make_unique<TimerBase>();
    timer->deadline = deadline;
    timer->finished = std::move(finished);
    return Add(std::move(timer));
}
Ref<TimerSystem::TimerBase> TimerSystem::AddTimer(float seconds, std::function<void()> finished) {
    auto timer = std::make_unique<TimerBase>();
    timer->left = seconds;
    timer->finished = std::move(finished);
    return Add(std::move(timer));
}
bool TimerSystem::RemoveTimer(const Ref<TimerBase>& timer) {
    const bool runs =
        timer && !timer->removed && std::ranges::any_of(timers, [&](auto& t) { return timer == t.get(); });
    if (runs) timer->removed = true;
    return runs;
}

// Callbacks may add and remove timers: those added wait for the next frame.
void TimerSystem::RunTimers() {
    for (auto& timer : timers) {
        if (timer->removed) continue;
        if (!timer->deadline) timer->left -= Time::Delta();
        if (timer->deadline ? ServerUtcNow() < *timer->deadline : timer->left > 0) continue;
        timer->removed = true;
        if (timer->finished) Guarded("TimerSystem.OnFinish", timer->finished);
    }
    std::erase_if(timers, [](auto& timer) { return timer->removed; });
    std::ranges::move(added, std::back_inserter(timers));
    added.clear();
}

void TimerSystem::Update() {
    if ((updateSecond += Time::Delta()) < 1) return;
    updateSecond -= 1;
    OnUpdatePerSecond.Raise();
}
void TimerSystem::LateUpdate() {
    RunTimers();
    if ((lateSecond += Time::Delta()) < 1) return;
    lateSecond -= 1;
    OnLateUpdatePerSecond.Raise();
    if (ServerUtcNow().Date() == today) return;
    RefreshOnNextDay.Raise();
    today = ServerUtcNow().Date();
}
