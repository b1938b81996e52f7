#pragma once
#include <condition_variable>
#include <functional>
#include <mutex>
#include <thread>
#include <vector>

// Threads that share a piece of work of many parts with whoever calls them, and sleep in between. They are made for the
// first work, and end with the crew.
class Crew {
public:
    // Calls part(0) to part(count - 1), in any order and at once. Returns when all are done, and throws what one threw.
    void Share(std::size_t count, const std::function<void(std::size_t)>& part);

private:
    struct Work {
        const std::function<void(std::size_t)>& part;
        const std::size_t count;
        std::atomic<std::size_t> next = 0;
        std::atomic<bool> hasFailed = false;
        std::exception_ptr thrown = nullptr;
        void Help();
    };
    void Stand(const std::stop_token& end);

    std::mutex mutex;
    std::condition_variable_any begins, ends;
    Work* work = nullptr;
    int helping = 0;
    std::vector<std::jthread> helpers; // the last member: they use the others
};
