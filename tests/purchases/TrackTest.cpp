/*
 * Sets up a small reward track as a feature of the game and takes its gifts by code, all at once
 * and by touch. Trial holds the points and the track, and WithTrack registers it for saving
 * together with its panel, which has to happen before Boot. Copies of the profile folder, made
 * while gifts arrive, are opened as games of their own to see that gifts and their marks agree.
 */
#include "definitions/EconTypes.h"
#include "engine/RunSettings.h"
#include "events/TakeTrack.h"
#include "game/Boot.h"
#include "persistence/Commit.h"
#include "persistence/ProfileFolder.h"
#include "persistence/SavedModules.h"
#include "play/driver/GamePlay.h"
#include "purchases/TrackPanel.h"
#include "Purse.h"
#include "ui/UIManager.h"

namespace {
// Coins for everybody, gems with the pass.
struct Trial : Singleton<Trial> {
    RewardTrack track;
    int points = 0;
    // Twelve steps at 10, 20 and so on up to 120 points, with 100 coins in the free row and as
    // many gems as the step's number in the other.
    Trial() {
        for (int i = 1; i <= 12; ++i)
            track.steps.push_back({.need = 10 * i, .gifts = {RewardItem("Coins", 100), {"Gems", i}}});
        // The last step gets other gifts in both rows, so coins come from eleven steps only.
        track.steps.back().gifts = {RewardItem("CH3_A", 1), {"NotInTheseSheets", 2}};
    }
    void Take(int step, RewardTrack::Row row) { track.Take(step, row, points, EnumEconEarnType::BATTLEPASS); }
    // 45 points show as 5 of 10 on step 5. The two callbacks go through Instance(), so they act on
    // the Trial that exists when they are called.
    static TrackPanel::Data Now() {
        Trial& my = Instance();
        return {.title = "Trial",
                .head = {.picture = "icon_gift",
                         .desc = "Merge carrots",
                         .end = TimerService::UtcNow() + 86400,
                         .points = my.points % 10,
                         .needed = 10,
                         .step = my.points / 10 + 1},
                .track = my.track,
                .points = my.points,
                .ticket = {.price = PrefabItem("gems", 10), .take = [] { Instance().track.hasPass = true; }},
                .take = [](int step, RewardTrack::Row row) { Instance().Take(step, row); }};
    }
    template <class Archive> void Fields(Archive& archive) { archive(points, track.hasPass, track); }
};
struct WithTrack : GamePlay::Watcher {
    // Only stores what is to be installed. The name in saved has to be the one under which the
    // module is added.
    void RunBegins() override {
        TrialFeature& trial = TrialFeature::Instance();
        trial.saved = {"mk_trial"};
        trial.install = [] {
            SavedModules::Add<Trial>("mk_trial");
            UIManager::Add<TrackPanel>(Trial::Now);
        };
    }
};

// Whatever is on the disk at any moment: a gift that is there is marked, and a marked one is there.
TEST(RewardTracks, GiftsAndMarksAreSavedTogether) {
    // A deque leaves its elements in place while it grows, so the folders are not moved.
    std::deque<ProfileFolder> moments;
    int coins = 0;
    const auto watcher = std::make_shared<WithTrack>();
    {
        GamePlay play;
        play.Watch(watcher);
        play.Boot();
        coins = Coins();
        Trial::Instance().points = 45;
        Trial::Instance().track.hasPass = true;
        const auto copy = [&] {
            std::filesystem::copy(RunSettings::Instance().profile, moments.emplace_back().path,
                                  std::filesystem::copy_options::recursive);
        };
        // The points and the pass were set by hand and have to be on the disk before the first
        // gift.
        Commit();
        // Saves in the very moment of arrival, when a gift without its mark would show.
        Rewards::OnArrived->Connect([&](const RewardItem&, const Rewards::From&) {
            Commit();
            copy();
        });
        Trial::Instance().Take(0, RewardTrack::Free);
        copy();
        // 45 points reach four steps with two gifts each, and one of the eight is taken.
        EXPECT_EQ(Trial::Instance().track.Waiting(45), 7);
        TakeTrack(Trial::Instance().track, 45, "TrackPanel");
        copy();
    }
    // Two from the single gift, at its arrival and after it, seven from the arrivals of the rest,
    // and the last copy.
    ASSERT_EQ(moments.size(), 10u);
    for (const ProfileFolder& folder :
         {std::cref(moments[0]), std::cref(moments[1]), std::cref(moments[5]), std::cref(moments[9])}) {
        GamePlay play("home", 1, folder.path);
        play.Watch(watcher);
        play.Boot();
        Trial& trial = Trial::Instance();
        // The second round must find nothing more. Wherever the copy was made, the sum is four
        // times 100 coins.
        for (int i = 0; i < 2; ++i) TakeTrack(trial.track, trial.points, "TrackPanel");
        EXPECT_EQ(Coins(), coins + 400);
        EXPECT_EQ(Gems(), 1 + 2 + 3 + 4);
    }
}

TEST(RewardTracks, MayGrowAndHoldWhatIsNotKnownToday) {
    GamePlay play;
    play.Watch(std::make_shared<WithTrack>());
    play.Boot();
    RewardTrack& track = Trial::Instance().track;
    track.taken[RewardTrack::Free] = {true, false};
    track.hasPass = true;
    // The row of marks is shorter than the track, and the steps that it lacks count as not taken:
    // 24 gifts less the one marked.
    EXPECT_EQ(track.Waiting(1000), 23);
    // The steps run from 0 to 11, so 12 and -1 lie just outside.
    EXPECT_FALSE(track.Take(12, RewardTrack::Free, 1000, EnumEconEarnType::BATTLEPASS));
    EXPECT_FALSE(track.Take(-1, RewardTrack::Free, 1000, EnumEconEarnType::BATTLEPASS));
    const int coins = Coins();
    EXPECT_EQ(TakeTrack(track, 1000, "TrackPanel").size(), 23u) << "the season is over: what was earned is his";
    // Eleven steps hold coins and the first was marked as taken, which leaves ten.
    EXPECT_EQ(Coins(), coins + 1000);
    track.Begin();
    // Two and not four: Begin has dropped the pass along with the marks.
    EXPECT_EQ(track.Waiting(20), 2);
    EXPECT_EQ(track.Waiting(0), 0);
    // Begin was not committed, so Kill brings back the track with everything taken.
    play.Kill();
    EXPECT_EQ(Trial::Instance().track.Waiting(1000), 0) << "what was taken is saved";
}

TEST(RewardTracks, AreTakenByATouch) {
    GamePlay play;
    play.Watch(std::make_shared<WithTrack>());
    play.Boot();
    Trial::Instance().points = 34;
    // Just the price of the ticket.
    play.Set("Gems", "10");
    const int coins = Coins();
    UIManager::OpenUIPanel("TrackPanel");
    play.Wait(1);
    play.Tap("TrackPanel/free/btn");
    play.Wait(1);
    // Three steps are reached with 34 points, but one touch takes one gift.
    EXPECT_EQ(Coins(), coins + 100);
    play.Tap("TrackPanel/btn_Question");
    play.Wait(1);
    play.Tap("TicketPanel/btn_Buy");
    play.Wait(1);
    EXPECT_TRUE(Trial::Instance().track.hasPass);
    // Read after the ticket is paid, so that its price does not hide the gift.
    const int gems = Gems();
    play.Tap("TrackPanel/pass/btn");
    play.Wait(1);
    EXPECT_GT(Gems(), gems) << "what the ticket opened can be taken at once";
}
} // namespace
