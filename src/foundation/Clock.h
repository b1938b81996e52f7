#pragma once
#include "engine/Run.h"
#include "engine/Signal.h"
#include "foundation/DateTime.h"

// Where a run gets the time from. Nothing else in the game asks the machine for it.
class TimeSource {
public:
    virtual ~TimeSource() = default;
    // The device's clock: its owner may set it as he likes.
    virtual DateTime UtcNow() const = 0;
    // How far local time is ahead of UTC at that moment, in seconds.
    virtual int LocalOffset(DateTime utc) const = 0;
    // Seconds that only ever go on, whatever happens to the device's clock.
    virtual double Elapsed() const = 0;
    // Another text each time the device is started: until then Elapsed() goes on, also while the game is closed. Empty
    // where nobody can tell.
    virtual std::string StartOfDevice() const { return {}; }
    // What a server says that the device trusts; none where it asks nobody, or can't.
    virtual std::optional<DateTime> ServerNow() const { return {}; }
};

// A time that passes only when told to: for tests, and for games that run as fast as the machine allows. It may be
// older than the run, so that time goes on from one to the next.
class GivenTime : public TimeSource {
public:
    explicit GivenTime(DateTime start = DateTime(2024, 5, 15, 12)) : start(start) {}
    void Pass(double seconds) { elapsed += seconds; }
    // Somebody sets the device's clock. No time passes.
    void SetDevice(DateTime to) { moved += to - UtcNow(); }
    // From now on a server tells what its clock shows just now, whatever becomes of that.
    void Serve() { served = moved; }
    int localOffset = 0;
    std::string startOfDevice;

    DateTime UtcNow() const override { return start + (elapsed + moved); }
    int LocalOffset(DateTime) const override { return localOffset; }
    double Elapsed() const override { return elapsed; }
    std::string StartOfDevice() const override { return startOfDevice; }
    std::optional<DateTime> ServerNow() const override {
        return served ? std::optional(start + (elapsed + *served)) : std::nullopt;
    }

private:
    DateTime start;
    double elapsed = 0, moved = 0;
    std::optional<double> served;
};

// The run's one time source: what the device's clock shows, and seconds that nobody can change. Whoever wants to know
// what time it is in the game asks TimerService below.
class Clock : public Singleton<Clock> {
public:
    Clock();
    // The machine's own time, unless another source is given before anything was read. It must outlive the run.
    static void Use(const TimeSource& source);

    static DateTime UtcNow() { return Instance().source->UtcNow(); }
    static DateTime LocalNow() { return ToLocal(UtcNow()); }
    static DateTime ToLocal(DateTime utc) { return utc + Instance().source->LocalOffset(utc); }
    static DateTime ToUtc(DateTime local);
    // Real seconds since the run began; no clock change touches them.
    static double Elapsed() { return Instance().source->Elapsed() - Instance().began; }
    static const TimeSource& Source() { return *Instance().source; }

private:
    const TimeSource* source;
    double began;
};

// The device's clock.
class QZDate {
public:
    static DateTime UtcNow() { return Clock::UtcNow(); }

    // ---- Nothing uses these yet

    // Whole days; below 0 for what is still to come.
    static int DaysAgo(DateTime then) { return int((UtcNow() - then) / 86400); }
    static DateTime FromUnixTime(std::int64_t seconds) { return DateTime::FromUnixSeconds(seconds); }
};

// The game's time: whoever asks what time it is, or which day, asks here. It is what the server said last, and real
// seconds since then, so setting the device's clock moves nothing. Until the first answer the device's clock counts.
class TimerService {
public:
    // The clock was ahead by hours or more. Whatever runs by time has to be read anew from what is saved.
    inline static PerRun<Signal<>> OnPutRight;

    static DateTime UtcNow();

    // ---- Days. They begin at 0 by UTC; what comes once a day counts down to Tomorrow()
    static DateTime Today() { return UtcNow().Date(); }
    static DateTime Tomorrow() { return Today() + 86400; }
    // Whether something was done today, by the moment that was saved then.
    static bool IsToday(DateTime saved) { return Past(saved).Date() == Today(); }

    // ---- What was saved while a clock was wrong, before it was put right
    // Seconds that have passed since then.
    static double PassedSince(DateTime then) { return UtcNow() - Past(then); }
    // When something was done, by the moment that was saved then. One that lies ahead is that of a wrong clock: it
    // counts as done when the clock was put right.
    static DateTime Past(DateTime saved);
    // That was the last time, if ever. It is saved with the garden.
    static DateTime WasPutRight() { return state->putRight; }
    static void SetPutRight(DateTime when) { state->putRight = when; }
    // The same for one that was behind: what was done between two moments was done so much later. So nothing that the
    // player paid for then is over when the time leaps ahead.
    struct Leap {
        DateTime from, to;
        double seconds = 0;
    };
    static const Leap& LastLeap() { return state->leap; }
    static void SetLeap(const Leap& leap) { state->leap = leap; }
    static void SetWrongSince(DateTime when) { state->wrongSince = when; } // else it is since the garden was loaded

    // ---- The server
    // Asks for its time. Most answer within the call, some later.
    static void UpdateRemoteTime();
    // At every pause and resume, as much may have happened meanwhile.
    static void MarkRemoteTimeDirty();
    static void AssertTimeUnDirty();
    static bool IsRemoteTimeDirty() { return state->dirty; }
    // It is good enough, though no answer came. Nothing uses it yet.
    static void MarkRemoteTimeClear() { state->dirty = false; }
    // An answer: Unix milliseconds as a text. One that can't be read changes nothing.
    static void OnGetCurrentServerUTCSuccess(std::string_view milliseconds);

    static bool IsKnown() { return state->known; }
    inline static PerRun<Signal<bool>> OnGetServerTime; // after each answer; false: the time isn't stale any more
    static double RemoteLocalTimeDelta() { return UtcNow() - Clock::UtcNow(); } // seconds that the device's clock lacks

private:
    struct State {
        bool dirty = false, known = false;
        DateTime time; // as it was received
        double at = 0; // and when that was
        DateTime putRight, wrongSince;
        Leap leap;
    };
    inline static PerRun<State> state;
};
