#include "board/DrawnObject.h"
#include "definitions/Currencies.h"
#include "definitions/EconTypes.h"
#include "engine/Random.h"
#include "engine/Time.h"
#include "persistence/Player.h"
#include "play/driver/Gardener.h"
#include "purchases/offers/UIPanel_GiftBag.h"
#include "rings/UIPanel_RingGame.h"
#include "tutorial/UI_TutorManager.h"
#include "ui/UIManager.h"

namespace {
int Level() {
    return QZUserModel::Player::Instance().curentLevel;
}

// Somebody who has never played.
struct Newcomer {
    GamePlay play;
    Gardener player{play};
    int gemsSpent = 0;

    explicit Newcomer(std::uint64_t seed) : play("first", seed) {
        play.stories = true;
        play.Boot();
        Watch();
    }
    void Watch() {
        Currencies::OnSpent->Connect(
            [this](CurrencyID id, int amount, EnumEconSpendType on, const MatchObjectDefinition*) {
                // What he treats himself to at the market is no need.
                if (id == CurrencyID::Premium && on != EnumEconSpendType::MARKET_BUY) gemsSpent += amount;
            });
    }
    void ExpectLedTo(int level) {
        player.isEnough = [&] { return Level() >= level; };
        player.Play(60);
        EXPECT_GE(Level(), level) << player.Sum() << play.State().ToText();
        EXPECT_LT(player.diary.longestUseless, 60) << player.Sum();
        EXPECT_THAT(player.diary.stuckIn, testing::IsEmpty());
        EXPECT_THAT(player.diary.errors, testing::IsEmpty());
        EXPECT_EQ(gemsSpent, 0);
    }
};

// Also who takes the ring off the first chest before its lesson comes has that puzzle once.
TEST(NewPlayer, IsLedFromTheFirstStartToLevelSix) {
    Newcomer newcomer(1);
    std::vector<int> puzzles;
    Ref<UIPanel_RingGame> last;
    newcomer.player.meanwhile = [&] {
        const auto puzzle = UIManager::TryGetUI<UIPanel_RingGame>();
        if (puzzle && !(puzzle == last)) puzzles.push_back(puzzle->data.level);
        last = puzzle;
    };
    newcomer.ExpectLedTo(6);
    EXPECT_THAT(puzzles, testing::ElementsAre(1, 2, 3, 4, 5));
    EXPECT_THAT(newcomer.player.diary.lessons,
                testing::IsSupersetOf({"RingLevel", "NewStart", "RingLevel2", "Dialog1End", "CollectOrder",
                                       "UnlockOrder", "MakeOrder", "ClickOrder2"}));
}

// The game ends in each step of each lesson and in each puzzle, and he goes on there; also one who leaves the puzzles.
TEST(NewPlayer, GoesOnWhereTheGameEnded) {
    for (const bool isHasty : {false, true}) {
        SCOPED_TRACE(isHasty);
        Newcomer newcomer(2);
        newcomer.player.isHasty = isHasty;
        std::set<std::string> kills;
        bool hadGift = false;
        newcomer.player.meanwhile = [&] {
            hadGift = hadGift || DrawnObject::IsExists("NPC_B1");
            const std::string lesson = UI_TutorManager::Running();
            const auto puzzle = UIManager::TryGetUI<UIPanel_RingGame>();
            std::string now;
            if (!lesson.empty())
                now = lesson + newcomer.play.Value("lesson.step");
            else if (puzzle)
                now = "puzzle " + std::to_string(puzzle->data.level);
            if (now.empty() || !kills.insert(now).second) return;
            newcomer.play.Kill();
            newcomer.Watch();
        };
        newcomer.ExpectLedTo(4);
        EXPECT_GT(kills.size(), 20u);
        EXPECT_THAT(newcomer.player.diary.lessons,
                    testing::IsSupersetOf({"Dialog1End", "FiveToTwo", "CollectOrder", "UnlockOrder", "MakeOrder"}));
        EXPECT_TRUE(hadGift) << "in the first chest";
    }
}

// He leaves all puzzles, and touches whatever he likes between the lessons.
TEST(NewPlayer, MayLeaveWhatHeDoesntLike) {
    Newcomer newcomer(3);
    newcomer.player.isHasty = true;
    newcomer.ExpectLedTo(3);
}

// He always finds something to do, and nothing stops him. Nobody asks him for money in the first ten minutes, nor more
// than once in ten minutes after them.
TEST(NewPlayer, HasEnoughToDoForHalfAnHour) {
    Newcomer newcomer(4);
    const double start = Time::Now();
    std::vector<double> offered;
    bool isOffered = false;
    newcomer.player.meanwhile = [&] {
        const auto bag = UIManager::TryGetUI<UIPanel_GiftBag>();
        bool now = bag && bag->data.pack.SaveID.starts_with("offerpack_"); // others come by balloon
        for (const char* panel : {"UIPanel_BigStrengthGift", "UIPanel_LimitBuyGift", "UIPanel_EnergyPass",
                                  "UIPanel_NewPlayerGift", "UIPanel_CycleGift"})
            now = now || UIManager::GetUIByPrefabName(panel);
        const bool isUnasked =
            !newcomer.play.doing.starts_with("looked at") && !newcomer.play.doing.starts_with("followed");
        if (now && !std::exchange(isOffered, now) && isUnasked) offered.push_back((Time::Now() - start) / 60);
        isOffered = now;
    };
    newcomer.player.Play(30);
    EXPECT_THAT(offered, testing::Not(testing::IsEmpty()));
    for (double last = 0; const double minute : offered) EXPECT_GE(minute - std::exchange(last, minute), 9.9);
    EXPECT_THAT(newcomer.player.diary.errors, testing::IsEmpty());
    EXPECT_THAT(newcomer.player.diary.stuckIn, testing::IsEmpty());
    EXPECT_GE(Level(), 7);
    EXPECT_LE(Level(), 11); // most are at 9 or 10
    EXPECT_LT(newcomer.player.diary.longestUseless, 60);
    EXPECT_LT(newcomer.gemsSpent, 5) << "a little haste may cost something\n" << newcomer.player.Sum();
}

// A child has the phone first: fingers anywhere, the back key, and now and then the game is gone.
TEST(NewPlayer, IsLedOnAfterRandomFingers) {
    for (const std::uint64_t seed : {11, 12, 13}) {
        SCOPED_TRACE(seed);
        Newcomer newcomer(seed);
        Random chance;
        chance.Seed(seed);
        const auto anywhere = [&] { return PixelPoint{float(chance.Range(0, 1280)), float(chance.Range(0, 720))}; };
        for (int touches = 0; touches < 260; ++touches) {
            const PixelPoint at = anywhere();
            if (touches % 40 == 39)
                newcomer.player.Play(0.03f);
            else if (touches % 90 == 60) {
                newcomer.play.Kill();
                newcomer.Watch();
            } else if (touches % 25 == 0)
                newcomer.play.Press(Input::Key::Back);
            else
                newcomer.play.Drag({at, touches % 4 == 0 ? at : anywhere()});
            newcomer.play.Wait(0.1f * float(chance.Range(0, 6)));
        }
        newcomer.ExpectLedTo(3);
    }
}
} // namespace
