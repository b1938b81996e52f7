#include "foundation/Clock.h"
#include "engine/Text.h"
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

void TimerService::UpdateRemoteTime() {
    OnGetCurrentServerUTCSuccess(std::to_string(Clock::UtcNow().UnixMilliseconds()));
}
void TimerService::MarkRemoteTimeDirty() {
    state->dirty = true;
    UpdateRemoteTime();
}
void TimerService::AssertTimeUnDirty() {
    if (state->dirty) UpdateRemoteTime();
}
void TimerService::OnGetCurrentServerUTCSuccess(std::string_view milliseconds) {
    const auto time = Text::ToDecimal(milliseconds);
    if (!time) return;
    state->referenceTime = *time / 1000;
    state->deviceTime = Clock::UtcNow();
    state->delta = state->referenceTime - double(state->deviceTime.UnixSeconds());
    state->dirty = false;
    OnGetServerTime->Raise(false);
}
