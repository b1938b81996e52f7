#pragma once
#include "engine/Promise.h"
#include "engine/Ref.h"
#include "engine/Run.h"
#include <coroutine>
#include <span>
#include <string_view>

// What a routine can wait for, besides another routine or a promise.
struct Seconds {
    float time; // of the game: they stand still while it does
};
struct RealSeconds {
    float time;
};
struct NextFrame {};
struct EndOfFrame {};
struct Until {
    std::function<bool()> condition; // tested at once, then once a frame
};

class RunningRoutine;

// A coroutine, the body of a step-wise operation: Routine Panel::Open() { co_await Seconds{0.2f}; ... }
// It does nothing until it is started or awaited. It outlives the call that made it: so its parameters come by value,
// and it is no lambda, whose captures would be gone after the first wait.
class [[nodiscard]] Routine {
public:
    struct promise_type;
    using Frame = std::coroutine_handle<promise_type>;
    Routine(Routine&& other) noexcept : frame(std::exchange(other.frame, {})) {}
    ~Routine() {
        if (frame) frame.destroy();
    }
    Frame Release() { return std::exchange(frame, {}); }

private:
    explicit Routine(Frame frame) : frame(frame) {}
    Frame frame;
};

// A started routine: the bodies that await each other, outermost first, and what the innermost waits for.
class RunningRoutine : public Living {
public:
    enum class Wait : std::uint8_t { None, Ticks, Frames, EndOfFrame, Condition };
    ~RunningRoutine() override { Unwind(); }
    void Stop();

private:
    friend class Routines;
    friend struct Routine::promise_type;
    void Advance();
    void Unwind();
    bool Ready();
    std::vector<Routine::Frame> bodies;
    Ref<Living> host;
    Wait wait = Wait::None;
    double due = 0;
    std::uint64_t since = 0;
    std::function<bool()> condition;
    std::exception_ptr error;
    bool running = false, stopped = false;
};

// All that are running. Components start theirs with StartRoutine; what must outlive its screen asks a host that stays.
class Routines : public Singleton<Routines> {
public:
    ~Routines() { StopAll(); }
    // Runs at once up to the first wait, and ends with its host.
    Ref<RunningRoutine> Start(Living& host, Routine routine);
    void StopOf(const Living& host);
    void StopAll();
    void Step();
    void StepEndOfFrame();
    std::size_t Count() const { return all.size(); }

private:
    void Sweep();
    std::vector<std::unique_ptr<RunningRoutine>> all;
    int depth = 0;
};

// Has the compiler find what breaks these rules.
template <class T> consteval bool IsLambda() {
    return std::string_view(__PRETTY_FUNCTION__).find("(lambda") != std::string_view::npos;
}
template <class T> inline constexpr bool OutlivesCall = !std::is_reference_v<T>;
template <> inline constexpr bool OutlivesCall<std::string_view> = false;
template <class T, std::size_t N> inline constexpr bool OutlivesCall<std::span<T, N>> = false;
template <class First, class... Rest> struct std::coroutine_traits<Routine, First, Rest...> {
    // The first one may be the object whose member it is.
    static_assert(!IsLambda<First>(), "a routine can't be a lambda: what it captured is gone after the first wait");
    static_assert(OutlivesCall<std::remove_cvref_t<First>> && !std::same_as<First, const std::string&> &&
                      (OutlivesCall<Rest> && ...),
                  "a routine takes its parameters by value");
    using promise_type = Routine::promise_type;
};

struct Routine::promise_type {
    RunningRoutine* runner = nullptr;
    std::exception_ptr error;

    Routine get_return_object() { return Routine(Frame::from_promise(*this)); }
    std::suspend_always initial_suspend() noexcept { return {}; }
    std::suspend_always final_suspend() noexcept { return {}; }
    void unhandled_exception() { error = std::current_exception(); }
    void return_void() {}

    // Resumes at once with the error of what was awaited, if any.
    struct Suspend {
        RunningRoutine* runner;
        bool await_ready() const noexcept { return false; }
        void await_suspend(std::coroutine_handle<>) const noexcept {}
        void await_resume() const {
            if (runner->error) std::rethrow_exception(std::exchange(runner->error, nullptr));
        }
    };
    template <class T> struct Answer {
        RunningRoutine* runner;
        Promise<T> promise;
        bool await_ready() const { return promise.Settled(); }
        void await_suspend(std::coroutine_handle<>) const {
            runner->wait = RunningRoutine::Wait::Condition;
            runner->condition = [p = promise] { return p.Settled(); };
        }
        T await_resume() const { return promise.Take(); }
    };
    Suspend await_transform(Seconds s);
    Suspend await_transform(RealSeconds s);
    Suspend await_transform(NextFrame);
    Suspend await_transform(EndOfFrame);
    Suspend await_transform(Until until);
    Suspend await_transform(Routine inner);
    template <class T> Answer<T> await_transform(Promise<T> promise) { return {runner, std::move(promise)}; }
};
