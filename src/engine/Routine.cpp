/*
 * Runs coroutines step by step. Start resumes a body up to its first wait; each co_await notes in
 * the runner what it waits for, and Step or StepEndOfFrame call Advance when that has come. A
 * routine that awaits another has the inner body pushed on the same stack, so the innermost runs
 * first. Sweep removes stopped ones when no start or step is under way.
 */
#include "engine/Routine.h"
#include "engine/Time.h"
#include <cmath>

using Body = Routine::promise_type;
using Wait = RunningRoutine::Wait;

namespace {
// Whole frames: a wait that ends between two frames ends with the later one.
double Frames(float seconds) {
    // The allowance swallows rounding: 0.2f seconds are 12.0000002 frames, which would otherwise
    // be rounded up to 13.
    return std::max(0.0, std::ceil(double(seconds) * 60 - 1e-4));
}
} // namespace

Body::Suspend Body::await_transform(Seconds s) {
    runner->wait = Wait::Ticks;
    runner->due = Time::Instance().ticks + Frames(s.time);
    return {runner};
}
Body::Suspend Body::await_transform(RealSeconds s) {
    runner->wait = Wait::Frames;
    runner->due = double(Time::Instance().frame) + Frames(s.time);
    return {runner};
}
Body::Suspend Body::await_transform(NextFrame) {
    // It is due in this very frame, but Ready also asks for a later frame than since, so it goes
    // on in the next one.
    return await_transform(RealSeconds{0});
}
Body::Suspend Body::await_transform(EndOfFrame) {
    runner->wait = Wait::EndOfFrame;
    return {runner};
}
Body::Suspend Body::await_transform(Until until) {
    runner->wait = Wait::Condition;
    runner->condition = std::move(until.condition);
    return {runner};
}
// The wait stays None here, so Advance goes round again and resumes the inner body at once.
Body::Suspend Body::await_transform(Routine inner) {
    auto body = inner.Release();
    body.promise().runner = runner;
    runner->bodies.push_back(body);
    return {runner};
}

void RunningRoutine::Unwind() {
    while (!bodies.empty()) {
        auto body = bodies.back();
        bodies.pop_back();
        body.destroy();
    }
    condition = nullptr;
}
void RunningRoutine::Stop() {
    if (stopped) return;
    stopped = true;
    EndLife();
    // A routine may stop itself. Its frames can't be destroyed while they execute, so Advance
    // unwinds them once the body has given control back.
    if (!running) Unwind();
}

// Whether what it waits for has come. A condition that throws does so where it is awaited.
bool RunningRoutine::Ready() {
    const Time& time = Time::Instance();
    switch (wait) {
    case Wait::Ticks:
        return time.frame > since && time.ticks >= due - 1e-6;
    case Wait::Frames:
        return time.frame > since && double(time.frame) >= due;
    case Wait::Condition: {
        bool ready = true;
        const bool inside = std::exchange(running, true); // it may end this very routine
        try {
            ready = condition();
        } catch (...) {
            // With an error it counts as ready: the body is resumed, and Suspend throws the error
            // at its co_await.
            error = std::current_exception();
        }
        running = inside;
        if (ready) condition = nullptr;
        return ready;
    }
    default:
        return false;
    }
}

// Driven by a loop with a stack of bodies of its own, so that a million answers at hand don't nest a million calls.
void RunningRoutine::Advance() {
    running = true;
    while (!bodies.empty() && !stopped) {
        wait = Wait::None;
        const auto body = bodies.back();
        body.resume();
        if (body.done()) {
            // The error passes to the awaiting body, which is resumed next; if there is none, it
            // goes to Guarded below.
            error = body.promise().error;
            bodies.pop_back();
            body.destroy();
        }
        if (wait == Wait::None) continue;
        since = Time::Instance().frame;
        if (wait == Wait::Condition && !stopped && Ready()) continue;
        break;
    }
    running = false;
    if (stopped)
        Unwind();
    else if (bodies.empty()) {
        stopped = true;
        EndLife();
        if (error) {
            auto thrown = std::exchange(error, nullptr);
            Guarded("Routine", [&] { std::rethrow_exception(thrown); });
        }
    }
}

Ref<RunningRoutine> Routines::Start(Living& host, Routine routine) {
    all.push_back(std::make_unique<RunningRoutine>());
    RunningRoutine& started = *all.back();
    started.host = host;
    auto body = routine.Release();
    body.promise().runner = &started;
    started.bodies.push_back(body);
    // Taken before the first step: if the routine ends within it, the reference already reads
    // empty.
    Ref<RunningRoutine> ref(started);
    ++depth;
    started.Advance();
    --depth;
    return ref;
}
void Routines::StopOf(const Living& host) {
    for (std::size_t i = 0; i < all.size(); ++i)
        if (all[i]->host.Get() == &host) all[i]->Stop();
}
void Routines::StopAll() {
    for (std::size_t i = 0; i < all.size(); ++i) all[i]->Stop();
    Sweep();
}
void Routines::Sweep() {
    // Erasing would shift the entries under the loops of Step, and free a routine that Start still
    // uses.
    if (depth == 0) std::erase_if(all, [](auto& r) { return r->stopped && !r->running; });
}
void Routines::Step() {
    ++depth;
    // What starts during this round has already run to its first wait, so it isn't visited until a
    // later step.
    for (std::size_t i = 0, n = all.size(); i < n; ++i) {
        RunningRoutine& r = *all[i];
        if (r.stopped || r.running) continue;
        if (!r.host)
            r.Stop();
        else if (r.Ready() && !r.stopped)
            r.Advance();
    }
    --depth;
    Sweep();
}
void Routines::StepEndOfFrame() {
    ++depth;
    for (std::size_t i = 0, n = all.size(); i < n; ++i) {
        RunningRoutine& r = *all[i];
        if (!r.stopped && !r.running && r.host && r.wait == Wait::EndOfFrame) r.Advance();
    }
    --depth;
    Sweep();
}
