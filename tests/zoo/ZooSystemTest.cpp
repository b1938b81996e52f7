/*
 * Checks how the zoo's state is read from a save, repaired, taken over from an older form and
 * written back, and how its room, prices and levels grow. The tests put a save into the store, end
 * the game, and then ask ZooSystem what it made of it. A restart shows what was really saved.
 */
#include "zoo/ZooSystem.h"
#include "definitions/FogDefinition.h"
#include "persistence/Prefs.h"
#include "play/driver/GamePlay.h"

namespace {
struct ZooSave : testing::Test {
    GamePlay play;
    // As if that had been saved.
    void Load(const std::string& text) {
        play.Boot();
        PlayerDataPrefs::Instance().SetString(ZooSystem::SaveKey_ZooSystem, text);
        // The text must be committed before the game is killed, since only what is in the store is
        // there for the next reading.
        LocalStore::Instance().Commit();
        play.Kill();
    }
};

TEST_F(ZooSave, ReadsWhatIsThere) {
    Load(R"({"dataVersion":5,"foodCount":7,"buyPackCapacity":"4","packItems":{"CR_A1":2,"CR_Unknown":3,"CR_B1":0},)"
         R"("feedCount":-3,"zooExperience":50})");
    EXPECT_EQ(ZooSystem::FoodCount(), 7);
    // A negative count is read as 0.
    EXPECT_EQ(ZooSystem::FeedCount(), 0);
    EXPECT_EQ(ZooSystem::feeddMax(), 4) << "the first reward waits";
    EXPECT_FALSE(ZooSystem::UnlockMarket());
    // Only the two CR_A1 count. The unknown kind isn't counted, but it is still there in what is
    // saved below, while the kind with a count of 0 is dropped.
    EXPECT_EQ(ZooSystem::PackItemCount(), 2);
    // A kind that a later version knows again isn't lost meanwhile.
    play.Restart();
    const Json saved = PlayerDataPrefs::Instance().GetCustomObject(ZooSystem::SaveKey_ZooSystem);
    EXPECT_EQ(saved["packItems"].Write(), R"({"CR_A1":2,"CR_Unknown":3})");
}

TEST_F(ZooSave, SetsAsideWhatCantBeRead) {
    Load(R"({"foodCount":7,"packItems":"broken"})");
    // One part that can't be read spoils the whole save, so the 7 isn't taken over either. What is
    // collected from then on is saved as usual.
    EXPECT_EQ(ZooSystem::FoodCount(), 0);
    EXPECT_TRUE(ZooSystem::CollectFoodToBasket(2));
    play.Restart();
    EXPECT_EQ(ZooSystem::FoodCount(), 2);
}

TEST_F(ZooSave, TakesOverTheOldStream) {
    play.Boot();
    PlayerDataPrefs& prefs = PlayerDataPrefs::Instance();
    const auto old = GetSaveStream([](QZBinaryWriter& writer) {
        // The old form has no names, so the order counts: these three numbers, then the items,
        // then the feed.
        writer(std::int32_t(2), std::int32_t(9), std::int32_t(8)); // version, food, slots
        writer.Array(std::map<std::string, int>{{"CR_A1", 3}, {"", 2}});
        writer(std::int32_t(5));
    });
    prefs.SetString("Save_ZooSystem", *old);
    // The new key must be gone, so that the old stream is all there is to read.
    prefs.ClearKey(ZooSystem::SaveKey_ZooSystem);
    LocalStore::Instance().Commit();
    play.Kill();
    // Three items and not five: those without a name are left out.
    EXPECT_EQ(std::tuple(ZooSystem::FoodCount(), ZooSystem::FeedCount(), ZooSystem::PackItemCount()),
              std::tuple(9, 5, 3));
    play.Restart();
    // The old key is removed once the state has been taken over, and the food is still there after
    // the restart.
    EXPECT_FALSE(PlayerDataPrefs::Instance().HasKey("Save_ZooSystem"));
    EXPECT_EQ(ZooSystem::FoodCount(), 9);
}

TEST_F(ZooSave, RoomAndItsPriceGrow) {
    play.Boot();
    EXPECT_EQ(ZooSystem::PackCapacity(), 14);
    const std::pair<int, int> prices[] = {{36, 100}, {40, 150}, {56, 150}, {60, 200}, {80, 250}};
    int bought = 0;
    for (const auto& [slots, price] : prices) {
        // The table gives totals but the call adds, so only the difference goes in: 36, then 4,
        // 16, 4 and 20.
        ZooSystem::AddZooPackCapacity(slots - std::exchange(bought, slots));
        EXPECT_EQ(ZooSystem::GetZooPackPrice(), price) << slots;
        EXPECT_EQ(ZooSystem::PackCapacity(), 14 + slots);
    }
}

TEST_F(ZooSave, EachLevelIsCelebratedOnce) {
    play.Boot();
    play.Set("area", "Level_Zoo");
    std::vector<int> reached;
    ZooSystem::onLevelUp->Connect([&](int level) { reached.push_back(level); });
    int need = 0;
    for (int level = 1; level <= 3; ++level) need += ZooExperienceDefinition::GetDefinition(level)->experience;
    // One point short of level 4. A single gain passes two levels, and each is told by itself and
    // in order.
    ZooSystem::AddZooExperience(need - 1);
    EXPECT_EQ(reached, (std::vector{2, 3}));
    ZooSystem::AddZooExperience(1);
    EXPECT_EQ(reached, (std::vector{2, 3, 4}));
    // Three levels gained, with four slots for each, make 26.
    EXPECT_EQ(ZooSystem::PackCapacity(), 14 + 3 * 4);
}
} // namespace
