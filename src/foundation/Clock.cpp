#include "foundation/Clock.h"
#include "engine/Text.h"
#include "foundation/TimerSystem.h"
#include <chrono>
#include <ctime>
#include <fstream>
#include <sys/timex.h>

namespace {
constexpr double Minute = 60, Hour = 60 * Minute;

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
    // Most devices keep their clock by the network, and know whether it has been right since somebody set it.
    std::optional<DateTime> ServerNow() const override {
        timex clock{};
        return adjtimex(&clock) == TIME_ERROR ? std::nullopt : std::optional(UtcNow());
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
void TimerService::OnGetCurrentServerUTCSuccess(std::string_view milliseconds) {
    const auto time = Text::ToWhole<std::int64_t>(milliseconds);
    if (!time || *time <= 0) return;
    const DateTime now = DateTime::FromUnixMilliseconds(*time);
    const double ahead = state->known ? UtcNow() - now : 0;
    if (ahead > Minute) state->putRight = now;
    if (ahead < -Hour && state->wrongSince != DateTime()) state->leap = {state->wrongSince, UtcNow(), -ahead};
    state->dirty = false;
    state->known = true;
    state->time = now;
    state->at = Clock::Elapsed();
    OnGetServerTime->Raise(false);
    if (ahead > Hour) OnPutRight->Raise();
}
DateTime TimerService::Past(DateTime saved) {
    const DateTime now = UtcNow();
    const Leap& leap = state->leap;
    if (saved >= leap.from && saved <= leap.to) saved = saved + leap.seconds;
    if (saved <= now) return saved;
    // The clocks of two devices may differ by some minutes: that was just now, whenever one was put right.
    return state->putRight == DateTime() || saved < now + Hour ? now : std::min(now, state->putRight);
}
