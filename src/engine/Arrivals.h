#pragma once
#include "engine/Run.h"
#include "engine/Signal.h"
#include <functional>
#include <mutex>
#include <vector>

// The main thread's queue: answers of the native layer, of the web, of worker threads. Any thread may post a call; they
// run on the main thread at the beginning of a frame, in the order of arrival, each in its own guard.
class Arrivals : public Singleton<Arrivals> {
public:
    void Post(std::function<void()> call);
    // Each frame, before what has arrived: for who looks whether something has.
    Signal<> OnFrame;
    void Deliver();

private:
    std::mutex mutex;
    std::vector<std::function<void()>> waiting;
};
