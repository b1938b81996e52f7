/*
 * Shares out work by a common counter: the caller and the helpers each take the next number until
 * none is left. The work lies on the caller's stack, so Share returns only when no helper is
 * inside it any more.
 */
#include "engine/Crew.h"

void Crew::Work::Help() {
    for (std::size_t i = next++; i < count; i = next++) try {
            part(i);
        } catch (...) {
            // Only the first error is kept, and the other parts still run.
            if (!hasFailed.exchange(true)) thrown = std::current_exception();
        }
}

void Crew::Share(std::size_t count, const std::function<void(std::size_t)>& part) {
    if (count < 2) {
        if (count == 1) part(0);
        return;
    }
    if (helpers.empty()) try {
            // Begins at 1 because the caller works too: 4 hardware threads give 3 helpers.
            for (int i = 1; i < std::clamp(int(std::thread::hardware_concurrency()), 1, 8); ++i)
                helpers.emplace_back([this](const std::stop_token& end) { Stand(end); });
        } catch (const std::system_error&) {
            // There is no room for more of them. Whoever calls does the rest himself.
        }
    Work shared{part, count};
    {
        const std::lock_guard lock(mutex);
        work = &shared;
    }
    begins.notify_all();
    shared.Help();
    std::unique_lock lock(mutex);
    work = nullptr; // who wakes only now finds nothing to do
    ends.wait(lock, [this] { return helping == 0; });
    if (shared.thrown) std::rethrow_exception(shared.thrown);
}

void Crew::Stand(const std::stop_token& end) {
    std::unique_lock lock(mutex);
    while (begins.wait(lock, end, [this] { return work && work->next < work->count; })) {
        Work& shared = *work;
        // Counted under the lock that the pointer was read under, so Share can't overlook a
        // helper.
        ++helping;
        lock.unlock();
        shared.Help();
        lock.lock();
        if (--helping == 0) ends.notify_one();
    }
}
