/*
 * Keeps waiting calls in a multimap ordered by due time on the unscaled clock. Once Install has
 * connected Update, every update runs those that are due and files again the ones that answer with
 * more than 0.
 */
#include "motion/PriorityTimer.h"
#include "engine/Time.h"
#include "foundation/Game.h"

namespace {
struct Timer {
    int id;
    std::function<float()> call;
};
PerRun<std::multimap<double, Timer>> timers; // by the time when they are due
PerRun<int> next{[] { return 1000; }};

void Update() {
    const double now = Time::UnscaledNow();
    while (!timers->empty() && timers->begin()->first < now) {
        // Taken out before it runs, so the call itself may add, remove or clear timers.
        Timer due = std::move(timers->extract(timers->begin()).mapped());
        float again = 0;
        Guarded("PriorityTimer.OnUpdate", [&] { again = due.call(); });
        if (again > 0) timers->emplace(now + again, std::move(due));
    }
}
} // namespace

int PriorityTimer::Add(std::function<float()> call, float seconds) {
    // Put this way round, it turns NaN away too.
    if (!(seconds > 0)) return ILLEGAL_TIMER_ID;
    timers->emplace(Time::UnscaledNow() + seconds, Timer{*next, std::move(call)});
    return (*next)++;
}
void PriorityTimer::Remove(int id) {
    std::erase_if(*timers, [&](const auto& timer) { return timer.second.id == id; });
}
void PriorityTimer::Clear() {
    timers->clear();
}
void PriorityTimer::Install() {
    Game::OnUpdate->Connect(Update);
}
