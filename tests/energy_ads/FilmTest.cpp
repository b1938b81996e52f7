/*
 * Follows a film from AdManager::PlayAd to its reward, with the services answering by themselves
 * or, set to "hold", through messages that the test sends to TarvoSdkListener. The fixture counts
 * rewards in seen and checks that no film, pause or silenced music stays behind. The cases cover
 * answers that are late, doubled, out of order or absent, the film shown on coming home, and the
 * notice that offers a missed one again.
 */
#include "bridge/TarvoSdkListener.h"
#include "energy_ads/UIPanel_TopNoticeBar.h"
#include "foundation/EnumNames.h"
#include "foundation/Game.h"
#include "play/driver/GamePlay.h"
#include "purchases/InnerMetrics.h"
#include "ui/AdManager.h"
#include "ui/Messages.h"
#include "ui/MusicManager.h"
#include "ui/UIManager.h"

namespace {
using Tag = AdManager::ADTag;

struct Films : testing::Test {
    GamePlay play;
    int seen = 0;
    Films() { play.Boot(); }
    void Watch() {
        AdManager::PlayAd(Tag::InAppMessage, [this] { ++seen; });
    }
    static void ExpectGameGoesOn(const std::string& after) {
        EXPECT_FALSE(AdManager::AdIsPlaying()) << after;
        EXPECT_FALSE(Game::IsSimulationPaused()) << after;
        EXPECT_FALSE(MusicManager::Is(MusicManager::AudioStateID::Paused)) << after;
    }
    // Speaks in place of the services. In onAdShow the number stands before the tag, in adDidClose
    // after it; it is 2 for films that pay and 1 for the one on coming home.
    static void Say(const char* message, const char* text) { TarvoSdkListener::Receive(message, text); }
};

TEST_F(Films, AreRewardedWhenTheyWereSeenAndNobodyWaitsForLong) {
    constexpr std::pair<const char*, int> answers[] = {
        {"succeed", 1}, {"cancel", 0}, {"fail", 0}, {"hold", 0}, {"none", 0}};
    for (const auto& [answer, rewards] : answers) {
        play.Service("ads", answer);
        seen = 0;
        Watch();
        // Longer than the game waits for a film that doesn't show up, as "hold" needs.
        play.Wait(6);
        EXPECT_EQ(seen, rewards) << answer;
        ExpectGameGoesOn(answer);
    }
    play.Service("ads", "succeed");
    play.Service("offline", "true");
    seen = 0;
    Watch();
    play.Wait(1);
    EXPECT_EQ(seen, 0);
    ExpectGameGoesOn("offline");
    // Of all these tries one film was seen, and the failed ones must not be counted.
    EXPECT_EQ(InnerMetrics::Instance().NumAdsWatched, 1);
}

TEST_F(Films, PayOnceHoweverTheServicesTellIt) {
    play.Service("ads", "hold");
    Watch();
    // Asked for while the first is still pending, so it must be dropped and not paid later.
    AdManager::PlayAd(Tag::InAppMessage, [] { ADD_FAILURE() << "one film for two taps"; });
    Say("onAdShow", "2|InAppMessage");
    // Once a film is known to have begun, the short wait for its start no longer ends it.
    play.Wait(10);
    EXPECT_TRUE(Game::IsSimulationPaused()) << "a film is on";
    Say("adDidClose", "InAppMessage|2");
    ExpectGameGoesOn("its end");
    EXPECT_EQ(seen, 0);
    Say("onReceiveReward", "0|1|InAppMessage");
    EXPECT_EQ(seen, 1) << "late, but he has seen it";
    Say("onReceiveReward", "0|1|InAppMessage");
    EXPECT_EQ(seen, 1) << "told twice";

    Watch();
    Say("onAdShow", "2|InAppMessage");
    // Even a film that has begun is given up in the end, here within 130 seconds.
    play.Wait(130);
    ExpectGameGoesOn("a film that never tells its end");
}

// Nobody waited for the first any longer, and asked for another.
TEST_F(Films, PayForWhatTheyWereAskedForHoweverSlowTheyAre) {
    play.Service("ads", "hold");
    // With the same tag for both, the messages alone don't tell the two requests apart, yet each
    // must be paid once although every reward is told twice.
    for (const Tag second : {Tag::Order, Tag::InAppMessage}) {
        seen = 0;
        int seenSecond = 0;
        Watch();
        play.Wait(6);
        AdManager::PlayAd(second, [&] { ++seenSecond; });
        play.Wait(6);
        for (const std::string& tag : {std::string("InAppMessage"), std::string(EnumNames<Tag>::Of(second))}) {
            Say("onAdShow", ("2|" + tag).c_str());
            for (int told = 0; told < 2; ++told) Say("onReceiveReward", ("0|1|" + tag).c_str());
            Say("adDidClose", (tag + "|2").c_str());
        }
        EXPECT_EQ(seen, 1);
        EXPECT_EQ(seenSecond, 1);
        ExpectGameGoesOn("both");
    }
}

// Whom the server has chosen sees one when he comes home. The world waits, but not for one that never comes.
TEST_F(Films, WelcomeSomePlayersHome) {
    play.Service("remote.enable_interstitial", "1");
    play.Service("remote.user_layer", "11");
    // The choice of players is set before this restart, so that the game finds it when it begins.
    play.Restart();
    play.Service("ads", "hold");
    for (const bool comes : {true, false}) {
        play.Set("area", "Level_Zoo");
        EXPECT_FALSE(AdManager::AdIsPlaying());
        play.Set("area", "Level_Home");
        EXPECT_TRUE(AdManager::AdIsPlaying());
        if (comes) {
            Say("onAdShow", "1|FinishLevel");
            play.Wait(10);
            EXPECT_TRUE(Game::IsSimulationPaused());
            Say("adDidClose", "FinishLevel|1");
        } else
            play.Wait(6);
        EXPECT_FALSE(AdManager::AdIsPlaying()) << comes;
        // Counted in the first round, when the film was shown; the one that never came adds
        // nothing.
        EXPECT_EQ(InnerMetrics::Instance().NumInterstitialWatched, 1);
    }
}

// Who asked when there was none is told when there is one, as long as it still gives something.
TEST_F(Films, AreOfferedAgainWhenOneIsThere) {
    std::vector<RewardItem> gives{{"Coins", 7}};
    const auto miss = [&] {
        play.Service("ads", "none");
        // gives is a function, so the gifts are looked up when the notice is due and not when the
        // film was asked for.
        AdManager::PlayAd(Tag::InAppMessage, [this] { ++seen; }, {.gives = [&] { return gives; }});
        play.Wait(2);
        play.Service("ads", "succeed");
        play.Wait(5);
    };
    miss();
    const auto isOffered = [] { return bool(UIManager::TryGetUI<UIPanel_TopNoticeBar>()); };
    EXPECT_TRUE(isOffered());
    for (const char* answer : {"cancel", "succeed"}) {
        play.Service("ads", answer);
        play.Tap("UIPanel_TopNoticeBar/btn_Goto");
        play.Wait(3);
        // A film he leaves keeps the offer standing; one he has seen ends it.
        EXPECT_EQ(isOffered(), seen == 0) << answer;
    }
    EXPECT_EQ(seen, 1);
    gives.clear();
    miss();
    EXPECT_FALSE(isOffered()) << "it is pointless by now";
    EXPECT_EQ(seen, 1);
}

// Something is in the way when the first one is there, and he misses another meanwhile.
TEST_F(Films, OfTwoThatWereMissedTheNewerIsOffered) {
    std::string got;
    UIPanel_EasyPopup::Open({.title = "in the way"});
    for (const auto& [tag, name] : {std::pair(Tag::InAppMessage, "first"), {Tag::PayShop, "second"}}) {
        play.Service("ads", "none");
        // The callback runs long after this round of the loop, so it holds its own copy of the
        // name.
        AdManager::PlayAd(tag, [&got, name = std::string(name)] { got += name; },
                          {.gives = [] { return std::vector<RewardItem>{{"Coins", 7}}; }});
        play.Wait(1);
        play.Service("ads", "succeed");
        play.Wait(5);
    }
    // Closes the popup, and only then is there room for the notice.
    play.Tap("UIPanel_EasyPopup/btn");
    play.Wait(5);
    play.Tap("UIPanel_TopNoticeBar/btn_Goto");
    play.Wait(10);
    EXPECT_EQ(got, "second");
    // The older one isn't offered afterwards either.
    EXPECT_FALSE(UIManager::TryGetUI<UIPanel_TopNoticeBar>());
}
} // namespace
