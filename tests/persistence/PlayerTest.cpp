/*
 * Feeds experience to the player and checks the levels that come of it, then checks that his id,
 * name and level outlive a restart. Both tests boot a GamePlay and work on the one Player
 * instance; the first puts its own table of needs in place, so its numbers don't hang on the
 * game's data.
 */
#include "persistence/Player.h"
#include "engine/Moments.h"
#include "persistence/Prefs.h"
#include "play/driver/GamePlay.h"

namespace {
using Player = QZUserModel::Player;

TEST(Player, ExperienceRaisesTheLevelAndTheRestIsKept) {
    GamePlay play;
    play.Boot();
    Player& player = Player::Instance();
    // A level without an entry answers nullopt. Level 3 needs 200, yet even INT32_MAX goes no
    // further than 3, because there is no entry for 4.
    Player::RequireExperience.Replace([](int level) {
        const std::map<int, int> needs{{1, 100}, {2, 150}, {3, 200}};
        return needs.contains(level) ? std::optional(needs.at(level)) : std::nullopt;
    });
    std::vector<int> reached;
    Moments::Enter("level-up", "rewards", [&] { reached.push_back(player.curentLevel); });
    struct Case {
        int before, delta, level, after;
    };
    // From level 1, 260 pays 100 and then 150, which makes level 3 with 10 left. A debt of -50
    // counts as 0, so 100 is just enough for level 2. A negative gain changes nothing.
    for (const Case& c : {Case{0, 99, 1, 99},
                          {0, 250, 3, 0},
                          {0, 260, 3, 10},
                          {-50, 100, 2, 0},
                          {5, 0, 1, 5},
                          {5, -9, 1, 5},
                          {0, INT32_MAX, 3, INT32_MAX - 250}}) {
        player.curentLevel = 1;
        player.curentExperience = c.before;
        reached.clear();
        player.UpdateExprience(c.delta);
        EXPECT_EQ(player.curentLevel, c.level) << c.delta;
        EXPECT_EQ(player.curentExperience, c.after) << c.delta;
        // The moment is entered once for each level gained, not once for each call: 250 at once
        // gives two.
        EXPECT_EQ(reached.size(), std::size_t(c.level - 1)) << c.delta;
    }
    player.UpdateExprience(10);
    EXPECT_EQ(player.curentLevel, 3) << "there is no further one";
}

TEST(Player, IsTheSameOneAfterARestart) {
    GamePlay play;
    play.Boot();
    const std::string id = Player::Instance().Id;
    EXPECT_EQ(id.size(), 36u);
    EXPECT_TRUE(PlayerDataPrefs::Instance().NewPlayer());
    Player::Instance().Name = "Ann";
    Player::Instance().curentLevel = 4;
    play.Restart();
    EXPECT_EQ(Player::Instance().Id, id);
    EXPECT_EQ(Player::Instance().Name, "Ann");
    EXPECT_EQ(Player::Instance().curentLevel, 4);
    EXPECT_FALSE(PlayerDataPrefs::Instance().NewPlayer());
}
} // namespace
