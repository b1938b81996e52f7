/*
 * Turns gathered experience into levels and carries the player's values to and from
 * PlayerDataPrefs. Save only stages them there, while a gain of experience asks AutoCommit to put
 * the progress down.
 */
#include "persistence/Player.h"
#include "bridge/TarvoSdkBase.h"
#include "engine/Moments.h"
#include "foundation/Game.h"
#include "foundation/Guid.h"
#include "foundation/Sum.h"
#include "persistence/Commit.h"
#include "persistence/Prefs.h"

void QZUserModel::Player::UpdateExprience(int delta) {
    if (delta <= 0 || !Game::InAHomeArea()) return;
    curentExperience = Sum(std::max(curentExperience, 0), delta);
    // Needs of 10 and 20 for levels 1 and 2 turn a gain of 35 into level 3 with 5 left, and
    // "level-up" runs twice. The next level must exist, and a need below 1 ends the loop, which
    // would otherwise climb without using anything up.
    while (RequireExperience(curentLevel + 1)) {
        const int need = RequireNextExprience();
        if (need < 1 || curentExperience < need) break;
        ++curentLevel;
        uiShowCurentExperience = curentExperience -= need;
        Moments::Run("level-up");
    }
    AutoCommit::Soon();
}

void QZUserModel::Player::Save() const {
    PlayerDataPrefs& prefs = PlayerDataPrefs::Instance();
    prefs.SetString("uid", Id);
    prefs.SetInt("lv", curentLevel);
    prefs.SetInt("exp", curentExperience);
    prefs.SetString("user_name", Name);
    prefs.SetString("user_profile", ProfilePicUrl);
}
void QZUserModel::Player::Load() {
    PlayerDataPrefs& prefs = PlayerDataPrefs::Instance();
    Id = prefs.GetString("uid");
    if (Id.empty()) {
        Id = TarvoSdk::Instance().GetConfig(TarvoSdk::Config::UserID);
        // "_" counts as no id, just like an empty one.
        if (Id.empty() || Id == "_") {
            Id = NewGuid();
            Log::Error("[LocalTestUser]Uid create Error! replace id：" + Id);
        }
    }
    GameRun::Current().errors.who = Id;
    Name = prefs.GetString("user_name");
    ProfilePicUrl = prefs.GetString("user_profile", "AlbumMan1");
    curentLevel = std::max(1, prefs.GetInt("lv", 1));
    curentExperience = uiShowCurentExperience = prefs.GetInt("exp");
}
