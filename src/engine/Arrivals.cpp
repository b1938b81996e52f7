/*
 * Swaps the waiting calls out under the lock and runs them after it, so that one of them may post
 * another.
 */
#include "engine/Arrivals.h"
#include "engine/Guard.h"

void Arrivals::Post(std::function<void()> call) {
    std::lock_guard lock(mutex);
    waiting.push_back(std::move(call));
}
void Arrivals::Deliver() {
    OnFrame.Raise();
    std::vector<std::function<void()>> now;
    {
        std::lock_guard lock(mutex);
        now.swap(waiting);
    }
    for (auto& call : now) Guarded(call.target_type(), "Arrivals", call);
}
