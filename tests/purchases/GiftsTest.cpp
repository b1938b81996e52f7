/*
 * Plays the offers that come with level, time or season, from the moment they show themselves
 * until they are bought or over. An offer has an icon on the right of the main screen and a panel
 * that may open by itself; the tests look at both. Most of them set a level, call Rest so that a
 * panel may come, and raise the event that brings it. Payments and the server's documents are
 * steered through play.Service, and what was delivered is read from the gems and the energy.
 */
#include "fog/Component_FogArea.h"
#include "hud/MainScreen.h"
#include "objects/LootBundle.h"
#include "OnBoard.h"
#include "play/driver/GamePlay.h"
#include "purchases/offers/EnergyPassManager.h"
#include "purchases/offers/HolidayPackManager.h"
#include "purchases/offers/RemoteValue3DayPackData.h"
#include "Purse.h"
#include "ui/UIManager.h"

namespace {
constexpr float Soon = 5; // by then whatever comes by itself is there

// Icons may wait behind others.
const MainScreen::Icon& Icon(const std::string& name) {
    // The name has to be among the icons on the right, as the result of the search is used without
    // a check. Whether the icon can be seen is asked by IsOffered.
    const auto icons = MainScreen::IconsOf(MainScreen::Place::Right);
    return **std::ranges::find(icons, name, &MainScreen::Icon::name);
}
bool IsOffered(const std::string& icon) {
    return MainScreen::IsOpen(Icon(icon));
}

// What lets them come.
void ClearObstacle(GamePlay& play) {
    // Raises the event itself instead of clearing anything. It needs a thing on the cell to hand
    // over, so one is put there if the cell is empty.
    if (play.At(26, 5).empty()) play.Set("OB1_A", "26,5");
    play.Frames(1);
    LootBundle::OnEmptied->Raise(ThingOn(26, 5));
}
// Takes the game only to have the same signature as ClearObstacle, so that both fit into the rows
// below.
void LiftFog(GamePlay&) {
    Component_FogArea::OnDestroyFog->Raise(FogGroupID::F4);
}

class Gifts : public testing::Test {
protected:
    GamePlay play;
    // At home, and nothing is open any more.
    void Settle() {
        // Looks again after each round of closing, since the next panel may have waited for the
        // last one to go.
        for (play.Wait(Soon); UIManager::HasUI(); play.Wait(Soon)) play.ClosePanels();
    }
    // What waits has gone, and the next one that comes may show itself.
    void Rest() {
        play.ClosePanels();
        play.Set("peace", "0");
        // Little energy, because with plenty the energy gift shows only its icon and doesn't open
        // by itself.
        play.Set("Energy", "20");
    }
    void Level(const std::string& level) {
        play.Set("level", level);
        Settle();
    }
    void Open(const std::string& icon) {
        // Calls what the icon does and needs no finger, so an icon hidden behind others can be
        // opened as well.
        Icon(icon).tap();
        play.Wait(1);
    }
};

TEST_F(Gifts, ShowThemselvesOnceAndGoWithTheirTime) {
    struct Row {
        const char *level, *panel, *icon;
        void (*come)(GamePlay&);
    };
    const Row rows[] = {{"6", "UIPanel_BigStrengthGift", "btn_BigStrengthGift", ClearObstacle},
                        {"7", "UIPanel_LimitBuyGift", "btn_LimitBuyGift", ClearObstacle},
                        {"7", "UIPanel_NewPlayerGift", "btn_NewPlayerGift", LiftFog}};
    play.Boot();
    Level("5");
    ClearObstacle(play);
    for (const Row& row : rows) {
        EXPECT_FALSE(IsOffered(row.icon)) << "too early";
        Level(row.level);
        Rest();
        row.come(play);
        play.Wait(Soon);
        // The whole list is compared, so a second open panel would fail here too.
        EXPECT_EQ(play.Value("panels"), "[\"" + std::string(row.panel) + "\"]") << "one at a time";
        Settle();
        EXPECT_TRUE(IsOffered(row.icon));
        // After 49 hours the offer is over. The event is raised once more below, and must not
        // bring it back.
        play.StayAway(49);
        Settle();
        row.come(play);
        play.Wait(Soon);
        EXPECT_FALSE(IsOffered(row.icon)) << "never again";
        EXPECT_FALSE(UIManager::GetUIByPrefabName(row.panel));
        Settle();
    }
}

// The last purchase is confirmed when the game is gone.
TEST_F(Gifts, AreDeliveredByTheNextGameAndThenUsedUp) {
    struct Row {
        const char *level, *icon;
        std::vector<const char*> buttons;
        // What all buttons of a row bring together: the second row has three packs of 120 gems and
        // 430 energy, which makes 360 and 1290.
        int gems, energy;
    };
    const Row rows[] = {
        {"6", "btn_BigStrengthGift", {"UIPanel_BigStrengthGift/btn_Buy"}, 0, 1020},
        {"7",
         "btn_LimitBuyGift",
         {"UIPanel_LimitBuyGift/pack_1/btn", "UIPanel_LimitBuyGift/pack_2/btn", "UIPanel_LimitBuyGift/pack_3/btn"},
         3 * 120,
         3 * 430}};
    play.Boot();
    for (const Row& row : rows) {
        play.Set("Energy", "200"); // no more comes by itself
        Level(row.level);
        ClearObstacle(play);
        Settle();
        const int gems = Gems(), energy = Energy();
        for (const char* button : row.buttons) {
            // Compares pointers, not texts. That works because button is copied from the same
            // vector, so only the last one is equal to back().
            play.Service("payments", button == row.buttons.back() ? "hold" : "succeed");
            Open(row.icon);
            play.Tap(button);
            play.Frames(1);
            // The earlier purchases are confirmed and delivered here. The last one is left open,
            // and the game is killed with it.
            if (button != row.buttons.back()) Settle();
        }
        play.Kill();
        Settle();
        play.Service("payments", "succeed");
        EXPECT_EQ(Gems(), gems + row.gems);
        EXPECT_EQ(Energy(), energy + row.energy);
        EXPECT_FALSE(IsOffered(row.icon));
    }
}

// What the server describes without its goods would be paid for nothing.
TEST_F(Gifts, ThatHoldNothingAreNotOffered) {
    // The brace is already in it, so a size above 1 means that a member stands there and a comma
    // is due. The closing brace is added when the document is served.
    std::string document = "{";
    for (const auto& [member, pack] : {std::pair{"BigEnergy_Pack", "BigEnergy_Pack_1"},
                                       {"Limit_Pack", "Limit_three_Pack_1"},
                                       {"ThreeDays_Pack", "ThreeDays_Special_Pack_1"}})
        document +=
            std::string(document.size() > 1 ? ", " : "") + "\"" + member + "\": {\"Pack_id\": \"" + pack +
            R"(", "open": true, "payID": 24, "price": 1, "time_hour": 24, "Limit": 1, "packs": {"a": "energy"}})";
    // Served before the boot, so that the game finds it from the start. Each pack is open and has
    // a price, but its goods are "energy" with no amount.
    play.Service("remote.DuzarUdir_Pack", document + "}");
    play.Boot();
    for (const char* level : {"6", "7"}) {
        Level(level);
        ClearObstacle(play);
        LiftFog(play);
        for (const char* icon : {"btn_BigStrengthGift", "btn_LimitBuyGift", "btn_NewPlayerGift"})
            EXPECT_FALSE(IsOffered(icon)) << icon;
    }
}

TEST_F(Gifts, OfEnergyLeaveWhoHasPlentyAlone) {
    play.Boot();
    Level("6");
    Rest();
    // Replaces the 20 that Rest has just set. The offer is there all the same, but only as an
    // icon.
    play.Set("Energy", "900");
    ClearObstacle(play);
    play.Wait(Soon);
    EXPECT_EQ(play.Value("panels"), "[]");
    EXPECT_TRUE(IsOffered("btn_BigStrengthGift"));
}

// Some servers write parts of a document as texts.
TEST_F(Gifts, AreReadFromTextsWithinTheDocument) {
    const Json packs = Json::Object{{"a", "gems,77"}};
    // A text within a text: the goods are written into the gift as one, and the gift into the
    // document as another. Even "open" is a text here. If a level weren't unpacked, the 77 gems
    // would be missing.
    const Json gift =
        Json::Object{{"Pack_id", "BigEnergy_Pack_1"}, {"open", "true"}, {"payID", 24}, {"price", 1}, {"time_hour", 24},
                     {"packs", packs.Write()}};
    play.Service("remote.DuzarUdir_Pack", Json(Json::Object{{"BigEnergy_Pack", gift.Write()}}).Write());
    play.Boot();
    Level("6");
    Rest();
    ClearObstacle(play);
    play.Wait(Soon);
    const int gems = Gems();
    play.Tap("UIPanel_BigStrengthGift/btn_Buy");
    play.Wait(Soon);
    EXPECT_EQ(Gems(), gems + 77);
}

TEST_F(Gifts, AreUnpackedOnThreeDays) {
    play.Boot(); // at noon
    Level("5");
    play.StayAway(8); // so midnight is nearer than a whole day
    Rest();
    LiftFog(play);
    play.Wait(Soon);
    play.Tap("UIPanel_NewPlayerGift/btn_Buy");
    play.Wait(Soon);
    const int gems = Gems();
    play.Tap("UIPanel_NewPlayerGift/pack_1/btn");
    play.Wait(1);
    EXPECT_EQ(Gems(), gems + 120);
    play.Tap("UIPanel_NewPlayerGift/pack_2/btn");
    play.Wait(1);
    EXPECT_EQ(Gems(), gems + 120) << "not yet";
    // From noon eight and five hours lead past midnight, to about one o'clock. A new date alone
    // doesn't open the second pack.
    play.StayAway(5);
    Settle();
    Open("btn_NewPlayerGift");
    // 24 hours less 5 would be 19; the seconds played in between bring it just below.
    EXPECT_EQ(play.Says("UIPanel_NewPlayerGift/pack_2/btn"), "18h 59m") << "a whole day after the first";
    play.StayAway(24 * 30); // what is paid waits
    Settle();
    // The third before the second, so the order doesn't matter once both are due. The icon has to
    // stay until the last one is taken.
    for (const char* day : {"3", "2"}) {
        EXPECT_TRUE(IsOffered("btn_NewPlayerGift"));
        Open("btn_NewPlayerGift");
        play.Tap(std::string("UIPanel_NewPlayerGift/pack_") + day); // the card does what its button does
        Settle();
    }
    EXPECT_EQ(Gems(), gems + 360);
    EXPECT_FALSE(IsOffered("btn_NewPlayerGift"));
}

TEST_F(Gifts, OfTheEnergyPassWaitForTheirLevels) {
    play.Boot();
    Level("5");
    // Restarted here as it is at level 9 below, so that the level alone makes the difference.
    play.Restart();
    Settle();
    EXPECT_FALSE(IsOffered("btn_EnergyPass"));
    Level("9");
    play.Restart();
    Settle();
    Open("btn_EnergyPass");
    play.Tap("UIPanel_EnergyPass/btn_Buy");
    play.Wait(Soon);
    EXPECT_EQ(EnergyPassManager::Instance().Ready(), 4);
    Settle();
    Open("btn_EnergyPass"); // at the first that waits
    play.Set("Energy", "200");
    play.Tap("UIPanel_EnergyPass/item/prize/btn");
    play.Wait(1);
    // The first prize adds 150 to the 200, and one fewer is ready afterwards.
    EXPECT_EQ(Energy(), 350);
    EXPECT_EQ(EnergyPassManager::Instance().Ready(), 3);
    Settle();
    Level("20");
    play.Restart();
    Settle();
    EXPECT_EQ(EnergyPassManager::Instance().Ready(), 12);
    // One was taken at level 9 and 12 are ready now, which makes the 13 steps from 0 to 12. They
    // are taken without the panel, and with nothing left the icon goes.
    for (int step = 0; step < 13; ++step) EnergyPassManager::Instance().Now().take(step, {});
    EXPECT_FALSE(IsOffered("btn_EnergyPass"));
}

// In winter, for who has got so far; he is reminded on most days, and never twice.
TEST_F(Gifts, OfTheSeasonComeAgainUntilTheyAreBought) {
    play.Boot();
    Level("8");
    EXPECT_FALSE(IsOffered("btn_HolidayPack"));
    // Counted in hours, so he stays away for 950 days.
    play.StayAway(24 * 950);
    int shown = 0;
    for (int day = 0; day < 6; ++day) {
        const int before = shown;
        // Back closes whatever has come, and the next round gives the following panel its turn. In
        // 24 rounds the pack may be counted once at most, which is checked below.
        for (int i = 0; i < 24; ++i) { // what the day offers comes first
            play.Set("peace", "0");
            play.Wait(Soon);
            shown += bool(UIManager::GetUIByPrefabName("UIPanel_HolidayPack"));
            play.Press(Input::Key::Back);
        }
        EXPECT_LE(shown, before + 1);
        play.StayAway(24);
    }
    // Two of the six days are enough, as he isn't reminded on each of them.
    EXPECT_GE(shown, 2);
    Settle();
    Open("btn_HolidayPack");
    play.Tap("UIPanel_HolidayPack/btn_Buy");
    Settle();
    EXPECT_FALSE(IsOffered("btn_HolidayPack"));
    play.Restart();
    Settle();
    EXPECT_FALSE(IsOffered("btn_HolidayPack"));
    play.StayAway(24 * 365);
    EXPECT_FALSE(IsOffered("btn_HolidayPack")) << "he has the coat";
    EXPECT_FALSE(IsOffered("btn_Value3DayPack")) << "the welcome basket is still to come";
}

// The second basket of three days follows the first, and with each of the server's dates another one.
TEST_F(Gifts, OfThreeDaysFollowEachOther) {
    const char* icon = "btn_Value3DayPack";
    // Writes a basket as the server would send it, with its dates and the goods of three days. The
    // second day is left empty, and the third holds 7 gems.
    const auto serve = [&](const char* from, const char* to, const char* goods) {
        play.Service("remote.Value3DayPack2", std::string(R"({"payID": 26, "price": 2.99, "startDate": ")") + from +
                                                  R"(", "endDate": ")" + to + R"(", "items1": [")" + goods +
                                                  R"("], "items2": [], "items3": ["gems,7"]})");
    };
    play.Boot();
    serve("2024-05-01", "2024-06-01", "gems,5");
    play.Restart();
    Settle();
    EXPECT_FALSE(IsOffered(icon)) << "the welcome basket is still to come";
    // Brings the welcome basket, which has to be over first; 49 hours see to that.
    LiftFog(play);
    play.StayAway(49);
    Settle();
    Open(icon);
    play.Tap("UIPanel_Value3DayPack/btn_Buy");
    Settle();
    const int gems = Gems();
    // Another basket is served while the bought one is still unpacked. It must not change what was
    // paid for.
    serve("2024-07-01", "2024-08-01", "gems,100");
    play.StayAway(24 * 60);
    Settle();
    for (const char* day : {"1", "2"}) {
        Open(icon);
        play.Tap(std::string("UIPanel_Value3DayPack/pack_") + day + "/btn");
        Settle();
    }
    // 5 from items1 and 7 from items3. The 100 of the new basket would show here if it had taken
    // the place of the old one.
    EXPECT_EQ(Gems(), gems + 12) << "what he has bought";
    EXPECT_TRUE(IsOffered(icon));
    EXPECT_EQ(RemoteValue3DayPackData::Instance().Now().packs[0].state, Pack::State::Ready) << "it isn't the old one";
    Open(icon);
    play.Tap("UIPanel_Value3DayPack/btn_Buy");
    play.Wait(Soon);
    play.Tap("UIPanel_Value3DayPack/pack_1/btn");
    Settle();
    // The 12 from before and the 100 of the new basket's first day.
    EXPECT_EQ(Gems(), gems + 112);
}

// The first formats knew nothing of who has paid.
TEST_F(Gifts, OfThreeDaysAreReadFromOlderRecords) {
    play.Boot();
    QZBinaryWriter old;
    const auto day = std::uint64_t(TimerService::UtcNow().UnixSeconds());
    // Order and types have to be just what the reader takes for this format, or bytes would be
    // left over or missing at the end. The second time lies 86400 seconds, one day, after now, so
    // the record isn't out of date.
    old(std::uint8_t(1), day, day + 86400, 26, "2.99", std::uint8_t(1), "gems", 5, std::uint8_t(0), std::uint8_t(0),
        false, false, false);
    QZBinaryReader reader(old.Bytes());
    RemoteValue3DayPackData& pack = RemoteValue3DayPackData::Instance();
    reader(pack);
    EXPECT_EQ(reader.Left(), 0u);
    EXPECT_FALSE(pack.IsBought());
    EXPECT_FALSE(pack.HasMore());
}
} // namespace
