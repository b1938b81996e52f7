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
constexpr std::int64_t Minute = 60'000, Hour = 60 * Minute, Day = 24 * Hour, Week = 7 * Day;
constexpr const char *DeviceStart = "device_start", *StartTime = "device_start_time", *Trust = "device_clock_trust",
                     *Shown = "device_clock_shown", *Seen = "device_time_seen";
// With the garden, in seconds.
constexpr std::int64_t AnHour = 3600;
constexpr const char *TimeSeen = "time_seen", *PutRight = "time_put_right", *WrongSince = "time_wrong_since",
                     *Leap = "time_leap";

// What the game goes by, from what was written down last until now.
class Reckoning {
public:
    // Told: by a server, since the device started. Wrong: so the player says, or a server did before that. SetBack: it
    // was right when the device started. Of that and of a doubtful one he is asked.
    enum : std::uint8_t { Right, Doubtful, Told, Wrong, SetBack };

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
    // The garden comes from another device, and was saved there at that time.
    static void Meet(std::int64_t garden) {
        Reckoning now;
        now.GoOnFrom(garden);
        now.WriteDown();
    }
    static void TakeAnswer(bool isRight) {
        Reckoning now;
        now.Take(isRight ? now.shown : now.time, isRight || now.trust == SetBack ? Right : Wrong);
        now.WriteDown();
    }
    std::int64_t Time() const { return time; }
    bool IsTold() const { return trust == Told; }
    bool IsInDoubt() const { return trust == Doubtful || (trust == SetBack && Doubt() == Doubtful); }

private:
    Reckoning() {
        // Where nobody can tell when that was, each start of the game counts.
        const bool isNew = start.empty() ? !TimerService::IsKnown() : prefs.GetString(DeviceStart) != start;
        if (time == 0)
            Take(shown, Right); // who has just got the game got it from a network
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
    }
    void Take(std::int64_t certain, int as) {
        time = certain;
        trust = as;
    }
    // The device was off, and nobody knows how long.
    void Begin() {
        const std::int64_t off = shown - last;
        const bool goesOn = off >= 0 && off <= Week, isKnown = (trust == Told || trust == Wrong) && goesOn;
        if (CanBe() && !(isKnown && last > time + Hour)) return Believe();
        if (goesOn) time += off; // a wrong clock tells that, too
        trust = isKnown ? Wrong : Doubt();
    }
    void GoOn() {
        const std::int64_t passed = prefs.GetLong(StartTime) + elapsed - time, moved = shown - last - passed;
        time += passed;
        if (trust == Told || std::abs(moved) < Hour) return;
        // Somebody has set it. That moves no time ahead, but a wrong one may be right now.
        if (trust == Right || trust == SetBack)
            trust = shown < time - Hour ? SetBack : Right;
        else if (CanBe())
            Believe();
        else
            trust = Doubt();
    }
    void GoOnFrom(std::int64_t garden) {
        if (trust == Told || garden < time + Day) return;
        time = garden;
        if (CanBe()) return Believe();
        if (trust == Right) trust = Doubt();
    }
    // Before his garden began nobody had one. So a device that has forgotten the time needn't ask for it.
    int Doubt() const {
        const auto began = DateTime::Parse(PlayerDataPrefs::Instance().GetString("m_first_session"));
        return began && shown < began->UnixMilliseconds() ? Wrong : Doubtful;
    }
    // He may have been away for some days. That time goes back is nothing that he needn't be asked about.
    bool CanBe() const { return shown > time - Hour && shown < time + Week; }
    void Believe() { Take(std::max(time, shown), Right); }

    const std::string start = Clock::Source().StartOfDevice();
    LocalCachePrefs& prefs = LocalCachePrefs::Instance();
    const std::int64_t shown = Clock::UtcNow().UnixMilliseconds(),
                       elapsed = std::int64_t(Clock::Source().Elapsed() * 1000);
    const std::int64_t last = prefs.GetLong(Shown); // by the clock
    std::int64_t time = prefs.GetLong(Seen);        // what the game goes by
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
    Reckoning::Meet(PlayerDataPrefs::Instance().GetLong(TimeSeen) * 1000);
    TimerSystem::RequestTime();
    ready.Resolve();
}

// The garden may come to another device, whose clock is right. So it knows how late it was when it was saved, by the
// hour, since when that has been wrong, and what became of times that were wrong before.
void SaveTime() {
    PlayerDataPrefs& garden = PlayerDataPrefs::Instance();
    const DateTime now = TimerService::UtcNow(), putRight = TimerService::WasPutRight();
    // For the device, now and then: that is where it goes on when it starts with a clock that is behind.
    if (now.UnixMilliseconds() > LocalCachePrefs::Instance().GetLong(Seen) + Minute) Reckoning::Update();
    garden.SetLong(TimeSeen, now.UnixSeconds() / AnHour * AnHour);
    if (putRight != DateTime()) garden.SetLong(PutRight, putRight.UnixSeconds());
    if (const TimerService::Leap& leap = TimerService::LastLeap(); leap.seconds > 0)
        garden.SetCustomObject(Leap, Json::Object{{"from", leap.from.UnixSeconds()},
                                                  {"to", leap.to.UnixSeconds()},
                                                  {"by", std::int64_t(leap.seconds)}});
    // It stays wrong until he has said that the clock, which he has set meanwhile, is right now.
    const int trust = LocalCachePrefs::Instance().GetInt(Trust);
    const bool isWrong = trust == Reckoning::Wrong || trust == Reckoning::Doubtful;
    if (isWrong == garden.IsExistKey(WrongSince)) return;
    isWrong ? garden.SetLong(WrongSince, now.UnixSeconds()) : garden.ClearKey(WrongSince);
}
void LoadTime() {
    PlayerDataPrefs& garden = PlayerDataPrefs::Instance();
    const auto saved = [&](const char* key) { return DateTime::FromUnixSeconds(garden.GetLong(key)); };
    const DateTime now = TimerService::UtcNow(), seen = saved(TimeSeen);
    if (seen > now)
        TimerService::SetPutRight(now);
    else if (garden.GetLong(PutRight) > 0)
        TimerService::SetPutRight(saved(PutRight));
    if (const Json leap = garden.GetCustomObject(Leap); !leap.IsNull())
        TimerService::SetLeap({DateTime::FromUnixSeconds(leap.GetLong("from")),
                               DateTime::FromUnixSeconds(leap.GetLong("to")), double(leap.GetLong("by"))});
    const bool isWrong = garden.IsExistKey(WrongSince);
    TimerService::SetWrongSince(isWrong ? saved(WrongSince) : now);
    if (isWrong && LocalCachePrefs::Instance().GetInt(Trust) != Reckoning::Wrong && now > seen + 2 * AnHour)
        TimerService::SetLeap({saved(WrongSince), seen + AnHour, now - seen});
}
} // namespace

bool DeviceTime::IsInDoubt() {
    return Reckoning::Update().IsInDoubt();
}
void DeviceTime::Answer(bool isRight) {
    Reckoning::TakeAnswer(isRight);
    TimerSystem::RequestTime();
}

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
