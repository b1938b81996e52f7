/*
 * Plays through dated activities while the clock moves on and the server sends them, and carries
 * their progress from one device to another. The first test adds activities through a watcher
 * before the boot, feeds them a document by remote keys and looks at their state hour by hour. The
 * second uses two devices that share one online garden, once with the garden as it is saved now
 * and once without the part that holds the progress.
 */
#include "cloud/Devices.h"
#include "foundation/TimerSystem.h"
#include "game/Boot.h"
#include "liveops/activities/Activity_CrossPromotion.h"
#include "liveops/activities/ActivitySystem.h"
#include "QuietRun.h"
#include "waiting/liveops/Activity_CycleGift2.h"
#include "waiting/liveops/Activity_Jigsaw.h"
#include "waiting/liveops/Activity_SignIn.h"
#include "waiting/liveops/Activity_TaskPass.h"

namespace {
// Those that the game doesn't list, too.
struct WithActivities : GamePlay::Watcher {
    // The hook has to be in place before the activities are set up, which is why the watcher is
    // handed over before Boot.
    void RunBegins() override {
        TrialFeature::Instance().install = [] {
            ActivitySystem::Add<Activity_SignIn>("activity_sign_in", "SignIn");
            ActivitySystem::Add<Activity_TaskPass>("trial_pass", "TaskPass");
            ActivitySystem::Add<Activity_Jigsaw>("trial_jigsaw", "Jigsaw");
            ActivitySystem::Add<Activity_CycleGift2>("trial_gifts", "CycleGift2");
        };
    }
};

// The game is never started again, nor does anybody play while time passes.
TEST(ActivityPlay, TheServerBeginsAndEndsThemWhileTheGameRuns) {
    GamePlay play;
    play.Watch(std::make_shared<WithActivities>());
    play.Boot();
    // One word for each, in the order pass, jigsaw, gifts: "on" once it has begun, "soon" while it
    // is announced but hasn't begun, "-" otherwise.
    const auto states = [] {
        std::string all;
        for (const DatedActivity* activity : std::initializer_list<const DatedActivity*>{
                 &Activity_TaskPass::Instance(), &Activity_Jigsaw::Instance(), &Activity_CycleGift2::Instance()})
            all += activity->HasBegun() ? "on " : activity->IsOn() ? "soon " : "- ";
        return all;
    };
    EXPECT_EQ(states(), "- - - ");
    const DateTime now = TimerService::UtcNow();
    // Counted from one fixed moment, so the times in the document don't drift while the test goes
    // on.
    const auto hour = [&](int hours) { return (now + hours * 3600.).ToString(); };
    // One document serves all three, so it holds the tasks and pass of one, the pieces of another
    // and the packages of the third. It is announced after one hour, runs from the second to the
    // fourth, and comes again every day.
    const std::string document = Json(Json::Object{{"notice", hour(1)},
                                                   {"start", hour(2)},
                                                   {"end", hour(4)},
                                                   {"cycle", 1},
                                                   {"tasks", Json::List{Json::Object{{"id", "t"}, {"type", "feed"}}}},
                                                   {"pass", Json::Object{{"1", Json::Object()}}},
                                                   {"total_jigsaw", 3},
                                                   {"packages", Json::List{Json::Object{{"type", "free"}}}}})
                                     .Write();
    for (const char* key : {"trial_pass", "trial_jigsaw", "trial_gifts"})
        play.Service(std::string("remote.") + key, document);
    double at = 0;
    // Hours are counted from the beginning, not from the last call: exchange gives the old time
    // back and only the difference is slept. after(1.5) following after(0.5) sleeps one hour.
    const auto after = [&](double hours) {
        play.Sleep((hours - std::exchange(at, hours)) * 3600);
        play.Wait(2);
        return states();
    };
    EXPECT_EQ(after(0.5), "- - - ");
    EXPECT_EQ(after(1.5), "soon soon soon ");
    EXPECT_EQ(after(2.5), "on on on ");
    // These are hours in spite of the name. The step from 24 to 72 leaves out a whole day, in
    // which nobody looks.
    for (const double days : {0, 24, 72}) {
        EXPECT_EQ(after(2.5 + days), "on on on ");
        // The && demands that all three succeed, the || below that all three refuse the second
        // time. Each round starts afresh, so what was claimed yesterday can be claimed again.
        EXPECT_TRUE(Activity_TaskPass::Instance().TryClaimPass(1) && Activity_Jigsaw::Instance().AddJigsaw(9) &&
                    Activity_CycleGift2::Instance().ClaimReward(0));
        EXPECT_FALSE(Activity_TaskPass::Instance().TryClaimPass(1) || Activity_Jigsaw::Instance().AddJigsaw(9) ||
                     Activity_CycleGift2::Instance().ClaimReward(0));
        EXPECT_TRUE(Activity_SignIn::Instance().TrySignInNow()) << "that day has its own";
        EXPECT_EQ(after(4.5 + days), "- - - ") << "until tomorrow";
    }
    // 96 + 2.5: the fourth day after the first, at the same hour.
    EXPECT_EQ(after(98.5), "on on on ");
    // An empty document ends this one activity, and the others go on.
    play.Service("remote.trial_jigsaw", "{}");
    play.Wait(1);
    EXPECT_EQ(states(), "on - on ");
    const Silence silence;
    // Text that breaks off ends its activity too, but leaves exactly one error, which names the
    // activity.
    play.Service("remote.trial_pass", "{\"start\": ");
    play.Wait(3);
    EXPECT_EQ(states(), "- - on ");
    ErrorReport& errors = GameRun::Current().errors;
    ASSERT_EQ(errors.Count(), 1);
    EXPECT_THAT(errors.Entries().front().text, testing::HasSubstr("Activity_TaskPass"));
    errors.Clear();
}

// What he did on one device counts on the other as well, once his garden is there. Older versions saved it elsewhere.
TEST(ActivityPlay, ProgressGoesWithTheGarden) {
    constexpr const char* game = "com.hollowby.teacup";
    for (const bool isOld : {false, true}) {
        Devices devices;
        // The first device claims and saves online. The kill shows that the claim is also kept on
        // the device itself.
        devices.Play(0, [&](GamePlay& play) {
            play.Service("installed", game);
            Devices::SignIn(play);
            Activity_CrossPromotion& promotion = Activity_CrossPromotion::Instance();
            promotion.SaveNewPromotion(game);
            EXPECT_TRUE(promotion.HasPromotion() && promotion.TryClaimRewards());
            ServerManager::SaveNow();
            play.Wait(1);
            play.Kill();
            EXPECT_TRUE(Activity_CrossPromotion::Instance().Claimed());
        });
        if (isOld)
            devices.ChangeOnline("player_data", [](Json& garden) {
                Json::Object members = garden.Members();
                std::erase_if(members, [](const auto& member) { return member.first == "other_keys"; });
                garden = members;
            });
        devices.Play(1, [&](GamePlay& play) {
            play.Service("installed", game);
            Devices::SignIn(play);
            EXPECT_FALSE(Activity_CrossPromotion::Instance().Claimed());
            play.Service("cloud", "hold");
            ServerManager::Choose(true);
            play.Wait(1);
            // The cloud is held, so only what came with the chosen garden can be known. With its
            // other keys the promotion is there already; without them it stays None until the
            // cloud answers.
            EXPECT_EQ(Activity_CrossPromotion::Instance().InitState(),
                      isOld ? ActivityModuleState::None : ActivityModuleState::Success)
                << "it isn't known yet";
            play.Service("cloud", "");
            play.Wait(70);
            const Activity_CrossPromotion& promotion = Activity_CrossPromotion::Instance();
            // By now both kinds of garden must have led to the same result, the claim included.
            EXPECT_TRUE(promotion.IsOn() && promotion.Claimed());
            EXPECT_EQ(promotion.PackageID(), game);
        });
    }
}
} // namespace
