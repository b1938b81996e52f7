#include "persistence/Install.h"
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

// There is no server to ask. The device's clock is believed once each time the device starts; from then on real seconds
// count, also while the game is closed: whoever sets the clock meanwhile gains and loses nothing.
std::string TellServerTime() {
    LocalCachePrefs& prefs = LocalCachePrefs::Instance();
    const std::string start = Clock::Source().StartOfDevice();
    const auto elapsed = std::int64_t(Clock::Source().Elapsed() * 1000);
    if (start.empty() || prefs.GetString("device_start") != start) {
        prefs.SetString("device_start", start);
        prefs.SetLong("device_start_time", Clock::UtcNow().UnixMilliseconds() - elapsed);
    }
    return Json(Json::Object{{"result", "ok"}, {"value", prefs.GetLong("device_start_time") + elapsed}}).Write();
}
} // namespace

void InstallPersistence() {
    TimerSystem::ServerAnswer.Answer(TellServerTime);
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
