/*
 * Runs six activities against a clock that the tests move by hand, and checks that a reward comes
 * once in a turn, despite restarts, a second device, a wrong clock or spoiled texts from the
 * server. The table of rows lets one test go through them all: Refresh hands the configured text
 * to InitActivity, begin starts those that wait for a message, and pays tries to claim. A Device
 * holds the folder, the clock and the current run, while the activities are reached through
 * Instance(). Later tests look closely at the calendar, the pass and the gifts.
 */
#include "bridge/local/ServiceSettings.h"
#include "bridge/LocalStore.h"
#include "engine/RunSettings.h"
#include "foundation/Clock.h"
#include "liveops/activities/Activity_CrossPromotion.h"
#include "liveops/activities/Activity_CycleGift.h"
#include "liveops/RemoteConfigSystem.h"
#include "persistence/Prefs.h"
#include "persistence/ProfileFolder.h"
#include "QuietRun.h"
#include "waiting/liveops/Activity_CycleGift2.h"
#include "waiting/liveops/Activity_Jigsaw.h"
#include "waiting/liveops/Activity_SignIn.h"
#include "waiting/liveops/Activity_TaskPass.h"

namespace {
constexpr double Day = 86400;

// All of them, with the texts that the game ships, and what brings a reward once in each turn.
struct Row {
    const char* key;
    std::function<ActivityBase&()> activity;
    std::function<void()> begin; // by a message
    std::function<bool()> pays;
    double days; // until it pays again
};
// The order counts: two tests below take their row by number, rows[1] for the pass and rows[3] for
// the gifts.
const Row rows[] = {
    {"activity_sign_in", Activity_SignIn::Instance, [] {}, [] { return Activity_SignIn::Instance().TrySignInNow(); },
     1},
    {"activity_task_pass", Activity_TaskPass::Instance, [] {},
     [] {
         Activity_TaskPass& pass = Activity_TaskPass::Instance();
         // 150 merges are worth two stars, and these 30 points. The stars have to be claimed
         // first, since the levels of the pass are reached by points and not by merges.
         pass.AddTaskFinishCount("merge", "PR_A1", 150);
         while (pass.TryClaimStar("merge")) {}
         EXPECT_FALSE(pass.TryClaimPass(2)) << "it wasn't bought";
         return pass.TryClaimPass(1);
     },
     21},
    {"activity_jigsaw", Activity_Jigsaw::Instance, [] {},
     [] {
         Activity_Jigsaw& jigsaw = Activity_Jigsaw::Instance();
         // Fills up to four pieces however many there were, so the fifth unlock finds none and a
         // second call adds nothing.
         jigsaw.AddJigsaw(4 - jigsaw.JigsawCount());
         for (int position = 1; position <= 5; ++position) jigsaw.TryUnlock(position);
         return jigsaw.TryClaimReward(4);
     },
     14},
    {"activity_cycle_gift", Activity_CycleGift::Instance,
     [] {
         // Being on is not enough here: until a pack is saved there is no gift to claim.
         Activity_CycleGift::Instance().SaveNewCycleGiftPack(
             RemoteConfigSystem::GetRemoteConfig_String("activity_cycle_gift"), "activity_cycle_gift");
     },
     [] { return Activity_CycleGift::Instance().ClaimReward(0); }, 2},
    {"activity_cycle_gift2", Activity_CycleGift2::Instance, [] {},
     [] { return Activity_CycleGift2::Instance().ClaimReward(0); }, 7},
    {"activity_cross_promotion", Activity_CrossPromotion::Instance,
     [] { Activity_CrossPromotion::Instance().SaveNewPromotion("com.hollowby.teacup"); },
     [] { return Activity_CrossPromotion::Instance().TryClaimRewards(); }, 3},
};

// One device, and the runs on it.
struct Device {
    ProfileFolder profile;
    GivenTime time{DateTime(2026, 1, 6, 12)};
    // Declared last, so that the run ends before the folder and the clock it uses.
    std::optional<GameRun> run;
    Device() { Start(); }
    void Start() {
        // The old run ends before the new one begins. The folder and the clock stay, which makes
        // this a restart of the same device.
        run.reset();
        run.emplace();
        RunSettings::Instance().profile = profile.path;
        Clock::Use(time);
        LocalStore::Instance().Open(profile.path);
        ServiceSettings::Set("installed", "com.hollowby.teacup");
    }
    static void Refresh(const Row& row) {
        row.activity().InitActivity(RemoteConfigSystem::GetRemoteConfig_String(row.key));
        EXPECT_TRUE(row.activity().IsOn());
    }
};

// The reward is asked for five times: at once, once more, after a restart, in the next turn, and
// on another device that got the cloud's data. Only the first and the fourth may succeed.
TEST(Activities, PayOnceInEachTurn) {
    for (const Row& row : rows) {
        SCOPED_TRACE(row.key);
        Json cloud;
        {
            // It is gone at the end of this block, because two devices at a time would share the
            // same instances and the same clock.
            Device device;
            device.Refresh(row);
            row.begin();
            EXPECT_TRUE(row.pays());
            EXPECT_FALSE(row.pays());
            cloud = row.activity().GetCloudData();
            ASSERT_TRUE(LocalStore::Instance().Commit());
            device.Start();
            device.Refresh(row);
            EXPECT_FALSE(row.pays()) << "after a restart";

            // For the pass, 21 days from noon on 6 January lead to 27 January, past its end on the
            // 26th.
            device.time.Pass(row.days * Day);
            // It may be over or still on, but one that is off has to say that it is outdated.
            EXPECT_TRUE(row.activity().IsOutdated(Clock::UtcNow()) || row.activity().IsOn());
            device.Refresh(row);
            row.begin();
            EXPECT_TRUE(row.pays()) << "the next turn";
        }
        Device other;
        // Set before Refresh, so that the activity begins with what was claimed. This device's
        // clock stands at noon on 6 January again, in the turn that was paid.
        row.activity().SetCloudData(cloud);
        other.Refresh(row);
        EXPECT_FALSE(row.pays()) << "on another device";
    }
}

// Also when the server has news at the very moment between two turns, when neither is there.
TEST(Activities, GoOnWhereOneTurnFollowsTheOther) {
    for (const Row& row : rows) {
        Device device;
        // Activities without dated turns have no end to step over and are left out.
        const auto* dated = dynamic_cast<DatedActivity*>(&row.activity());
        if (!dated) continue;
        SCOPED_TRACE(row.key);
        device.Refresh(row);
        const DateTime end = dated->Turn().end;
        // At the end itself the turn is not outdated yet. One second later, an activity that is
        // off must be.
        device.time.Pass(end - Clock::UtcNow());
        EXPECT_FALSE(dated->IsOutdated(end));
        row.activity().InitActivity(RemoteConfigSystem::GetRemoteConfig_String(row.key));
        device.time.Pass(1);
        if (!dated->IsOn()) EXPECT_TRUE(dated->IsOutdated(Clock::UtcNow()));
        device.Refresh(row);
        EXPECT_TRUE(dated->HasBegun());
        // The new turn is dated from the old end and not from the refresh a second later, so there
        // is no gap between them.
        EXPECT_EQ(dated->Turn().start, end);
    }
}

// The device began in another year, and was put right when the server was heard.
TEST(Activities, RecoverFromAWrongClock) {
    for (const double years : {-5, 5}) {
        for (const Row& row : rows) {
            SCOPED_TRACE(row.key);
            Device device;
            // Five years on first, to 5 January 2031, so that a clock five years slow shows 6
            // January 2026 and nothing earlier.
            device.time.Pass(5 * 365 * Day);
            device.time.SetDevice(Clock::UtcNow() + years * 365 * Day);
            row.activity().InitActivity(RemoteConfigSystem::GetRemoteConfig_String(row.key));
            // Whether it is on under the wrong date is left open. If it is, a claim is made there,
            // so that wrong dates get stored.
            if (row.activity().IsOn()) {
                row.begin();
                row.pays();
            }
            device.time.SetDevice(Clock::UtcNow() - years * 365 * Day);
            device.Refresh(row);
            // One turn after the clock was put right it has to pay, whatever was claimed before.
            device.time.Pass(row.days * Day);
            device.Refresh(row);
            row.begin();
            EXPECT_TRUE(row.pays());
        }
    }
}

// Whoever goes on with these keys relies on them.
TEST(Activities, KeepTheirKeys) {
    Device device;
    for (const Row& row : rows) {
        device.Refresh(row);
        row.begin();
        row.pays();
    }
    // The dates follow from noon on 6 January 2026: the gifts end two days and the promotion three
    // days after they began, while the pass and the jigsaw end at a midnight. One of seven places
    // for sign-ins is filled, and the fifth jigsaw position is absent because there were four
    // pieces.
    for (const auto& [key, text] : std::initializer_list<std::pair<const char*, const char*>>{
             {"SIGNIN_DataVersion", "1"},
             {"SIGNIN_DailyCycle", "7"},
             {"SIGNIN_LastSignIn", "1/6/2026 12:00:00 PM +00:00"},
             {"SIGNIN_SignInDates", "1/6/2026 12:00:00 PM +00:00,,,,,,"},
             {"SIGNIN_CumulativeDays", "1"},
             {"SIGNIN_CollectedCumulative", ""},
             {"A_TaskPass_Version", "1"},
             {"A_TaskPass_EndDate", "1/26/2026 12:00:00 AM +00:00"},
             {"A_TaskPass_IsPay", "0"},
             {"A_TaskPass_Points", "30"},
             {"A_TaskPass_TaskDatas", R"([{"id":"merge","progress":150,"star":2}])"},
             {"A_TaskPass_CollectedPass", "1"},
             {"JIGSAW_Version", "2"},
             {"JIGSAW_EndDate", "1/19/2026 12:00:00 AM +00:00"},
             {"JIGSAW_Count", "4"},
             {"JIGSAW_UnlockPos", "1,2,3,4"},
             {"JIGSAW_Claimed", "4"},
             {"IAMA_CycleGift_Version", "4"},
             {"IAMA_CycleGift_EndDate", "1/8/2026 12:00:00 PM +00:00"},
             {"IAMA_CycleGift_Index", "1"},
             {"IAMA_CycleGift_RemoteConfigKey", "activity_cycle_gift"},
             {"CycleGift2_Version", "2"},
             {"CycleGift2_Index", "1"},
             {"IAMA_CrossPromotion_Version", "1"},
             {"IAMA_CrossPromotion_EndDate", "1/9/2026 12:00:00 PM +00:00"},
             {"IAMA_CrossPromotion_PackageID", "com.hollowby.teacup"},
             {"IAMA_CrossPromotion_Claimed", "1"},
         })
        EXPECT_EQ(SaveUtils::GetString(key, "nothing"), text) << key;
}

// A good text comes first, then the spoiled one, then the good one again. The spoiled one may stop
// the activity but not use up its reward.
TEST(Activities, WhatTheServerSpoilsIsToldAndEndsOnlyThat) {
    using enum ActivityModuleState;
    struct Case {
        const char *key, *text;
        ActivityModuleState state;
    };
    // Error is for a text with a part that is missing or malformed, Closed for one that leaves no
    // turn to run. Odd numbers may still be a Success, such as a daily_cycle of 2000000000 or a
    // cycle of -1.
    for (const Case& c : {
             Case{"activity_sign_in", "{}", Error},
             {"activity_sign_in", R"({"sign_in_type": 0})", Closed},
             {"activity_sign_in", R"({"sign_in_type": 1, "daily_cycle": "soon"})", Error},
             {"activity_sign_in", R"({"sign_in_type": 1, "daily_cycle": 2000000000})", Success},
             {"activity_sign_in", R"({"sign_in_type": 1, "cumulative_cycle": 7, "cumulative_reward": {"x": {}}})",
              Error},
             {"activity_task_pass", R"({"start": "2026-01-01", "end": "2027-01-01", "tasks": []})", Error},
             {"activity_task_pass", R"({"start": "2026-01-01", "end": "2027-01-01", "tasks": [{}], "pass": {}})",
              Error},
             {"activity_task_pass", R"({"start": "soon", "end": "2027-01-01", "tasks": [], "pass": {}})", Closed},
             {"activity_jigsaw", R"({"notice": "2026-01-03", "start": "2026-01-02", "end": "2027-01-01"})", Closed},
             {"activity_jigsaw", R"({"start": "2026-01-01", "end": "2027-01-01", "rewards": {"4": [5]}})", Error},
             {"activity_jigsaw", R"({"start": "2026-01-01", "end": "2027-01-01", "cycle": -1})", Success},
             {"activity_cycle_gift2", R"({"start": "2026-01-01", "end": "2025-01-01"})", Closed},
             {"activity_cycle_gift2", R"({"start": "2026-01-01", "end": "2027-01-01", "packages": [{"cost": []}]})",
              Error},
             {"activity_cross_promotion", R"({"rewards": [{"name": "gems", "num": 1}], "app_info": []})", Closed},
             {"activity_cross_promotion", R"({"rewards": [{"name": "gems"}], "app_info": [{"android": "a"}]})", Error},
             {"activity_cross_promotion", R"({"duration": 5)", Error},
             {"activity_cross_promotion", "[1]", Error},
             {"activity_cross_promotion", "", Closed},
         }) {
        SCOPED_TRACE(c.text);
        const Silence silence;
        Device device;
        // As a std::string, so that the letters are compared; two bare pointers would be compared
        // by address.
        const Row& row = *std::ranges::find(rows, std::string(c.key), [](const Row& one) { return one.key; });
        device.Refresh(row);
        row.begin();
        row.activity().InitActivity(c.text);
        EXPECT_EQ(row.activity().InitState(), c.state);
        if (c.state != Success) EXPECT_FALSE(row.pays());
        ErrorReport& errors = GameRun::Current().errors;
        // Exactly one report for an Error and none otherwise, except for "soon": as a start it
        // merely closes the pass, but it is reported too.
        EXPECT_EQ(errors.Count(), c.state == Error || std::string_view(c.text).find("soon") != std::string::npos);
        errors.Clear();
        device.Refresh(row);
        if (c.state != Success) EXPECT_TRUE(row.pays()) << "nothing was lost by it";
    }
}

// ---- The calendar

TEST(Activities, TheCalendarCountsItsDays) {
    struct Case {
        const char *config, *days; // each day: signed in or not; a number makes up for that day
        const char* then;          // what is marked on the day after
        int total;
    };
    // Type 1 marks the calendar day and starts afresh when more than max_miss days are missed.
    // Type 2 marks one place for each sign-in and leaves no gaps.
    constexpr const char *row = R"({"sign_in_type": 1, "max_miss": 1, "daily_cycle": 7})",
                         *any = R"({"sign_in_type": 2, "daily_cycle": 7, "cumulative_cycle": 7})";
    // In s-s2s the 2 makes up for the second day while it is the fourth, which the last s then
    // signs: four marks and a total of 4. In s-- two days are missed, one more than allowed, so
    // the marks go but the total stays 1. With type 2 the seventh sign-in fills the cumulative
    // cycle, and the total is 0 again.
    for (const Case& c : {
             Case{row, "s-s", "x-x----", 2},
             {row, "s-s2s", "xxxx---", 4},
             {row, "s-s3s", "x-xx---", 3}, // what is signed already, or not yet there
             {row, "s--", "-------", 1},
             {row, "s-sssss", "-------", 6},
             {row, "sssssss", "-------", 7},
             {any, "s---s---s", "xxx----", 3},
             {any, "sssssss", "-------", 0},
             {any, "ssssss-s", "-------", 0},
         }) {
        SCOPED_TRACE(c.days);
        Device device;
        Activity_SignIn& calendar = Activity_SignIn::Instance();
        calendar.InitActivity(c.config);
        for (const char* day = c.days; *day; ++day) {
            if (std::isdigit(*day)) {
                // Asked beforehand, since making up marks the day. A number takes no time: the day
                // passes only after an s or a dash.
                const bool isMissing = !calendar.HasSignedInAtDay(*day - '0');
                EXPECT_EQ(calendar.TrySignInAtMissDay(*day - '0'), isMissing);
                continue;
            }
            if (*day == 's') EXPECT_TRUE(calendar.TrySignInNow() && !calendar.TrySignInNow());
            device.time.Pass(Day);
            // Each new day makes the calendar outdated, so it is read in again before the next
            // sign-in.
            EXPECT_TRUE(calendar.IsOutdated(Clock::UtcNow()));
            calendar.InitActivity(c.config);
        }
        std::string marked;
        for (int day = 1; day <= 7; ++day) marked += calendar.HasSignedInAtDay(day) ? 'x' : '-';
        EXPECT_EQ(marked, c.then);
        EXPECT_EQ(calendar.CumulativeDays(), c.total);
    }
}

TEST(Activities, TheCalendarKeepsWhatNobodyCollected) {
    Device device;
    Activity_SignIn& calendar = Activity_SignIn::Instance();
    // With a cycle of two, the first sign-in earns gems, which are collected, and the second earns
    // coins, which are not. The third begins a new cycle, and the 9 coins are left over.
    const auto signIn = [&](int days) {
        for (int day = 0; day < days; ++day) {
            calendar.InitActivity(R"({"sign_in_type": 2, "daily_cycle": 7, "cumulative_cycle": 2,
                "cumulative_reward": {"1": {"name": "gems", "num": 5}, "2": {"name": "coins", "num": 9}}})");
            if (day == 0) EXPECT_EQ(calendar.TakeLeftOver(), std::vector<RewardItem>());
            EXPECT_TRUE(calendar.TrySignInNow());
            device.time.Pass(Day);
        }
    };
    signIn(1);
    EXPECT_TRUE(calendar.TryCollectCumulativeReward(1));
    signIn(2);
    EXPECT_EQ(calendar.TakeLeftOver(), (std::vector<RewardItem>{{"coins", 9}}));
}

// ---- The pass

TEST(Activities, WhatWasEarnedInThePassStaysHisWhenItEnds) {
    Device device;
    const Row& row = rows[1];
    Activity_TaskPass& pass = Activity_TaskPass::Instance();
    pass.OnBuyPassComplete(); // told before the pass was there
    device.Refresh(row);
    EXPECT_TRUE(pass.IsPay());
    EXPECT_FALSE(pass.AddTaskFinishCount("feed", "CR_A1", 1));
    // Together these are 4,000,000,000, more than a 32-bit int can hold (2,147,483,647). The
    // progress must not wrap round and lose the stars.
    pass.AddTaskFinishCount("merge", "PR_A1", 2000000000);
    pass.AddTaskFinishCount("merge", "", 2000000000);
    for (int star = 1; star <= 3; ++star) EXPECT_TRUE(pass.TryClaimStar("merge"));
    // All three stars are taken, the orders have no progress yet, and "nothing" is not a task.
    EXPECT_FALSE(pass.TryClaimStar("merge") || pass.TryClaimStar("order") || pass.TryClaimStar("nothing"));
    EXPECT_TRUE(pass.GetTask(pass.ActivityConfig().Tasks[0]).IsFinish);
    EXPECT_EQ(pass.Points(), 60);
    EXPECT_EQ(pass.ActivityConfig().PassConfigs.at(2).Tier_points, 18);
    EXPECT_TRUE(pass.TryClaimPass(2));
    EXPECT_FALSE(pass.TryClaimPass(4) || pass.TryClaimPass(0));
    pass.AddTaskFinishCount("order", "RC_A1", 60); // and he never looks again

    LocalStore::Instance().Commit();
    // This leads to 5 February, past the end on 26 January. The next turn begins without points
    // and unpaid, but the count of payments stays.
    device.time.Pass(30 * Day);
    device.Start();
    device.Refresh(row);
    Activity_TaskPass& next = Activity_TaskPass::Instance();
    EXPECT_EQ(next.Points() + next.IsPay(), 0);
    EXPECT_EQ(next.PayCounts(), 1);
    // What was earned and not claimed is handed over once; taking it empties the list.
    EXPECT_EQ(next.TakeLeftOver(),
              (std::vector<RewardItem>{{"energy", 50}, {"CH_NPC", 1}, {"gems", 160}, {"energy", 100}}));
    EXPECT_TRUE(next.TakeLeftOver().empty());
}

// ---- Gifts in a row

TEST(Activities, GiftsComeInTheirOrderAndFollowTheServer) {
    Device device;
    const Row& row = rows[3];
    Activity_CycleGift& gifts = Activity_CycleGift::Instance();
    device.Refresh(row);
    {
        const Silence silence;
        // A refused text must not be saved: the activity stays on, but without gifts.
        for (const char* text : {"", "{", R"({"duration": 0})", R"({"packages": [{"cost": "much"}]})",
                                 R"({"duration": 9, "packages": [{"type": "pay", "pay_id": 5}]})",
                                 R"({"duration": 9, "packages": [{"type": "Pay"}]})"})
            EXPECT_FALSE(gifts.SaveNewCycleGiftPack(text, "activity_cycle_gift")) << text;
        GameRun::Current().errors.Clear();
    }
    EXPECT_TRUE(gifts.IsOn() && !gifts.HasCycleGift());
    row.begin();
    EXPECT_EQ(gifts.Gifts().GiftPacks[2].pack_id, "cycle_pack_2");
    // At each step the gift after and the one before are refused, also at the edges, where they
    // are 3 and -1.
    for (const int index : {0, 1, 2}) {
        EXPECT_FALSE(gifts.ClaimReward(index + 1) || gifts.ClaimReward(index - 1));
        EXPECT_TRUE(gifts.ClaimReward(index));
    }
    // Three gifts are claimed, so the index stands at 3, which the fourth gift now fills. 172800
    // seconds are two days, after which it can't be bought any more.
    ServiceSettings::Set("remote.activity_cycle_gift", R"({"duration": 172800, "packages": [{}, {}, {}, {}]})");
    LocalStore::Instance().Commit();
    device.Start();
    device.Refresh(row);
    EXPECT_TRUE(Activity_CycleGift::Instance().CanBuy(3)) << "there is one more today";
    device.time.Pass(2 * Day);
    EXPECT_FALSE(Activity_CycleGift::Instance().CanBuy(3));
}
} // namespace
