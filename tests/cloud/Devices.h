/*
 * Runs a game on one of two separate profiles that share a cloud folder, so tests can write down
 * who plays when. Do walks through a string of one-letter events inside Play, which boots a new
 * game for each run; what a device knows in its next run has to come from its profile or the
 * cloud.
 */
#pragma once
#include "bridge/Region.h"
#include "bridge/TarvoSdkBase.h"
#include "cloud/RestoreUtils.h"
#include "cloud/ServerManager.h"
#include "definitions/Currencies.h"
#include "engine/Files.h"
#include "foundation/Game.h"
#include "game/GameLoop.h"
#include "persistence/Commit.h"
#include "persistence/ProfileFolder.h"
#include "play/driver/GamePlay.h"
#include "Purse.h"
#include "ui/UIManager.h"

// Devices of one player, A and B, each with a profile of its own. "A:sp B:s?T" has A played first, then B.
struct Devices {
    ProfileFolder profiles[2], cloud;
    bool hasBegun[2]{};
    std::string country = "us";

    // The services are set before Boot, so the game finds its cloud and country when it starts.
    // The exchange marks the device as begun and yields the old value: "home" for the first run,
    // "first" for later ones.
    void Play(std::size_t which, const std::function<void(GamePlay&)>& call) {
        GamePlay play(std::exchange(hasBegun[which], true) ? "first" : "home", 1, profiles[which].path);
        play.Service("folder", cloud.path);
        play.Service("country", country);
        play.Boot();
        play.Wait(1);
        call(play);
    }
    static void SignIn(GamePlay& play) {
        RestoreUtils::SignInWith(ServerlessConnect::IsCN() ? "qq" : TarvoSdk::ProviderID_Google);
        play.Wait(1);
        if (UIManager::GetUIByPrefabName("UIPanel_EasyPopup")) play.Tap("UIPanel_EasyPopup/btn");
        play.Wait(1);
    }
    void Do(std::size_t which, const std::string& events) {
        // Read before Play, which sets the flag. The coins are set to 0 in a device's first run,
        // so later sums show who earned what.
        const bool isFirst = !hasBegun[which];
        Play(which, [&](GamePlay& play) {
            if (isFirst) Currencies::SetCurrencyAmount(CurrencyID::Emblems, 0);
            for (const char event : events) {
                SCOPED_TRACE(event);
                switch (event) {
                case 's':
                    SignIn(play);
                    break;
                case 'p': // a coin for each time on A, a hundred on B
                    Currencies::SetCurrencyAmount(CurrencyID::Emblems, Coins() + (which == 0 ? 1 : 100));
                    EXPECT_TRUE(Commit());
                    break;
                case 'o':
                case 'n':
                    play.Service("offline", event == 'o' ? "true" : "false");
                    play.Wait(1);
                    break;
                case 'w':
                    play.Wait(70);
                    break;
                case 'd':
                    play.MoveClock(86400);
                    break;
                case '?':
                case '!':
                    EXPECT_EQ(ServerManager::Question().has_value(), event == '?');
                    break;
                case 'T':
                case 'K':
                    ServerManager::Choose(event == 'T');
                    play.Wait(2);
                    break;
                case 'x':
                    // Leaves without the shutdown tasks, as if the game was killed.
                    return;
                }
            }
            GameLoop::RunShutdownTasks();
        });
    }
    // Somebody else changes a document of the account.
    void ChangeOnline(const std::string& name, const std::function<void(Json&)>& change) const {
        // Looks in all folders of the cloud and rewrites each file of that name; without one,
        // change isn't called.
        for (const auto& entry : std::filesystem::recursive_directory_iterator(cloud.path)) {
            if (entry.path().filename() != name + ".json") continue;
            Json document = Files::ReadJson(entry.path());
            change(document);
            Files::Write(entry.path(), document.Write());
        }
    }
    // Starts the game once more, so this is what a new boot finds, not what the last run held in
    // memory.
    int CoinsOf(std::size_t which) {
        int coins = 0;
        Play(which, [&](GamePlay&) { coins = Coins(); });
        return coins;
    }
};
