/*
 * Follows rewards from the moment they are owed until a balloon sets them down in the area they
 * are meant for. Rewards::Owe and Grant write them down, the balloon flies in, a tap unpacks it,
 * and what finds no room stays owed. Most tests therefore compare a pair, what lies on the board
 * and what is still owed, whose sum must not change through travel, kills or a full board. Others
 * deal with the panel that presents a prize, and with its order among other panels and balloons.
 */
#include "board/Board.h"
#include "board/DrawnObject.h"
#include "board/InputManager.h"
#include "bridge/LocalStore.h"
#include "definitions/BringSceneRewards.h"
#include "definitions/Currencies.h"
#include "definitions/EconTypes.h"
#include "definitions/Rewards.h"
#include "engine/Screen.h"
#include "fog/balloons/AirBalloon.h"
#include "fog/balloons/AirBalloonManager.h"
#include "fog/balloons/BalloonView.h"
#include "fog/balloons/UIPanel_Tip_AirBalloon.h"
#include "foundation/Game.h"
#include "objects/Component_ArrowTip.h"
#include "OnBoard.h"
#include "persistence/Commit.h"
#include "persistence/LevelRecord.h"
#include "persistence/ProfileFolder.h"
#include "persistence/SavedModules.h"
#include "play/driver/GamePlay.h"
#include "purchases/PackSeller.h"
#include "Purse.h"
#include "quests/QuestFinder.h"
#include "ui/GiveReward.h"
#include "ui/GuiManager.h"
#include "ui/Popups.h"
#include "ui/UIManager.h"

namespace {
constexpr const char* Gift = "A5";
constexpr int Price = 10;

// Adds up amounts in both areas, not entries: one entry of three counts as 3.
int Owed(const std::string& name) {
    int count = 0;
    for (const RewardTargetType area : {RewardTargetType::Garden, RewardTargetType::Zoo})
        for (const BundleItem& item : BringSceneRewards::Instance().GetRewardsByTarget(area))
            if (item.PrefabName == name) count += item.Num;
    return count;
}
// Takes up one cell so that nothing can land there. The thing is both placed at the centre and
// entered as the occupant of the cell.
void Cover(const Cell& cell) {
    const Ref<DrawnObject> thing = DrawnObject::Create("Soft1");
    thing->SetRootPosition(cell.Center());
    thing->OccupyMetaCell(MetaCell(cell.XIndex(), cell.YIndex(), 1, 1));
}
// Does nothing when no balloon is there. A test to which that matters has to assert the balloon
// first.
void TapBalloon() {
    if (const Ref<AirBalloon> balloon = AirBalloon::Current()) balloon->Thing().Tapped();
}

TEST(Balloon, BringsHomeWhatWasGivenInTheZoo) {
    GamePlay play;
    play.Boot();
    play.Set("area", "Level_Zoo");
    Rewards::Grant({{Gift, 2, RewardTargetType::Garden}}, EnumEconEarnType::MAIL);
    play.Wait(5);
    EXPECT_FALSE(AirBalloon::Current()) << "it isn't for the zoo";
    play.Set("area", "Level_Home");
    play.Wait(2);
    ASSERT_TRUE(AirBalloon::Current());
    // It floats with its cargo and unpacks only when it is tapped.
    EXPECT_EQ(OnBoard(Gift), 0);
    TapBalloon();
    play.Wait(2);
    EXPECT_EQ(OnBoard(Gift), 2);
    EXPECT_EQ(Owed(Gift), 0);
    EXPECT_FALSE(AirBalloon::Current());
}

TEST(Balloon, ComesToWhereThePlayerLooks) {
    GamePlay play;
    play.Boot();
    Rewards::Owe({Gift, 1, RewardTargetType::Garden});
    play.Wait(5);
    ASSERT_TRUE(AirBalloon::Current());
    // The distance from the middle of the view, read anew at each call. A balloon has to be there.
    const auto away = [] { return (AirBalloon::Current()->Thing().Position2D() - View::Instance().centre).Length(); };
    play.Set("look", "40,5");
    play.Wait(1);
    // The view went away and the balloon stayed behind. After the restart it must float near the
    // place that the player sees now.
    const float left = away();
    play.Restart();
    play.Wait(1);
    ASSERT_TRUE(AirBalloon::Current());
    EXPECT_LT(away(), left / 2);
    play.Set("look", "5,40");
    play.Wait(1);
    const float before = away();
    Rewards::Owe({Gift, 1, RewardTargetType::Garden});
    play.Wait(5);
    EXPECT_LT(away(), before - 1) << "it comes for what is new";
    TapBalloon();
    play.Wait(5);
    // The loop below ends when the balloon has set off. Only then is the view moved, so it has to
    // follow to a place that wasn't in view at its start.
    Rewards::Owe({Gift, 1, RewardTargetType::Garden});
    while (AirBalloonManager::AnyWaits()) play.Wait(0.1f);
    play.Set("look", "26,5"); // while it is on its way
    play.Wait(3);
    ASSERT_TRUE(AirBalloon::Current());
    EXPECT_TRUE(AirBalloon::Current()->IsInView());
}

TEST(Balloon, CanBeTouchedWhereNothingIsFree) {
    GamePlay play;
    play.Boot();
    // With no free cell it must float above things, where one of them could catch the tap.
    for (const Ref<Cell>& cell : Board::Current()->EmptyLivingCells()) Cover(*cell);
    for (const char* cell : {"30,12", "30,3"}) { // from behind to the front
        play.Set("look", cell);
        Rewards::Owe({Gift, 1, RewardTargetType::Garden});
        play.Wait(5);
    }
    ASSERT_TRUE(AirBalloon::Current());
    const DrawnObject& balloon = AirBalloon::Current()->Thing();
    const PixelPoint middle = View::ToPixels(WorldPoint(balloon.GetPicture()->WorldBounds().centre));
    // The middle of its picture must hit the balloon itself and not what stands behind it or in
    // front.
    EXPECT_EQ(InputManager::GetObjectUnderScreenPoint(middle).Get(), &balloon);
}

TEST(Balloon, TakesAnimalsOutOfTheGarden) {
    GamePlay play;
    play.Boot();
    play.Set("CR_A1", "26,5");
    play.Wait(1);
    play.Restart();
    play.Wait(1);
    // An animal doesn't stay in the garden over a restart: its cell is empty and it is owed
    // instead.
    EXPECT_EQ(std::pair(play.At(26, 5), Owed("CR_A1")), std::pair(std::string(), 1));
    play.Set("zooexperience", "1"); // he has been there
    play.Set("area", "Level_Zoo");
    play.Wait(1);
    // The zoo may have some of its own, so only the difference counts.
    const int before = OnBoard("CR_A1");
    TapBalloon();
    play.Wait(1);
    EXPECT_EQ(std::pair(OnBoard("CR_A1"), Owed("CR_A1")), std::pair(before + 1, 0));
}

TEST(Balloon, KeepsWhatFindsNoRoomUntilThereIsSome) {
    GamePlay play;
    play.Boot();
    for (const Ref<Cell>& cell : Board::Current()->EmptyLivingCells()) Cover(*cell);
    play.Wait(1);
    Rewards::Grant({{Gift, 3}}, EnumEconEarnType::MAIL);
    play.Wait(4);
    ASSERT_TRUE(AirBalloon::Current()) << "it came down by itself";
    TapBalloon();
    play.Wait(1);
    // Nothing fits, so nothing is taken off what is owed, and the balloon can be tapped again.
    EXPECT_EQ(std::pair(OnBoard(Gift), Owed(Gift)), std::pair(0, 3));
    DrawnObject::GetDefObject("Soft1").front()->DestroyDrawnObject_Immediate();
    play.Wait(0.1f);
    TapBalloon();
    play.Wait(1);
    // One cell is free: one of the three lands and two stay owed.
    EXPECT_EQ(std::pair(OnBoard(Gift), Owed(Gift)), std::pair(1, 2));
    play.Kill();
    play.Wait(1);
    ASSERT_TRUE(AirBalloon::Current());
    // After a kill the parts may lie otherwise, but together they are still three.
    EXPECT_EQ(OnBoard(Gift) + Owed(Gift), 3);
}

// There is room for six at one end of the land, and for one more at the other, which is farther away.
TEST(Balloon, ShowsWhereMostOfItLanded) {
    constexpr std::size_t most = 6;
    GamePlay play;
    play.Boot();
    // So near that both ends of the land can't be seen at once.
    play.Set("zoom", "50");
    std::vector<Ref<Cell>> cells = Board::Current()->EmptyLivingCells();
    // From the greatest x to the smallest. The loop then covers all but the first six cells and
    // the last one, which leaves seven for the seven gifts.
    std::ranges::sort(cells, std::greater(), [](const Ref<Cell>& cell) { return cell->Center().x; });
    for (std::size_t i = most; i < cells.size() - 1; ++i) Cover(*cells[i]);
    Rewards::Owe({Gift, int(most) + 1, RewardTargetType::Garden});
    play.Wait(5);
    TapBalloon();
    play.Wait(5);
    const auto seen = std::ranges::count_if(DrawnObject::GetDefObject(Gift), [](const Ref<DrawnObject>& one) {
        return GuiManager::IsSeen(one->Position2D());
    });
    // The view must have gone to the end where six landed, not to the single one.
    EXPECT_GE(seen, int(most));
}

// A killed process leaves its files as they are. So they are copied at a hundred moments on the whole way of something
// that was bought in the zoo for home, with all saved each time that could be saved then.
TEST(Balloon, ArrivesOnceWheneverTheGameIsKilled) {
    constexpr int moments = 100;
    ProfileFolder folder;
    const auto copy = [&](int i) { return folder.path / std::to_string(i); };
    {
        GamePlay play("home", 1, folder.path / "played");
        play.Boot();
        play.Set("Coins", "100");
        int made = 0;
        // Each step is five frames, a save of all that can be saved, and a copy of the folder
        // under the next number.
        const auto playOn = [&](int count) {
            for (int i = 0; i < count; ++i) {
                play.Frames(5);
                Commit();
                std::filesystem::copy(folder.path / "played", copy(made++), std::filesystem::copy_options::recursive);
            }
        };
        play.Set("area", "Level_Zoo");
        playOn(2);
        // Payment and gift follow each other with no copy between them, so no copy may show one
        // without the other.
        Currencies::Charge(CurrencyID::Emblems, Price, EnumEconSpendType::BUY_ITEM);
        Rewards::Grant({{Gift, 1, RewardTargetType::Garden}}, EnumEconEarnType::MARKET_BUY);
        playOn(40);
        play.Set("area", "Level_Home");
        playOn(28);
        TapBalloon();
        playOn(30);
        // 2 + 40 + 28 + 30 copies. The loops below rely on there being one for each number.
        ASSERT_EQ(made, moments);
        ASSERT_EQ(OnBoard(Gift), 1);
    }
    int bought = 0;
    for (int i = 0; i < moments; ++i) {
        // Each copy is read by hand, without starting the game, which could put things right while
        // loading.
        GameRun run;
        LocalStore::Instance().Open(copy(i));
        Currencies::LoadValues();
        LoadCustomStream(BringSceneRewards::Instance(), "mk_cacherewards");
        SaveData_Level home;
        ASSERT_TRUE(LoadCustomStream(home, "Level_Home"));
        // The thing may be in the saved garden or still be owed. In both places at once it would
        // count as 2, in neither as 0.
        const auto there = std::ranges::count(home.drawnObjects, Gift, &SaveData_DrawnObject::prefabName);
        // 100 less the price of 10: a copy with 90 coins was made after the purchase.
        const bool isPaid = Coins() == 100 - Price;
        bought += isPaid;
        ASSERT_EQ(int(there) + Owed(Gift), isPaid ? 1 : 0) << "moment " << i;
    }
    // Only the two copies made before the purchase may be unpaid.
    EXPECT_EQ(bought, moments - 2);
    // And the game goes on from there.
    for (int i = 2; i < moments; i += 14) {
        GamePlay play("home", 1, copy(i));
        play.Boot();
        // Some copies were made in the zoo, so the way home comes first. Where the gift had landed
        // already, the tap finds no balloon and changes nothing.
        if (!Game::InAHomeArea()) play.Set("area", "Level_Home");
        play.Wait(1);
        TapBalloon();
        play.Wait(1);
        ASSERT_EQ(std::pair(OnBoard(Gift), Owed(Gift)), std::pair(1, 0)) << "moment " << i;
    }
}

TEST(Balloon, HandsOverWhatItOnceCarriedItself) {
    GamePlay play;
    play.Boot();
    SaveData_DrawnObject record{.prefabName = "Air_Balloon", .position = Vec3(Board::MapGridToWorld({26.5f, 5.5f}))};
    // Each text is a thing and its area, and the number says how many there are. The one without
    // an area belongs to the garden.
    record.customLoot = {{"A5,Garden", "A5", "Z_PR_A1,zoo"}, 3};
    DrawnObject::LoadFromSave_Entity(record);
    record.customLoot = {{"A5,Garden"}, 1};
    DrawnObject::LoadFromSave_Entity(record);
    play.Wait(0.5f);
    // Two from the first record and one from the second make three.
    EXPECT_EQ(std::pair(Owed(Gift), Owed("Z_PR_A1")), std::pair(3, 1));
    EXPECT_EQ(OnBoard("Air_Balloon"), 1) << "one brings what several carried";
    TapBalloon();
    play.Wait(1);
    EXPECT_EQ(std::pair(OnBoard(Gift), Owed("Z_PR_A1")), std::pair(3, 1)) << "the rest is for the zoo";
}

TEST(Balloon, PresentsPrizesOnAPanelThatStaysForAMoment) {
    GamePlay play;
    play.Boot();
    UIPanel_Tip_AirBalloon::Open({{Gift, 1, RewardTargetType::Garden}, {"Z_PR_A1", 2, RewardTargetType::Zoo}});
    play.Wait(1); // the loading screen goes first
    // It is too early for this: the panel stays, and the balloon doesn't come before it has
    // closed.
    play.Press(Input::Key::Back);
    play.Wait(1);
    EXPECT_EQ(play.Value("panels[0]"), "UIPanel_Tip_AirBalloon");
    EXPECT_FALSE(AirBalloon::Current());
    UIPanel_Tip_AirBalloon::Open({{Gift, 1, RewardTargetType::Garden}}); // a late order
    play.Tap("UIPanel_Tip_AirBalloon/item");
    play.Wait(3);
    EXPECT_FALSE(UIManager::HasUI()) << "without prizes";
    ASSERT_TRUE(AirBalloon::Current());
    // The late order is kept though no second panel shows it: 1 + 1 for the garden, and 2 for the
    // zoo.
    EXPECT_EQ(std::pair(Owed(Gift), Owed("Z_PR_A1")), std::pair(2, 2));
}

// The shop counts gems where it waited.
TEST(Balloon, GoesOnWhenTheShopOpensMeanwhile) {
    GamePlay play;
    play.Boot();
    play.Wait(2);
    EXPECT_TRUE(Rewards::Owe({Gift, 1, RewardTargetType::Garden}));
    while (AirBalloonManager::AnyWaits()) play.Frames(1);
    ASSERT_FALSE(AirBalloon::Current()) << "it is on its way";
    // Opened between the start of the flight and its end, and the flight must still be finished.
    UIManager::OpenUIPanel("UIPanel_NewShop");
    play.Wait(3);
    EXPECT_TRUE(AirBalloon::Current());
}

// The panel takes a moment to come, and must not come to an empty sky.
TEST(Balloon, WaitsForThePanelThatPresentsIt) {
    GamePlay play;
    play.Boot();
    UIManager::OpenUIPanel("UIPanel_Settings"); // where the prize was taken
    play.Wait(1);
    UIPanel_Tip_AirBalloon::Open({{Gift, 1, RewardTargetType::Garden}});
    play.Wait(2);
    play.Press(Input::Key::Back);
    play.Wait(4);
    EXPECT_EQ(play.Value("panels[0]"), "UIPanel_Tip_AirBalloon");
    // The prize still waits while the panel is open, so the balloon hasn't left without being
    // presented.
    EXPECT_TRUE(AirBalloonManager::AnyWaits());
}

// It hangs in the corner, and is presented as soon as his finger rests. But he taps the one that floats there already.
TEST(Balloon, IsNotPresentedOnceItIsUnpacked) {
    GamePlay play;
    play.Boot();
    // The first round has prizes for the garden alone. For the second, one for the zoo is put in
    // front, which the tap in the garden can't unpack.
    std::vector<RewardItem> gifts{{Gift, 2, RewardTargetType::Garden}};
    for (const char* panels : {"[]", "[\"UIPanel_Tip_AirBalloon\"]"}) {
        Rewards::Owe({Gift, 1, RewardTargetType::Garden});
        play.Wait(5);
        play.TapCell(26, 5);
        UIPanel_Tip_AirBalloon::Open(gifts);
        TapBalloon();
        play.Wait(3);
        // The tap unpacks the new prizes along with the one that floated there, so nothing is left
        // to present but what is for the zoo.
        EXPECT_EQ(Owed(Gift), 0);
        EXPECT_EQ(play.Value("panels"), panels);
        gifts.insert(gifts.begin(), {"Z_PR_A1", 1, RewardTargetType::Zoo});
    }
    EXPECT_EQ(play.Says("UIPanel_Tip_AirBalloon/item/label_Name"), "x1") << "only what is for the zoo";
    // Each of the two rounds brings 1 + 2.
    EXPECT_EQ(OnBoard(Gift), 6);
}

// He was greeted by enough else: the turn of the first one comes only much later, and it leaves without a word.
TEST(Balloon, IsPresentedThoughAnotherHasToWait) {
    for (const bool hasLeft : {true, false}) {
        GamePlay play;
        play.Boot();
        // Three panels stand in line before the one with the prize, and each has to be closed by
        // hand.
        for (int i = 0; i < 3; ++i)
            Popups::Ask("notices", [] { return bool(UIManager::OpenUIPanel("UIPanel_Settings")); });
        UIPanel_Tip_AirBalloon::Open({{Gift, 1, RewardTargetType::Garden}});
        for (int i = 0; i < 3; ++i) {
            play.Wait(3);
            EXPECT_EQ(play.Value("panels"), "[\"UIPanel_Settings\"]");
            play.Press(Input::Key::Back);
        }
        // After the longer wait the first balloon has come without its panel; after the shorter
        // one it still waits. Either way the second order must be presented.
        play.Wait(hasLeft ? 8 : 1);
        ASSERT_EQ(bool(AirBalloon::Current()), hasLeft);
        UIPanel_Tip_AirBalloon::Open({{Gift, 2, RewardTargetType::Garden}});
        play.Wait(2);
        EXPECT_EQ(play.Value("panels"), "[\"UIPanel_Tip_AirBalloon\"]") << hasLeft;
    }
}

// Wherever it was bought: it waits in the garden's balloon, or lies there at once.
TEST(Balloon, BringsWhatWasBoughtAndHeIsToldOnce) {
    // How it is bought, which panel tells of it, and how many things lie on the board at once. An
    // empty name stands for no panel.
    struct Case {
        const char* area;
        bool isLaidDown, isThanked;
        const char* told;
        int lies;
    };
    constexpr const char *tip = "UIPanel_Tip_AirBalloon", *thanks = "UIPanel_EasyPopup";
    // In the last case it should be laid down, but he is in the zoo: nothing lies there, and both
    // things are owed to the garden.
    for (const Case& one : {Case{"Level_Home", false, false, tip, 0},
                            {"Level_Home", false, true, thanks, 0},
                            {"Level_Home", true, false, "", 2},
                            {"Level_Zoo", true, false, tip, 0}}) {
        SCOPED_TRACE(std::string(one.area) + " " + one.told);
        GamePlay play;
        play.Boot();
        play.Set("area", one.area);
        play.Wait(2);
        play.ClosePanels();
        PaidPack pack{{.SaveID = "basket", .NumberOfGems = 5, .BundleItems = {{Gift, 2}}}};
        pack.isLaidDown = one.isLaidDown;
        const int gems = Gems();
        EXPECT_TRUE(one.isThanked ? pack.GiveAndThank() : pack.Give());
        play.Wait(2);
        EXPECT_EQ(Gems(), gems + 5);
        // What doesn't lie there is owed, so the two numbers make 2 in every case.
        EXPECT_EQ(std::pair(OnBoard(Gift), Owed(Gift)), std::pair(one.lies, 2 - one.lies));
        EXPECT_EQ(play.Value("panels"), *one.told ? "[\"" + std::string(one.told) + "\"]" : "[]");
        // Saved before the kill, so the next run knows that he has been told.
        Commit();
        play.Kill();
        play.Set("area", "Level_Home");
        play.Wait(3);
        play.ClosePanels();
        EXPECT_NE(play.Value("panels[0]"), tip);
        TapBalloon();
        play.Wait(1);
        // However it was bought, in the end both things lie in the garden and nothing is owed.
        EXPECT_EQ(std::pair(OnBoard(Gift), Owed(Gift)), std::pair(2, 0));
    }
}

TEST(Balloon, IsFoundByWhoLooksForSomethingInIt) {
    GamePlay play;
    play.Boot();
    Rewards::Owe({"CH2_A", 1, RewardTargetType::Garden});
    // False as well while no balloon is there, so it can be asked at any time.
    const auto isPointedAt = [] {
        const Ref<AirBalloon> balloon = AirBalloon::Current();
        const Ref<Component_ArrowTip> arrow = balloon ? balloon->Thing().Part<Component_ArrowTip>() : nullptr;
        return arrow && arrow->IsShown();
    };
    // Asked before the balloon has arrived. The search succeeds at once and the arrow shows when
    // the balloon is there.
    EXPECT_TRUE(QuestFinder::Find(GameActionTypeID::OpenChest, "CH2_A"));
    play.Wait(4);
    EXPECT_TRUE(isPointedAt()) << "it was on its way";
    play.Wait(9);
    // The arrow goes away by itself, and another search brings it back.
    EXPECT_FALSE(isPointedAt());
    EXPECT_TRUE(QuestFinder::Find(GameActionTypeID::OpenChest, "CH2_A"));
    play.Wait(3);
    EXPECT_TRUE(isPointedAt());
    play.Wait(9);
    // Nothing aboard is an A3, but the three A1 are accepted as a way to one.
    Rewards::Owe({"A1", 3, RewardTargetType::Garden});
    EXPECT_TRUE(QuestFinder::Find(GameActionTypeID::Create, "A3"));
    play.Wait(3);
    EXPECT_TRUE(isPointedAt());
}

TEST(GiveReward, BringsThingsHomeAndWhatWasWrittenDownForThem) {
    using namespace UIGlobal;
    GamePlay play;
    play.Boot();
    // The picture for coins depends on the amount, while a thing stands for itself.
    EXPECT_EQ(GetGiftRewardShowPrefabName({"coins", 100}), "icon_Coins");
    EXPECT_EQ(GetGiftRewardShowPrefabName({"coins", 501}), "CoinsShopIcon3");
    EXPECT_EQ(GetGiftRewardShowPrefabName({Gift, 3}), Gift);
    play.Set("area", "Level_Zoo");
    // Groups are parted by semicolons and their items by bars, each with an amount. A5 comes to 2
    // + 1 here, and the unknown name between them must not stop the rest.
    SaveUtils::SetString("PlayerPrefs_GiveRewardInGarden", "film:A5,2|nothing,1;chest:A5,1");
    GiveReward_WithTip({{"coins", 10}, {Gift, 2}});
    // Coins count wherever he is. The things wait for the garden.
    EXPECT_EQ(Coins(), 10);
    EXPECT_EQ(std::pair(OnBoard(Gift), Owed(Gift)), std::pair(0, 2));
    // 3 from the text and 2 from the call make 5. The second visit shows that the text is used up
    // and not handed out again.
    for (int visit = 0; visit < 2; ++visit) {
        play.Set("area", "Level_Home");
        play.Wait(1);
        EXPECT_EQ(OnBoard(Gift) + Owed(Gift), 5);
        play.Set("area", "Level_Zoo");
    }
}

TEST(BalloonLook, ShowsDifferentThingsFirst) {
    using Names = std::vector<std::string>;
    // Every kind gets a place before one is repeated: with two places it is A and B, not A twice.
    // Repeats fill what is left, but go no further than the amount, so two of A fill only two of
    // four places.
    const std::vector<BundleItem> cargo{{"A", 2}, {"B", 1}};
    EXPECT_EQ(BalloonLook::Shown(cargo, 2), (Names{"A", "B"}));
    EXPECT_EQ(BalloonLook::Shown({{"A", 2}}, 4), (Names{"A", "A"}));
    EXPECT_EQ(BalloonLook::Shown({{"A", 9}, {"B", 9}, {"C", 1}}, 3), (Names{"A", "B", "C"}));
    // The number stops at 99, and for the garden there is none.
    EXPECT_EQ(BalloonLook::Count({{"A", 150}}, RewardTargetType::Zoo), "x99");
    EXPECT_EQ(BalloonLook::Count({{"A", 150}}, RewardTargetType::Garden), "");
}
} // namespace
