/*
 * Runs timers, raises signals each second and at a change of day, and keeps asking for the
 * server's time. TryExcuteWithServerUtc holds callers back until ParseServerUtc takes a good
 * answer; a failed one starts Retry, which asks again after growing pauses. Timers run in each
 * LateUpdate, the signals and the day check about once a second. InitSystem sets the day that
 * LateUpdate compares with.
 */
#include "foundation/TimerSystem.h"
#include "engine/Json.h"
#include "engine/Time.h"
#include "foundation/Clock.h"
#include "foundation/SceneAttachment.h"

namespace {
PerRun<Ref<TimerSystem>> current;

// Who waits for the server's time.
struct ServerTime {
    struct Waiting {
        std::function<void()> success, failure;
    };
    std::vector<Waiting> waiting;
    std::size_t retries = 0;
    bool retrying = false;

    // The last one first. Whoever is called may ask again.
    void Call(std::function<void()> Waiting::* which) {
        // The list is emptied before the calls, so whoever asks again lands in a new one and
        // doesn't disturb the loop.
        const auto now = std::exchange(waiting, {});
        for (auto one = now.rbegin(); one != now.rend(); ++one)
            if ((*one).*which) Guarded("[TimerSystem.ParseServerUtc]", (*one).*which);
    }
};
PerRun<ServerTime> server;
constexpr float RetryAfter[] = {1, 1, 2, 3, 5, 10, 15, 30, 60, 300, 1800};
} // namespace

const Hook<std::string()> TimerSystem::ServerAnswer{
    [] { return Json(Json::Object{{"result", "ok"}, {"value", Clock::UtcNow().UnixMilliseconds()}}).Write(); }};

TimerSystem& TimerSystem::Instance() {
    if (!*current) {
        Object& host = Scene::Instance().Create("TimerSystem");
        host.Keep();
        *current = host.Add<TimerSystem>();
    }
    return **current;
}

void TimerSystem::InitSystem() {
    if (std::exchange(initialised, true)) return;
    today = TimerService::Today();
    // When the server's time arrives the day is taken over here, so the correction isn't raised as
    // a new day.
    TryExcuteWithServerUtc([this] { today = TimerService::Today(); });
}
void TimerSystem::TryExcuteWithServerUtc(std::function<void()> success, std::function<void()> failure) {
    if (TimerService::IsKnown()) {
        if (success) success();
        return;
    }
    // Queued before RequestTime, which has its answer within the same call and may serve the list
    // at once.
    server->waiting.push_back({std::move(success), std::move(failure)});
    RequestTime();
}
void TimerSystem::RequestTime() {
    Json answer;
    Guarded("[TimerSystem.ParseServerUtc]", [&] { answer = Json::Parse(ServerAnswer()); });
    ParseServerUtc(answer);
}
void TimerSystem::ParseServerUtc(const Json& answer) {
    const std::int64_t milliseconds = answer["value"].IsNull() ? 0 : answer.GetLong("value");
    // A missing result passes as ok, but without a value above 0 the answer fails.
    if (answer.GetString("result", "ok") == "ok" && milliseconds > 0) {
        TimerService::OnGetCurrentServerUTCSuccess(std::to_string(milliseconds));
        return server->Call(&ServerTime::Waiting::success);
    }
    // Earlier failures leave the waiting ones in place. From a fresh start the pauses of 1, 1, 2
    // and 3 seconds pass first.
    if (server->retries >= 4) server->Call(&ServerTime::Waiting::failure);
    // More requests can fail while a pause runs; the flag keeps it to a single Retry.
    if (!std::exchange(server->retrying, true)) SceneAttachment::AttachRoutine(Retry());
}
Routine TimerSystem::Retry() {
    co_await RealSeconds{RetryAfter[server->retries]};
    // Cleared before RequestTime, or another failure couldn't start the next Retry.
    server->retrying = false;
    if (TimerService::IsKnown() && !TimerService::IsRemoteTimeDirty()) co_return;
    server->retries = std::min(server->retries + 1, std::size(RetryAfter) - 1);
    RequestTime();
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
    // Marked and not erased, since a callback may come here while RunTimers walks the list.
    if (runs) timer->removed = true;
    return runs;
}

void TimerSystem::RemoveAllTimer() {
    for (auto& timer : timers) timer->removed = true;
}

// Callbacks may add and remove timers: those added wait for the next frame.
void TimerSystem::RunTimers() {
    for (auto& timer : timers) {
        if (timer->removed) continue;
        if (!timer->deadline) timer->left -= Time::Delta();
        if (timer->deadline ? TimerService::UtcNow() < *timer->deadline : timer->left > 0) continue;
        timer->removed = true;
        if (timer->finished) Guarded("TimerSystem.OnFinish", timer->finished);
    }
    std::erase_if(timers, [](auto& timer) { return timer->removed; });
    std::ranges::move(added, std::back_inserter(timers));
    // Moving left null pointers behind, which must not come back as timers.
    added.clear();
}

void TimerSystem::Update() {
    if ((updateSecond += Time::Delta()) < 1) return;
    // Subtracting keeps the rest: from 0, a frame of 2.5 seconds raises once and leaves 1.5, so
    // the next frame raises again.
    updateSecond -= 1;
    OnUpdatePerSecond.Raise();
}
void TimerSystem::LateUpdate() {
    RunTimers();
    if ((lateSecond += Time::Delta()) < 1) return;
    lateSecond -= 1;
    OnLateUpdatePerSecond.Raise();
    // The device's clock may be put right, or a server can be reached again.
    constexpr int often = 60;
    if (--untilAsked < 0) {
        untilAsked = often;
        RequestTime();
    }
    // Compared after the request, so a corrected clock counts at once; a day set back is a change
    // too.
    if (TimerService::Today() == today) return;
    RefreshOnNextDay.Raise();
    // Set after the signal, so listeners run while today is still the old day.
    today = TimerService::Today();
}
