#include "foundation/Clock.h"
#include "engine/Text.h"
#include "foundation/TimerSystem.h"
#include <chrono>
#include <ctime>
#include <fstream>

namespace {
class MachineTime : public TimeSource {
public:
    DateTime UtcNow() const override {
        using namespace std::chrono;
        const auto now = system_clock::now().time_since_epoch();
        return DateTime::FromTicks(DateTime::UnixEpochTicks + duration_cast<nanoseconds>(now).count() / 100);
    }
    int LocalOffset(DateTime utc) const override {
        const std::time_t seconds = utc.UnixSeconds();
        std::tm local{};
        return localtime_r(&seconds, &local) ? int(local.tm_gmtoff) : 0;
    }
    double Elapsed() const override {
        timespec now{};
        clock_gettime(CLOCK_BOOTTIME, &now); // goes on while the device sleeps
        return double(now.tv_sec) + double(now.tv_nsec) / 1e9;
    }
    std::string StartOfDevice() const override {
        std::string id;
        std::ifstream("/proc/sys/kernel/random/boot_id") >> id;
        return id;
    }
};
const MachineTime machineTime;
} // namespace

Clock::Clock() : source(&machineTime), began(source->Elapsed()) {}

void Clock::Use(const TimeSource& source) {
    Instance().source = &source;
    Instance().began = source.Elapsed();
}
DateTime Clock::ToUtc(DateTime local) {
    // The offset of the moment that is looked for: the first guess may lie across a change of summer time.
    const DateTime guess = local - Instance().source->LocalOffset(local);
    return local - Instance().source->LocalOffset(guess);
}

DateTime TimerService::UtcNow() {
    return state->known ? state->time + (Clock::Elapsed() - state->at) : Clock::UtcNow();
}
void TimerService::UpdateRemoteTime() {
    TimerSystem::RequestTime();
}
void TimerService::MarkRemoteTimeDirty() {
    state->dirty = true;
    UpdateRemoteTime();
}
void TimerService::AssertTimeUnDirty() {
    if (state->dirty) UpdateRemoteTime();
}
void TimerService::OnGetCurrentServerUTCSuccess(std::string_view milliseconds, Leap leap) {
    constexpr double differs = 60;
    const auto time = Text::ToWhole<std::int64_t>(milliseconds);
    if (!time || *time <= 0) return;
    const DateTime now = DateTime::FromUnixMilliseconds(*time);
    if (state->known && now < UtcNow() - differs) state->putRight = now;
    *state = {.known = true, .time = now, .at = Clock::Elapsed(), .leap = leap, .putRight = state->putRight};
    OnGetServerTime->Raise(false);
}
double TimerService::PassedSince(DateTime then) {
    const Leap& leap = state->leap;
    return std::max(0., UtcNow() - (then < leap.when ? then + leap.seconds : Past(then)));
}
DateTime TimerService::Past(DateTime saved) {
    const DateTime now = UtcNow();
    // As long as nobody knows whether the clock is right, what was done before it leapt ahead was done as long ago as
    // if it hadn't, and today if that day isn't over yet. So nobody gets what comes once a day by setting it.
    if (const Leap& leap = state->leap; saved < leap.when && saved != DateTime()) {
        const bool wasToday = saved.Date() == (now - leap.seconds).Date();
        return std::max(saved + leap.seconds, wasToday ? now.Date() : DateTime());
    }
    if (saved <= now) return saved;
    // The clocks of two devices may differ by some minutes: that was just now, whenever one was put right.
    constexpr double little = 3600;
    return state->putRight == DateTime() || saved < now + little ? now : std::min(now, state->putRight);
}
