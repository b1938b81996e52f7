/*
 * Puts a small offer of three baskets, sold one after the other, into the game and plays it
 * through purchases, kills and clock changes. Now turns the count of what was bought into the rows
 * that BasketPanel shows, and a delivered basket raises that count, which unlocks the next. One
 * variant runs for a fixed time from when it is begun, the other takes turns by the calendar.
 * WithOffer hands the chosen variant to the game when a run begins, so it has to be watching
 * before Boot.
 */
#include "purchases/Offer.h"
#include "game/Boot.h"
#include "persistence/DateText.h"
#include "play/driver/GamePlay.h"
#include "purchases/OfferPanel.h"
#include "Purse.h"

namespace {
constexpr float Soon = 2;
constexpr double Hour = 3600;

class BasketPanel : public OfferPanel {
public:
    struct Data {
        OfferLook offer;
        std::vector<Pack> packs;
    } data;
    void InitPanel() override { room = AddOffer(data.offer, Wide); }
    void OnRefresh() override { ShowPacks(room, data.packs); }

private:
    // Filled by InitPanel with the place the packs go, so OnRefresh needs InitPanel to have run.
    Rect room;
};
// Three baskets, one after the other.
template <class T> class Baskets : public Offer<T> {
public:
    using Panel = BasketPanel;
    int Limit() const { return 3; }
    // With bought at 1 the first basket is Taken, the second Ready and the third Locked; at 3
    // there is none left to buy. Names count from 1, but products from 0: Basket 1 is sold as
    // Trial_0.
    BasketPanel::Data Now() const {
        BasketPanel::Data data{.offer = {.title = "Baskets",
                                         .text = "Each one brings more than the one before.",
                                         .hero = "icon_gift",
                                         .value = "3x",
                                         .valueWords = "value",
                                         .time = this->Time()}};
        using enum Pack::State;
        for (int i = 0; i < Limit(); ++i) {
            const Pack::State later = i == this->bought ? Ready : Locked;
            data.packs.push_back({.name = "Basket " + std::to_string(i + 1),
                                  .state = i < this->bought ? Taken : later,
                                  .product = {.SaveID = std::string(T::row.pack) + std::to_string(i),
                                              .OrvelID = "21",
                                              .Cost = 2.99f,
                                              .NumberOfGems = 10,
                                              .BundleItems = {{"coins", 100 * (i + 1)}, {"CH_NPC", 1}}}});
        }
        return data;
    }
    template <class Archive> void Fields(Archive& archive) {
        SaveAsText(archive, this->end);
        archive(this->bought);
    }
};
class OnceBaskets : public Baskets<OnceBaskets> {
public:
    static constexpr Row row{
        .seller = "trial", .key = "mk_trial", .pack = "Trial_", .button = "btn_Trial", .picture = "icon_gift"};
    double Seconds() const { return 48 * Hour; }
};
class DailyBaskets : public Baskets<DailyBaskets> {
public:
    static constexpr Row row{
        .seller = "trial", .key = "mk_trial", .pack = "Trial_", .button = "btn_Trial", .picture = "icon_gift"};
    TimeWindow Window() const {
        // A turn starts at midnight UTC and lasts 20 hours, so the last four hours of a day belong
        // to none.
        const DateTime start = *DateTime::Parse("2024-01-01T00:00:00Z");
        return {.start = start, .end = start + 20 * Hour, .cycleDays = 1};
    }
};

// The game with one offer more.
template <class T> struct WithOffer : GamePlay::Watcher {
    void RunBegins() override {
        TrialFeature& trial = TrialFeature::Instance();
        trial.saved = {T::row.key};
        trial.sellers = {T::row.seller};
        trial.install = T::Install;
    }
};
bool HasIcon() {
    return bool(WidgetRoot::Find("btn_Trial"));
}

TEST(Offers, BoughtAndKilledItIsDeliveredAtTheNextStart) {
    GamePlay play;
    play.Watch(std::make_shared<WithOffer<OnceBaskets>>());
    play.Boot();
    play.Wait(Soon);
    EXPECT_FALSE(HasIcon());
    play.Set("offer", "trial");
    play.Wait(2 * Soon);
    EXPECT_EQ(play.Value("panels[0]"), "BasketPanel") << "it shows itself";
    play.Tap("BasketPanel/pack_1/btn");
    play.Wait(Soon);
    EXPECT_EQ(Gems(), 10);
    play.ClosePanels();

    play.Service("payments", "hold");
    play.Tap("btn_Trial");
    play.Wait(1);
    play.Tap("BasketPanel/pack_2/btn");
    play.Frames(1);
    // Killed while the store holds the order. The run that follows has to deliver the second
    // basket and count it too, or the third would stay locked.
    play.Kill();
    play.Wait(Soon);
    EXPECT_EQ(Gems(), 20);
    play.ClosePanels();
    play.Service("payments", "succeed");
    play.Tap("btn_Trial");
    play.Wait(1);
    play.Tap("BasketPanel/pack_3/btn");
    play.Wait(Soon);
    EXPECT_EQ(Gems(), 30);
    EXPECT_FALSE(HasIcon()) << "nothing is left of it";
    EXPECT_FALSE(UIManager::GetUIByPrefabName("BasketPanel"));
    play.ClosePanels();
    play.Set("offer", "trial");
    play.Wait(2 * Soon);
    EXPECT_FALSE(HasIcon()) << "it comes once";
}

TEST(Offers, LastNoLongerThanTheyWereMeantToWhateverHappensToTheClock) {
    GamePlay play;
    play.Watch(std::make_shared<WithOffer<OnceBaskets>>());
    play.Boot();
    // The offer begins under a clock 300 days ahead. Were its end kept as it is, putting the clock
    // back would stretch 48 hours to 302 days; it must be over after 49 hours.
    play.MoveClock(300 * 24 * Hour);
    play.StartDevice();
    play.Restart();
    play.Set("offer", "trial");
    play.Wait(2 * Soon);
    play.ClosePanels();
    play.MoveClock(-300 * 24 * Hour);
    play.StartDevice();
    play.Restart();
    play.Wait(Soon);
    EXPECT_TRUE(HasIcon());
    play.StayAway(49);
    play.Wait(Soon);
    EXPECT_FALSE(HasIcon());
}

// What was asked for yesterday and paid today takes nothing from today.
TEST(Offers, BeginAnewWithEachTurn) {
    GamePlay play;
    play.Watch(std::make_shared<WithOffer<DailyBaskets>>());
    play.Boot();
    play.Wait(3 * Soon);
    EXPECT_EQ(play.Value("panels[0]"), "BasketPanel");
    for (const int bought : {1, 2}) {
        play.Tap("BasketPanel/pack_" + std::to_string(bought) + "/btn");
        play.Wait(Soon);
        EXPECT_EQ(DailyBaskets::Instance().Now().packs[std::size_t(bought)].state, Pack::State::Ready);
        play.ClosePanels();
        play.Tap("btn_Trial");
        play.Wait(1);
    }
    play.Service("payments", "hold");
    play.Tap("BasketPanel/pack_3/btn");
    play.Frames(1);
    play.StayAway(24);
    play.Wait(2 * Soon);
    // The third basket's 10 gems arrive in the next day's turn, but that turn's count must stay at
    // 0, which is what Ready for the first basket means.
    EXPECT_EQ(Gems(), 30);
    EXPECT_TRUE(HasIcon());
    EXPECT_EQ(DailyBaskets::Instance().Now().packs[0].state, Pack::State::Ready);

    // What a clock ahead has begun is a later turn's, and this one ends when it is meant to.
    for (const double days : {5, -5}) {
        // Each step is counted from the clock as it stands: five days ahead, then back again to
        // where it was.
        play.BeginOn(Clock::UtcNow() + days * 24 * Hour);
        play.StartDevice();
        play.Restart();
        play.Wait(Soon);
    }
    EXPECT_TRUE(HasIcon());
    // A turn that has begun ends within 20 hours; the end of the one five days ahead would be far
    // beyond.
    EXPECT_LT(DailyBaskets::Instance().Now().offer.time.end, TimerService::UtcNow() + 20 * Hour);
}
} // namespace
