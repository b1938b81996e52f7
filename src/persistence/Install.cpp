#include "persistence/Install.h"
#include "bridge/CloudFunctions.h"
#include "bridge/DeviceKeys.h"
#include "bridge/UPushNotification.h"
#include "engine/Moments.h"
#include "foundation/Clock.h"
#include "foundation/DevTools.h"
#include "foundation/TimerSystem.h"
#include "persistence/Player.h"
#include "persistence/SavedModules.h"

namespace {
void LoadPlayer() {
    QZUserModel::Player::Instance().Load();
    PlayerDataPrefs& prefs = PlayerDataPrefs::Instance();
    if (prefs.CheckNewPlayer()) prefs.SetString("m_first_session", QZDate::UtcNow().ToString());
}

// There is no server to ask, so the device's clock is believed when the device starts. From then on real seconds count,
// also while the game is closed: whoever sets the clock meanwhile gains and loses nothing. Only a clock that was surely
// wrong then may be corrected, once: it was behind the last time that the game knows, or far ahead of it.
struct DeviceStart {
    enum : std::uint8_t { Right, Behind, Ahead };
    static constexpr std::int64_t Hour = 3'600'000, Day = 24 * Hour;
    LocalCachePrefs& prefs = LocalCachePrefs::Instance();
    const std::string start = Clock::Source().StartOfDevice();
    const std::int64_t elapsed = std::int64_t(Clock::Source().Elapsed() * 1000);

    void Believe(std::int64_t now, int clock = Right) {
        prefs.SetLong("device_start_time", now - elapsed);
        prefs.SetInt("device_start_clock", clock);
    }
    std::int64_t Now() const { return prefs.GetLong("device_start_time") + elapsed; }
};
std::string TellServerTime() {
    DeviceStart device;
    const std::int64_t shown = Clock::UtcNow().UnixMilliseconds();
    // Where nobody can tell when that was, each start of the game counts.
    if (device.start.empty() ? !TimerService::IsKnown() : device.prefs.GetString("device_start") != device.start) {
        device.prefs.SetString("device_start", device.start);
        const std::int64_t seen = device.prefs.GetLong("device_time_seen"), away = seen > 0 ? shown - seen : 0;
        if (away < 0)
            device.Believe(shown, DeviceStart::Behind);
        else
            device.Believe(shown, away > 7 * DeviceStart::Day ? DeviceStart::Ahead : DeviceStart::Right);
    }
    const std::int64_t corrected = shown - device.Now();
    const int clock = device.prefs.GetInt("device_start_clock");
    if ((clock == DeviceStart::Behind && corrected > DeviceStart::Hour) ||
        (clock == DeviceStart::Ahead && corrected < -DeviceStart::Day))
        device.Believe(shown);
    device.prefs.SetLong("device_time_seen", device.Now());
    return Json(Json::Object{{"result", "ok"}, {"value", device.Now()}}).Write();
}
// A server knows it, whenever its answer comes; then it holds until the device starts again, also without a network.
void TakeServerTime(const Json& answer) {
    const std::int64_t now = answer["value"].IsNull() ? 0 : answer.GetLong("value");
    if (now <= 0) return;
    DeviceStart().Believe(now);
    TimerSystem::ParseServerUtc(answer);
}
} // namespace

void InstallPersistence() {
    TimerSystem::ServerAnswer.Answer(TellServerTime);
    CloudFunctions::answers.Enter("date", TakeServerTime);
    for (const char* key : {"device_start", "device_start_time", "device_start_clock", "device_time_seen"})
        DeviceKeys::Add(LocalCachePrefs::Instance().Combine(key));
    Moments::Enter("load", "player data", SavedModules::Load);
    SavedModules::Add(
        {.key = "uid", .saveValues = [] { QZUserModel::Player::Instance().Save(); }, .loadValues = LoadPlayer});
    SavedModules::Add({.key = "f_push",
                       .saveValues = [] { PlayerDataPrefs::Instance().SetBool("f_push", UPushNotification::IsOn()); },
                       .loadValues =
                           [] {
                               PlayerDataPrefs& prefs = PlayerDataPrefs::Instance();
                               if (prefs.HasKey("f_push")) UPushNotification::SetOn(prefs.GetBool("f_push"));
                           }});
    DevTools::AddState("level", [] { return QZUserModel::Player::Instance().curentLevel; });
}
