#include "board/Board.h"
#include "board/DrawnObject.h"
#include "board/MasterObjectMover.h"
#include "definitions/BringSceneRewards.h"
#include "definitions/FogDefinition.h"
#include "definitions/GoalManager.h"
#include "definitions/MatchObjectDefinition.h"
#include "engine/Screen.h"
#include "fog/Component_FogArea.h"
#include "play/driver/GamePlay.h"
#include "ui/GuideGate.h"
#include "ui/LanguageManager.h"
#include "ui/UIManager.h"
#include "zoo/NewAnimals.h"
#include "zoo/UIPanel_Animal.h"
#include "zoo/UIPanel_Animal_Habitat.h"
#include "zoo/UIPanel_ZooHabitat.h"

namespace {
const MatchObjectDefinition* Kind(const char* name) {
    return MatchObjectDefinition::GetDefinition(name);
}
int OwedCrates(const char* name) {
    int count = 0;
    for (const BundleItem& owed : BringSceneRewards::Instance().GetRewardsByTarget(RewardTargetType::Zoo))
        if (owed.PrefabName == name) count += owed.Num;
    return count;
}
bool IsOpen(const char* panel) {
    return bool(UIManager::GetUIByPrefabName(panel));
}

struct ZooPanels : testing::Test {
    GamePlay play{"zoo"};
    ZooPanels() { play.Boot(); }
    void Give(const char* animal) {
        play.Set("give", std::string(animal) + ",1");
        play.Wait(1.5f);
    }
};

// Whoever taps twice sends one away, and gets one crate. What lies below the fog isn't his to give.
TEST_F(ZooPanels, AnAnimalIsExchangedOnce) {
    for (const char* animal : {"CR_F5", "CR_F4", "CR_J5", "CR_B1"}) Give(animal);
    ASSERT_TRUE(ZooSystem::AddAnimalToPack("CR_F5"));
    const std::vector<const MatchObjectDefinition*> foxes{Kind("CR_F5")}, owls{Kind("CR_B1")};
    EXPECT_EQ(UIPanel_Animal::WhoMayGo(ZooSystem::Rarility::UnKnow), foxes) << "neither half grown, nor of legend";
    EXPECT_EQ(UIPanel_Animal::WhoMayCome(foxes[0]), owls) << "only whom he has met";

    ASSERT_TRUE(DrawnObject::IsExists("CR_N2"));
    EXPECT_FALSE(UIPanel_Animal::Exchange(Kind("CR_N2"), owls[0]));
    EXPECT_TRUE(DrawnObject::IsExists("CR_N2"));
    EXPECT_EQ(OwedCrates("BOX_CR_B"), 0);

    for (const int left : {1, 0}) { // first who rests, then who stands on the land
        UIManager::OpenUIPanel("UIPanel_Animal");
        play.Wait(0.5f);
        play.Tap("UIPanel_Animal/btn_Fun"); // nobody is chosen
        play.Tap("UIPanel_Animal/scrollView_Left/item");
        play.Tap("UIPanel_Animal/scrollView_Right/item");
        for (int tap = 0; tap < 2; ++tap) play.Tap("UIPanel_Animal/btn_Fun");
        EXPECT_EQ(ZooSystem::GetAnimalCount(*Kind("CR_F5")), 0); // each run has rows of its own
        EXPECT_EQ(ZooSystem::GetAnimalCountInScene(*Kind("CR_F5")), left);
        EXPECT_EQ(OwedCrates("BOX_CR_B"), 2 - left);
        play.Kill();
        EXPECT_EQ(ZooSystem::GetAnimalCountInScene(*Kind("CR_F5")), left);
        EXPECT_EQ(OwedCrates("BOX_CR_B"), 2 - left);
    }
}

// The crate comes by balloon, so a full land is no reason to stay.
TEST_F(ZooPanels, AnAnimalIsExchangedOnAFullBoard) {
    for (const char* animal : {"CR_F5", "CR_B1"}) Give(animal);
    for (const Ref<Cell>& cell : Board::Current()->EmptyLivingCells())
        play.Set("CR_E5", std::to_string(cell->XIndex()) + "," + std::to_string(cell->YIndex()));
    EXPECT_TRUE(UIPanel_Animal::Exchange(Kind("CR_F5"), Kind("CR_B1")));
    play.Kill();
    EXPECT_EQ(ZooSystem::GetAnimalCountInScene(*Kind("CR_F5")), 0);
    EXPECT_EQ(OwedCrates("BOX_CR_B"), 1);
    play.Wait(20);
    EXPECT_EQ(OwedCrates("BOX_CR_B") + int(DrawnObject::GetDefObject("BOX_CR_B").size()), 2)
        << "one lies below the fog";
}

// The thanks for feeding are taken by one tap; a quick second one doesn't ask what they are good for.
TEST_F(ZooPanels, GiftsAreCollectedOnce) {
    EXPECT_THROW(play.Tap("btn_Zoo_Chest"), std::exception) << "the zoo is too small";
    play.Set("zooexperience", "300");
    play.Restart();
    ZooSystem::CollectFoodToBasket(2);
    for (int i = 0; i < 2; ++i) EXPECT_TRUE(ZooSystem::FeedAnimal(*Kind("CR_E3")));
    play.Wait(1);
    const Bounds button = WidgetRoot::Find("btn_Zoo_Chest")->Area();
    EXPECT_TRUE(Touches::Covers({button.Right() - 4, button.Bottom() + 4})) << "a thumb is larger than the word";
    for (int tap = 0; tap < 2; ++tap) play.Tap("btn_Zoo_Chest");
    EXPECT_EQ(DrawnObject::GetDefObject("BOX_Feed").size() + std::size_t(OwedCrates("BOX_Feed")), 1u);
    EXPECT_FALSE(IsOpen("UIPanel_Tip_AnimalFeed"));
    play.Wait(1.5f);
    play.Tap("btn_Zoo_Chest");
    EXPECT_TRUE(IsOpen("UIPanel_Tip_AnimalFeed"));
}

// Who holds an animal is told where it may rest; let go there, it is inside.
TEST_F(ZooPanels, AnAnimalIsTakenToTheHouse) {
    constexpr int finger = 0;
    const char* words = "btn_Zoo_Package/zoo_Package_TipPanel_Bg";
    play.Set("zooexperience", "300");
    play.Restart();
    play.HoldCell(35, 45); // brings it into view
    play.Lift();
    play.Wait(0.5f);
    const PixelPoint from = View::ToPixels(DrawnObject::GetDefObject("CR_E2").front()->Position2D());
    const PixelPoint house = WidgetRoot::Find("btn_Zoo_Package")->centre;
    const Bounds button = WidgetRoot::Find("btn_Zoo_Package")->Area();
    const PixelPoint land{button.Right() - 4, button.Bottom() + 4};
    EXPECT_FALSE(Touches::Covers(land)) << "below the number lies the land";
    const auto move = [&](PixelPoint a, PixelPoint b) {
        for (int i = 0; i <= 12; ++i) {
            Input::Instance().TouchTo(finger, a + (b - a) * (float(i) / 12));
            play.Frames(1);
        }
    };
    move(from, from + Vec2{90, 30});
    play.Wait(0.6f);
    EXPECT_EQ(play.Says(words), "Let it rest in here");
    move(from + Vec2{90, 30}, land);
    EXPECT_FALSE(MasterObjectMover::IsOverBasket(*MasterObjectMover::Instance().ActiveObject()));
    move(land, house);
    Input::Instance().TouchEnd(finger);
    play.Wait(1);
    EXPECT_EQ(ZooSystem::PackItemCount(), 1);
    EXPECT_EQ(play.Says(words), "Sleep well!");
    play.Wait(2);
    EXPECT_THROW(play.Says(words), std::exception);
}

// Who taps a home sees who lives there. A new one pays once, whatever language that is read in.
TEST_F(ZooPanels, HomesAreShown) {
    play.TapCell(35, 43);
    EXPECT_TRUE(IsOpen("UIPanel_Animal_Habitat"));
    play.ClosePanels();
    const int before = ZooSystem::ZooExperience();
    EXPECT_TRUE(UIPanel_ZooHabitat::Open(*Kind("CR_F3"), {"zooexperience", 3}));
    play.Wait(1);
    EXPECT_THAT(play.Says("UIPanel_ZooHabitat/m_Lbl_reward"), testing::EndsWith(" 6")) << "with what the land gave";
    LanguageManager::PlayerSelectedNewLanguage("Deutsch");
    play.Wait(1);
    EXPECT_EQ(ZooSystem::ZooExperience(), before + 3);
    play.Kill();
    EXPECT_EQ(ZooSystem::ZooExperience(), before + 3);
}

// The fog pays once, and the window that it opens once more: also when the game ends before that is seen.
TEST_F(ZooPanels, AHomePaysAlthoughTheGameEnds) {
    play.Set("zooexperience", "12"); // the land of the foxes opens
    play.Wait(14);
    play.ClosePanels();
    play.Set("give", "CR_F3,1");
    for (int i = 0; i < 600 && Board::Current()->Fog().Has(FogGroupID::A); ++i) play.Frames(1);
    const int before = ZooSystem::ZooExperience();
    ASSERT_FALSE(IsOpen("UIPanel_ZooHabitat"));
    play.Kill();
    EXPECT_EQ(ZooSystem::ZooExperience(), before + 8);
}

// One that waits for the end of a lesson keeps its own list, and holds up no fog meanwhile.
TEST_F(ZooPanels, ATipThatWaitsBlocksNothing) {
    GuideGate::IsTutoring.Replace([] { return true; });
    GuideGate::MayOpen.Replace([](const std::string&) { return false; });
    std::vector<const MatchObjectDefinition*> animals{Kind("CR_F1"), Kind("CR_A1")};
    EXPECT_FALSE(UIPanel_TipNewAnimal::Open(animals));
    animals.clear();
    EXPECT_FALSE(UIPanel_TipNewAnimal::Open(animals));
    GuideGate::IsTutoring.Replace([] { return false; });
    ZooFogDefinition::ZooLevel.Replace([] { return 2; });
    GoalManager::CheckMainFogUnLock();
    play.Wait(12);
    EXPECT_FALSE(Component_FogArea::Of(FogGroupID::A4));
    EXPECT_TRUE(IsOpen("UIPanel_TipNewAnimal")) << "about those who live on that land";
    UIManager::CloseUIPanel("UIPanel_TipNewAnimal");
    play.Wait(1);
    UIManager::TutorProgressCallBack();
    play.Wait(1);
    ASSERT_TRUE(IsOpen("UIPanel_TipNewAnimal"));
    EXPECT_EQ(UIManager::TryGetUI<UIPanel_TipNewAnimal>()->data.matchDefs.size(), 2u);
}
} // namespace
