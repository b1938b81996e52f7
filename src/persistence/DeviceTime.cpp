#include "persistence/DeviceTime.h"
#include "bridge/CloudFunctions.h"
#include "foundation/TimerSystem.h"
#include "persistence/SavedModules.h"

namespace {
constexpr std::int64_t Minute = 60'000, Hour = 60 * Minute, Day = 24 * Hour, Week = 7 * Day; // all in milliseconds
constexpr const char *DeviceStart = "device_start", *StartTime = "device_start_time", *Kind = "device_start_clock",
                     *Seen = "device_time_seen", *Sure = "device_time_sure", *Since = "device_clock_since",
                     *Leap = "device_clock_leap", *First = "device_time_first";

class Reckoning {
public:
    enum : std::uint8_t { Right, Behind, Ahead };

    Reckoning() {
        // Where nobody can tell when that was, each start of the game counts.
        const bool isNew = start.empty() ? !TimerService::IsKnown() : prefs.GetString(DeviceStart) != start;
        if (isNew) {
            prefs.SetString(DeviceStart, start);
            Begin();
        } else {
            GoOn();
            if (IsPutRight()) Believe();
        }
    }
    ~Reckoning() {
        prefs.SetLong(StartTime, time - elapsed);
        prefs.SetInt(Kind, kind);
        prefs.SetLong(Seen, time);
        prefs.SetLong(Sure, sure);
        prefs.SetLong(Since, since);
        prefs.SetLong(Leap, leap);
        prefs.SetLong(First, first);
    }
    void Take(std::int64_t certain) {
        Set(certain, Right);
        sure = time;
        if (first == 0 || time < first) first = time;
    }
    Json Answer() const {
        Json answer = Json::Object{{"result", "ok"}, {"value", time}};
        if (kind != Ahead) return answer;
        answer.Set("leap", leap);
        answer.Set("leapt", since);
        return answer;
    }

private:
    void Set(std::int64_t to, int as) {
        time = since = to;
        kind = as;
        leap = 0;
    }
    // Real seconds have passed since it was asked last.
    void GoOn() {
        const std::int64_t now = prefs.GetLong(StartTime) + elapsed;
        sure += now - time;
        time = now;
        // A clock from before the game was here is that of an empty battery, and has to stand for longer.
        if (time - since < (kind == Behind && shown < first ? Week : Day)) return;
        if (kind != Right) Set(kind == Behind ? shown : time, Right);
        sure = time;
    }
    // The device was off, and nobody knows how long.
    void Begin() {
        if (time == 0) return Take(shown); // who has just got the game got it from a network
        const bool goesOn = shown >= time && shown <= time + Week;
        if (goesOn && shown - since >= Day) { // the clock of then has stood for a day
            leap = 0;
            kind = Right;
            sure = time;
        }
        const std::int64_t doubted = goesOn && kind == Ahead ? since : shown;
        Believe();
        if (kind == Ahead) since = doubted;
    }
    void Believe() {
        const std::int64_t last = time - leap;
        if (shown < sure - Minute) return Set(last, Behind);
        if (shown <= last + Week || start.empty()) return Set(shown, Right); // there he may just have been away
        Set(shown, Ahead);
        leap = shown - last;
    }
    // Only one that was wrong when the device started is, and not beyond what has surely passed since.
    bool IsPutRight() const { return shown >= sure - Minute && (kind == Behind || shown < time - Hour); }

    const std::string start = Clock::Source().StartOfDevice();
    LocalCachePrefs& prefs = LocalCachePrefs::Instance();
    const std::int64_t shown = Clock::UtcNow().UnixMilliseconds(),
                       elapsed = std::int64_t(Clock::Source().Elapsed() * 1000);
    std::int64_t time = prefs.GetLong(Seen); // the last one that the game knows
    // So late it is at least, unless a wrong clock has stood for a day.
    std::int64_t sure = prefs.HasKey(Sure) ? prefs.GetLong(Sure) : time;
    std::int64_t since = prefs.GetLong(Since); // when the clock was believed last
    int kind = prefs.GetInt(Kind);
    std::int64_t leap = prefs.GetLong(Leap);   // how far ahead of the last certain time it is
    std::int64_t first = prefs.GetLong(First); // when the game came here
};

std::string TellTime() {
    return Reckoning().Answer().Write();
}
// A server knows it, whenever its answer comes; then it holds until the device starts again, also without a network.
void TakeServerTime(const Json& answer) {
    const std::int64_t now = answer["value"].IsNull() ? 0 : answer.GetLong("value");
    if (now <= 0) return;
    Reckoning().Take(now);
    TimerSystem::ParseServerUtc(answer);
}

// The garden may come to another device, whose clock is right. So it knows how late it was when it was saved, by the
// hour, and when a clock was put right last.
void SaveTime() {
    constexpr std::int64_t hour = 3600;
    const DateTime putRight = TimerService::WasPutRight();
    // For the device, now and then: that is where it goes on when it starts with a clock that is behind.
    if (TimerService::UtcNow().UnixMilliseconds() > LocalCachePrefs::Instance().GetLong(Seen) + Minute) Reckoning();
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
    CloudFunctions::answers.Enter("date", TakeServerTime);
    SavedModules::Add({.key = "time_seen", .saveValues = SaveTime, .loadValues = LoadTime});
}
