#include "persistence/DeviceTime.h"
#include "bridge/CloudFunctions.h"
#include "bridge/TarvoSdkBase.h"
#include "engine/Time.h"
#include "foundation/LoadScript.h"
#include "foundation/SceneAttachment.h"
#include "foundation/TimerSystem.h"
#include "persistence/SavedModules.h"

namespace {
// All in milliseconds.
constexpr std::int64_t Minute = 60'000, Hour = 60 * Minute, Day = 24 * Hour, Week = 7 * Day, Month = 30 * Day;
constexpr const char *DeviceStart = "device_start", *StartTime = "device_start_time", *Trust = "device_clock_trust",
                     *Shown = "device_clock_shown", *Seen = "device_time_seen", *Sure = "device_time_sure",
                     *Since = "device_clock_since", *Leap = "device_clock_leap", *LeapEnd = "device_clock_leap_end";

// What the game goes by, from what was written down last until now.
class Reckoning {
public:
    // Told: by a server, since the device started; or before that, and the clock is as far ahead as it was then.
    enum : std::uint8_t { Right, Wrong, Told, Ahead };

    // Writes it down, so that the next one goes on from here.
    static Reckoning Update() {
        Reckoning now;
        now.WriteDown();
        return now;
    }
    static void TakeFromServer(std::int64_t time) {
        Reckoning now;
        now.Take(time, Told);
        now.WriteDown();
    }
    std::int64_t Time() const { return time; }
    bool IsTold() const { return trust == Told; }

private:
    Reckoning() {
        // Where nobody can tell when that was, each start of the game counts.
        const bool isNew = start.empty() ? !TimerService::IsKnown() : prefs.GetString(DeviceStart) != start;
        if (time == 0)
            Take(shown); // who has just got the game got it from a network
        else if (isNew)
            Begin();
        else
            GoOn();
    }
    void WriteDown() const {
        prefs.SetString(DeviceStart, start);
        prefs.SetLong(StartTime, time - elapsed);
        prefs.SetInt(Trust, trust);
        prefs.SetLong(Shown, shown);
        prefs.SetLong(Seen, time);
        prefs.SetLong(Sure, sure);
        prefs.SetLong(Since, since);
        prefs.SetLong(Leap, leap);
        prefs.SetLong(LeapEnd, leapEnd);
    }
    void Take(std::int64_t certain, int as = Right) {
        time = sure = since = certain;
        trust = as;
        leap = 0;
    }
    // The device was off, and nobody knows how long.
    void Begin() {
        const std::int64_t last = prefs.GetLong(Shown), off = shown - last;
        if (trust >= Told && last > time + Hour && off >= 0 && off <= Week) {
            Pass(off);
            trust = Ahead;
            return;
        }
        if (CanBe()) return Believe();
        if (trust == Wrong && off > Week && shown > time) return Take(shown); // nobody has put it right for so long
        const bool goesOn = off >= 0 && off <= Week;
        if (goesOn) Pass(off);
        if (trust != Wrong || !goesOn) since = time;
        trust = Wrong;
        LookHowLong();
    }
    void GoOn() {
        Pass(prefs.GetLong(StartTime) + elapsed - time);
        if (CanBe() && (trust == Wrong || shown < time - Hour)) return Believe();
        LookHowLong();
    }
    void Pass(std::int64_t passed) {
        time += passed;
        sure += passed;
    }
    // It was ahead by some days, which looked as if he had been away. In the week after that it may still go back.
    bool IsLeapUndone() const {
        const std::int64_t back = time - shown;
        return leap > 0 && time < leapEnd + Week && back <= leap + Minute && back >= leap - leap / 5;
    }
    bool CanBe() const {
        if (IsLeapUndone()) return true;
        // Behind the last time it is right only about where it would be if it had never leapt ahead.
        const bool isPutRight = shown - sure <= (time - sure) / 5;
        return shown >= sure - Minute && (shown >= time - Minute || isPutRight) &&
               (shown <= time + Week || start.empty());
    }
    // He may have been away, or his clock is ahead: then it may be put right until tomorrow.
    void Believe() {
        const std::int64_t gone = shown - time;
        if (gone < -Hour) leap = 0;
        if (gone >= Day) {
            leap = gone;
            leapEnd = shown;
        }
        if (gone > Hour) {
            sure = time;
            since = shown;
        } else
            sure = gone < 0 ? shown : sure + gone;
        time = shown;
        trust = Right;
    }
    void LookHowLong() {
        const std::int64_t stands = time - since;
        if (trust != Wrong && stands >= Day) sure = time;
        if (trust == Wrong && stands >= (shown > time ? Week : Month)) Take(shown);
    }

    const std::string start = Clock::Source().StartOfDevice();
    LocalCachePrefs& prefs = LocalCachePrefs::Instance();
    const std::int64_t shown = Clock::UtcNow().UnixMilliseconds(),
                       elapsed = std::int64_t(Clock::Source().Elapsed() * 1000);
    std::int64_t time = prefs.GetLong(Seen);                             // what the game goes by
    std::int64_t sure = prefs.HasKey(Sure) ? prefs.GetLong(Sure) : time; // so late it is at least
    std::int64_t since = prefs.GetLong(Since); // when the clock began to be wrong, or leapt ahead
    std::int64_t leap = prefs.GetLong(Leap), leapEnd = prefs.GetLong(LeapEnd); // the last one by days
    int trust = prefs.GetInt(Trust);
};

// A server knows it, whenever its answer comes; then it holds until the device starts again, also without a network.
PerRun<bool> isAsking;
void AskServer() {
    if (!TarvoSdk::Instance().IsReady()) return;
    *isAsking = true;
    TarvoSdk::Instance().CloudFunction(std::string(CloudFunctions::Time), "{}");
}
void TakeServerTime(const Json& answer) {
    *isAsking = false;
    const std::int64_t now = answer["value"].IsNull() ? 0 : answer.GetLong("value");
    if (now <= 0) return;
    Reckoning::TakeFromServer(now);
    TimerSystem::ParseServerUtc(answer);
}
std::string TellTime() {
    const Reckoning now = Reckoning::Update();
    if (!now.IsTold()) AskServer();
    return Json(Json::Object{{"result", "ok"}, {"value", now.Time()}}).Write();
}
// The garden is loaded when the time is known, if that doesn't take long.
Routine WaitForServer(Promise<>::Resolver ready) {
    constexpr double patience = 3;
    const double end = Time::UnscaledNow() + patience;
    TimerSystem::RequestTime();
    if (!Reckoning::Update().IsTold()) co_await Until{[end] { return !*isAsking || Time::UnscaledNow() > end; }};
    ready.Resolve();
}

// The garden may come to another device, whose clock is right. So it knows how late it was when it was saved, by the
// hour, and when a clock was put right last.
void SaveTime() {
    constexpr std::int64_t hour = 3600;
    const DateTime putRight = TimerService::WasPutRight();
    // For the device, now and then: that is where it goes on when it starts with a clock that is behind.
    if (TimerService::UtcNow().UnixMilliseconds() > LocalCachePrefs::Instance().GetLong(Seen) + Minute)
        Reckoning::Update();
    PlayerDataPrefs::Instance().SetLong("time_seen", TimerService::UtcNow().UnixSeconds() / hour * hour);
    if (putRight != DateTime()) PlayerDataPrefs::Instance().SetLong("time_put_right", putRight.UnixSeconds());
}
void LoadTime() {
    PlayerDataPrefs& prefs = PlayerDataPrefs::Instance();
    const DateTime now = TimerService::UtcNow();
    if (DateTime::FromUnixSeconds(prefs.GetLong("time_seen")) > now)
        TimerService::SetPutRight(now);
    else if (const std::int64_t seconds = prefs.GetLong("time_put_right"); seconds > 0)
        TimerService::SetPutRight(DateTime::FromUnixSeconds(seconds));
}
} // namespace

void DeviceTime::Install() {
    TimerSystem::ServerAnswer.Answer(TellTime);
    CloudFunctions::answers.Enter(std::string(CloudFunctions::Time), TakeServerTime);
    LoadScript::waits.Enter("time", {[] {
                                auto [promise, resolver] = Promise<>::Make();
                                SceneAttachment::AttachRoutine(WaitForServer(resolver));
                                return promise;
                            }});
    SavedModules::Add({.key = "time_seen", .saveValues = SaveTime, .loadValues = LoadTime});
}
