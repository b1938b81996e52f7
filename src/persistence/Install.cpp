/*
 * Enters what has to happen when the game loads and saves: the device's time, the player and the
 * push setting each get their part. Tidying the garden and loading the modules are entered for the
 * same moment, the tidying first, as it brings over keys that the modules may read.
 */
#include "persistence/Install.h"
#include "bridge/UPushNotification.h"
#include "engine/Moments.h"
#include "foundation/Clock.h"
#include "foundation/DevTools.h"
#include "persistence/DeviceTime.h"
#include "persistence/GardenDocument.h"
#include "persistence/Player.h"
#include "persistence/SavedModules.h"

namespace {
void LoadPlayer() {
    QZUserModel::Player::Instance().Load();
    PlayerDataPrefs& prefs = PlayerDataPrefs::Instance();
    // DeviceTime compares the clock with this moment: one that shows an earlier time is taken as
    // wrong, without asking.
    if (prefs.CheckNewPlayer()) prefs.SetString("m_first_session", QZDate::UtcNow().ToString());
}
} // namespace

void InstallPersistence() {
    DeviceTime::Install();
    Moments::Enter("load", "player data", GardenDocument::Tidy);
    Moments::Enter("load", "player data", SavedModules::Load);
    SavedModules::Add(
        {.key = "uid", .saveValues = [] { QZUserModel::Player::Instance().Save(); }, .loadValues = LoadPlayer});
    SavedModules::Add({.key = "f_push",
                       .saveValues = [] { PlayerDataPrefs::Instance().SetBool("f_push", UPushNotification::IsOn()); },
                       .loadValues =
                           [] {
                               PlayerDataPrefs& prefs = PlayerDataPrefs::Instance();
                               // Without a saved choice the setting stays as it is; GetBool alone
                               // couldn't tell a missing key from one that says no.
                               if (prefs.HasKey("f_push")) UPushNotification::SetOn(prefs.GetBool("f_push"));
                           }});
    DevTools::AddState("level", [] { return PlayerLevel(); });
}
