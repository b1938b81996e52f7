#include "engine/Crew.h"

void Crew::Share(std::size_t count, const std::function<void(std::size_t)>& part) {
    if (count < 2) {
        if (count == 1) part(0);
        return;
    }
    if (helpers.empty())
        for (int i = 1; i < std::clamp(int(std::thread::hardware_concurrency()), 1, 8); ++i)
            helpers.emplace_back([this](const std::stop_token& end) { Stand(end); });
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
}

void Crew::Stand(const std::stop_token& end) {
    std::unique_lock lock(mutex);
    while (begins.wait(lock, end, [this] { return work && work->next < work->count; })) {
        Work& shared = *work;
        ++helping;
        lock.unlock();
        shared.Help();
        lock.lock();
        if (--helping == 0) ends.notify_one();
    }
}
