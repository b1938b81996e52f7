/*
 * Follows limited offers from what brings them (a level, energy that has run dry, a thing just
 * merged, the day of the week) until they are bought, run out or are taken away. Has asks whether
 * an offer is running, Shown which one has its panel open; the two differ, because a running offer
 * doesn't keep its panel open. The tests change the game through the driver, wait until the offers
 * have been looked at again, and then ask. Some feed in an older saved record or the server's
 * changes to the table.
 */
#include "definitions/Currencies.h"
#include "definitions/EconTypes.h"
#include "definitions/Price.h"
#include "energy_ads/LotteryManager.h"
#include "game/Boot.h"
#include "objects/ObstacleObject.h"
#include "play/driver/GamePlay.h"
#include "purchases/Billing.h"
#include "purchases/InnerMetrics.h"
#include "purchases/offers/OfferPackManager.h"
#include "purchases/offers/UIPanel_GiftBag.h"
#include "Purse.h"
#include "ui/GuideGate.h"
#include "ui/UIManager.h"

namespace {
constexpr float Soon = 4; // by then whatever comes by itself is there

class OfferPacks : public testing::Test {
protected:
    GamePlay play;
    static bool Has(const char* id) { return OfferPackManager::IsRunning(*Table<OfferPackDefinition>::Find(id)); }
    static std::string Shown() {
        // No open panel gives an empty text; an open one gives its pack's name, which is
        // offerpack_ and the offer's id.
        const auto panel = UIManager::TryGetUI<UIPanel_GiftBag>();
        return panel ? panel->data.pack.SaveID : "";
    }
    void Level(const std::string& level) {
        play.Set("level", level);
        play.Wait(1.5f);
    }
};

TEST_F(OfferPacks, ComeAtTheirLevelUntilTheyAreBought) {
    play.Boot();
    play.Wait(Soon);
    EXPECT_FALSE(Has("welcome"));
    Level("3");
    EXPECT_TRUE(Has("welcome"));
    play.Restart();
    play.Wait(Soon);
    EXPECT_EQ(Shown(), "") << "he came to play";
    play.Set("peace", "0");
    play.Wait(3 * Soon); // the next land is shown before
    EXPECT_EQ(Shown(), "offerpack_welcome") << "shows itself";
    EXPECT_EQ(play.Says("UIPanel_GiftBag/btn_Buy"), "$0.99");
    play.Tap("UIPanel_GiftBag/btn_Close");
    play.Wait(Soon);
    EXPECT_EQ(Shown(), "") << "once a day";

    // The order is held and the game killed a frame after the tap, so the 75 gems can only come
    // from the run that follows.
    play.Service("payments", "hold");
    const int gems = Gems();
    play.Tap("offer_welcome");
    play.Wait(1);
    play.Tap("UIPanel_GiftBag/btn_Buy");
    play.Frames(1);
    play.Kill();
    play.Wait(Soon);
    EXPECT_EQ(Gems(), gems + 75);
    EXPECT_FALSE(Has("welcome"));
    play.Restart();
    play.Wait(Soon);
    EXPECT_FALSE(Has("welcome")) << "never again";
    Level("11");
    EXPECT_TRUE(Has("welcome_more")) << "for who bought the first";
}

// Whatever the sheet offers can be bought, and brings something.
TEST_F(OfferPacks, AreAllDelivered) {
    play.Boot();
    int bought = 0;
    for (const OfferPackDefinition* offer : std::vector(Table<OfferPackDefinition>::All())) {
        Billing::TryMakePurchase(offer->PremiumPackDefinition());
        play.Wait(0.5f);
        play.ClosePanels();
        // The count goes on from offer to offer: after one that fails to arrive, the later ones
        // fail too, so the first id reported is the one to look at.
        EXPECT_EQ(InnerMetrics::Instance().NumPurchasesMade, ++bought) << offer->Uid;
    }
    EXPECT_GT(bought, 10);
}

TEST_F(OfferPacks, EndWithTheirTime) {
    play.Boot();
    Level("3");
    play.StayAway(47);
    play.Wait(1);
    EXPECT_TRUE(Has("welcome"));
    // 47 and 2 make 49 hours, so the offer has to end somewhere after the 47th.
    play.StayAway(2);
    play.Wait(1);
    EXPECT_FALSE(Has("welcome"));
    Level("14");
    EXPECT_FALSE(Has("welcome_again"));
    Level("15");
    EXPECT_TRUE(Has("welcome_again")) << "for who didn't buy the first";
    EXPECT_FALSE(Has("welcome_more"));
}

TEST_F(OfferPacks, ComeWhenEnergyRunsDryAndWhenSomethingIsMade) {
    play.Boot();
    Level("8");
    EXPECT_FALSE(Has("secondwind"));
    for (int times = 0; times < 2; ++times) {
        play.Set("Energy", "50");
        // 48 of 50 leaves 2, which is dry enough; the second round finds the offer already running
        // and must not end it.
        PrefabItem("Energy", 48).Charge(EnumEconSpendType::SPEEDUP);
        play.Wait(1.5f);
        EXPECT_TRUE(Has("secondwind")) << "and it stays";
    }
    EXPECT_FALSE(Has("castle1"));
    play.ClosePanels();
    for (const char* cell : {"26,5", "27,5", "31,5"}) play.Set("A4", cell);
    play.DragCell(31, 5, 26, 5);
    play.Wait(1.5f);
    EXPECT_EQ(play.At(26, 5), "A5");
    EXPECT_TRUE(Has("castle1"));
}

TEST(OfferPack, LeavesWhoIsInALessonAlone) {
    GamePlay play("first");
    play.Boot();
    // Level 4 is past the 3 that brings this offer, so the lesson is what holds it back.
    play.Set("level", "4");
    play.Wait(Soon);
    ASSERT_TRUE(GuideGate::IsTutoring());
    EXPECT_FALSE(WidgetRoot::Find("offer_welcome"));
    DevTools::Run("lessons-had");
    play.Wait(Soon);
    EXPECT_TRUE(WidgetRoot::Find("offer_welcome"));
}

// Whoever's things were merged: the trunks hold those of who comes next, and the picture shows him.
TEST_F(OfferPacks, CelebrateEachNeighbourWhoIsComplete) {
    play.Boot();
    // Completes a neighbour from three equal things and checks that the picture shows the next
    // one. The offer must not be running at the start, so the one from an earlier call has to be
    // bought first, and what was made on 26,5 taken away.
    const auto merge = [&](const char* thing, const char* next) {
        play.ClosePanels();
        for (const char* cell : {"26,5", "27,5", "31,5"}) play.Set(thing, cell);
        EXPECT_FALSE(Has("CompleteHero0"));
        play.Set("peace", "0");
        play.DragCell(31, 5, 26, 5);
        play.Wait(Soon);
        ASSERT_EQ(Shown(), "offerpack_CompleteHero0");
        EXPECT_EQ(UIManager::TryGetUI<UIPanel_GiftBag>()->data.offer.hero, next);
    };
    merge("NPC_B2", "NPC_A_Dialog");
    play.Tap("UIPanel_GiftBag/btn_Buy");
    play.Wait(Soon);
    play.Set("take", "26,5");
    play.Set("NPC_A", "24,6");
    merge("NPC_S2", "NPC_B_Dialog");
    for (const char* who : {"NPC_B 24,4", "NPC_C 25,4", "NPC_D 26,4", "NPC_E 27,4"}) play.Set("put", who);
    EXPECT_TRUE(Has("CompleteHero0"));
    // With the last neighbour on the board there is no next one to show, and the running offer
    // ends at once, without a wait.
    play.Set("NPC_F", "28,4");
    EXPECT_FALSE(Has("CompleteHero0")) << "nobody is left to come";
}

// The second format knew what runs, but nothing of weeks.
TEST_F(OfferPacks, AreReadFromAnOlderRecord) {
    play.Boot();
    QZBinaryWriter old;
    // Both end an hour from now, so time is not why either is missing below.
    const auto end = std::uint64_t((TimerService::UtcNow() + 3600).UnixSeconds());
    old(2, 2, "welcome", 0, end, 0, "workers1", 1, end, 1, 1, "welcome");
    QZBinaryReader reader(old.Bytes());
    reader(OfferPackManager::Instance());
    EXPECT_FALSE(Has("welcome")) << "his level";
    Level("12");
    EXPECT_TRUE(Has("welcome"));
    EXPECT_FALSE(Has("workers1"));
}

// One comes once a week; on the days after it a smaller one, once a day.
TEST_F(OfferPacks, KeepTheRhythmOfTheWeek) {
    play.Boot(); // on a Wednesday
    Level("5");
    LotteryManager::TakeFirstEnergy();
    // The first round, at level 5, expects nothing; the level set at its end prepares the second,
    // which expects the offer.
    for (const char* shown : {"", "offerpack_energy2"}) { // the first one helps who has run dry
        play.Set("Energy", "0");
        ObstacleObject::OfferEnergy();
        EXPECT_EQ(Shown(), shown);
        play.Wait(1);
        if (*shown) // may be closed with a question
            for (const char* answer : {"btn_Cancel", "btn"}) {
                // Cancel has to leave the panel open, which the second round checks here; the
                // other button closes it, which is checked after the loop.
                EXPECT_EQ(Shown(), shown);
                UIManager::TryGetUI<UIPanel_GiftBag>()->AskToClose();
                play.Wait(1);
                play.Tap(std::string("UIPanel_EasyPopup_TwoButton/") + answer);
                play.Wait(1);
            }
        EXPECT_EQ(Shown(), "");
        play.ClosePanels();
        Level("10");
    }
    // The key is what one day showed: empty for none, "1" or "2" for one offer, by the last letter
    // of its name. Two on one day would make a key such as "12", and the sum at the end would miss
    // 10.
    std::map<std::string, int> shown; // if there wasn't enough else that day
    for (int day = 0; day < 10; ++day) {
        std::string today;
        for (int look = 0; look < 6; ++look) {
            play.Set("Energy", "20"); // else it isn't offered
            play.Set("peace", "0");
            for (int seconds = 0; seconds < 60 && !UIManager::HasUI(); ++seconds) play.Wait(1);
            if (Shown().starts_with("offerpack_energy")) today += Shown().back();
            play.Press(Input::Key::Back);
        }
        ++shown[today];
        play.StayAway(24);
    }
    EXPECT_GE(shown["1"], 3);
    EXPECT_GE(shown["2"], 1);
    EXPECT_LE(shown["2"], 2);
    EXPECT_EQ(shown[""] + shown["1"] + shown["2"], 10) << "one of them a day";
}

TEST_F(OfferPacks, AreChangedAndTakenOutByTheServerForAWhile) {
    play.Boot();
    const auto limit = [](const char* id) { return Table<OfferPackDefinition>::Find(id)->Limit; };
    const auto change = [](const char* from) {
        // The inner list is JSON written as text inside JSON, hence the escaped quotes. Ids that
        // no offer has are passed over.
        OfferOverride::Parse(Json::Parse(std::string(R"({"active_time": ")") + from + R"(", "end_time": "2030-01-01",
            "deletepack": ["secondwind", "nobody"],
            "override": "[{\"Uid\": \"welcome\", \"limit\": 2, \"reward_2\": \"gems,70\"}, {\"Uid\": \"nobody\"}]"})"));
    };
    // A change whose time hasn't come leaves the table alone: from 2029 the limit stays 1, from
    // 2024 it becomes 2.
    change("2029-01-01");
    EXPECT_EQ(limit("welcome"), 1);
    change("2024-01-01");
    EXPECT_EQ(limit("welcome"), 2);
    Level("4");
    play.Set("Energy", "50");
    PrefabItem("Energy", 48).Charge(EnumEconSpendType::SPEEDUP);
    play.Wait(1.5f);
    EXPECT_FALSE(Has("secondwind"));
    const int gems = Gems();
    for (const bool isLeft : {true, false}) {
        play.ClosePanels();
        play.Tap("offer_welcome");
        play.Wait(1);
        play.Tap("UIPanel_GiftBag/btn_Buy");
        play.Wait(Soon);
        EXPECT_EQ(Has("welcome"), isLeft);
    }
    // Two purchases at the changed 70 gems, not the usual 75.
    EXPECT_EQ(Gems(), gems + 140);
}

TEST_F(OfferPacks, AreForgottenAltogether) {
    play.Boot();
    Level("3");
    EXPECT_TRUE(Has("welcome"));
    const auto holds = [](const char* name) { return Conditions::Hold({{name, "welcome"}}); };
    EXPECT_FALSE(holds("Buy"));
    OfferPackManager::DeletePack({"welcome", "nobody"});
    play.Wait(1.5f);
    EXPECT_FALSE(Has("welcome"));
    EXPECT_TRUE(holds("Buy") && holds("Didn`t buy")) << "nobody waits for what there isn't";
}

TEST_F(OfferPacks, ThatHoldNothingAreNotOffered) {
    play.Boot();
    const auto serve = [](const char* reward) {
        const Json change = Json::Object{{"Uid", "welcome"}, {"reward_1", reward}};
        OfferOverride::Parse(Json::Object{{"override", Json::List{change}}});
    };
    serve("gems");
    Level("3");
    EXPECT_FALSE(Has("welcome"));
    serve("gems,40");
    play.Wait(1.5f);
    EXPECT_TRUE(Has("welcome"));
    serve("NobodyKnowsThis,1");
    // No wait here: an offer that has lost its goods stops as soon as the change is read, while
    // coming takes a new look.
    EXPECT_FALSE(Has("welcome"));
}
} // namespace
