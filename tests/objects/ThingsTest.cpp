/*
 * Checks what things on the board keep through saving and loading, and how their loot, taps,
 * arrows, icons and gliding behave. The fixture loads the tables, installs the objects and begins
 * a level. Put places a thing and runs its start; Reload turns a thing into a record and makes it
 * again on a new board. A reload clears the scene, so a test has to go on with the thing that
 * Reload returns.
 */
#include "board/DrawnObject.h"
#include "board/SmallBoard.h"
#include "definitions/DiscoveryChain.h"
#include "definitions/LootTable.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/MatchRecipe.h"
#include "Frames.h"
#include "objects/Component_ArrowTip.h"
#include "objects/DragMomentum.h"
#include "objects/Install.h"
#include "objects/ItemsDiscovered.h"
#include "objects/LootBundle.h"
#include "objects/OnTapBehavior.h"
#include "objects/Plant.h"
#include "objects/TapCalls.h"
#include "persistence/ObjectRecord.h"

namespace {
// Real kinds of things: PR_C4 is a plant with three harvests, CH1_A a chest.
struct Things : testing::Test {
    GameRun run;
    Things() {
        LootTable::LoadData();
        MatchRecipe::LoadData();
        MatchObjectDefinition::LoadData();
        InstallObjects();
        Begin();
    }
    // Reload uses this too, so that what a thing still has afterwards came out of its record.
    void Begin() {
        Scene::Instance().Clear();
        run.NextLevel();
        board.emplace(std::vector<std::string>{"sooo"});
    }
    static DrawnObject& Put(const std::string& name, int x) {
        DrawnObject& made = *DrawnObject::Create(name);
        made.OccupyMetaCell(MetaCell(x, 0, 1, 1));
        Scene::Instance().RunPendingStarts();
        return made;
    }
    // The same thing after it was saved, and perhaps changed by somebody.
    DrawnObject& Reload(const DrawnObject& thing, const std::function<void(SaveData_DrawnObject&)>& change = {}) {
        // The record has to be taken before Begin clears the scene that the thing lives in.
        SaveData_DrawnObject record = thing.GetSaveDataObject();
        if (change) change(record);
        Begin();
        DrawnObject::LoadFromSave_Entity(record);
        Scene::Instance().RunPendingStarts();
        return *DrawnObject::TryGetFromGuidMap(record.guid);
    }
    std::optional<SmallBoard> board;
};

TEST_F(Things, KeepWhatTheyCarry) {
    DrawnObject& chest = Put("CH1_A", 0);
    EXPECT_FALSE(chest.Part<LootBundle>());
    chest.Add<LootBundle>().AddPrefabLoot("PR_C1");
    LootBundle& loot = *Reload(chest).Part<LootBundle>();
    EXPECT_TRUE(loot.Ready());
    EXPECT_EQ(loot.PrefabLoot[0], "PR_C1");
    // Taken once, it is gone for good.
    loot.Clear();
    EXPECT_FALSE(Reload(loot.Thing()).Part<LootBundle>());
}

TEST_F(Things, KeepTheirTapsAndWhatGrows) {
    DrawnObject& plant = Put("PR_C4", 0);
    EXPECT_GT(plant.Part<Component_OnTapBehavior>()->tapsLimitLeft, 0);
    plant.Part<Plant>()->job.Begin(40);
    const DrawnObject& again = Reload(plant, [](SaveData_DrawnObject& record) {
        EXPECT_TRUE(record.plantRechargeTime);
        record.limitedTaps->left = 1;
        record.plantRechargeTime = TimeStamp::DATE_MAX_VALUE; // the device's clock stood years ahead
    });
    EXPECT_EQ(again.Part<Component_OnTapBehavior>()->tapsLimitLeft, 1);
    // A finish that lies years ahead is cut down to one full recharge, or the plant would wait for
    // that date.
    EXPECT_EQ(again.Part<Plant>()->job.SecondsLeft(), again.Definition()->TapBehavior->RechargeTapEveryNSeconds);
}

TEST_F(Things, AreDiscoveredByWhoGetsThem) {
    std::vector<std::string> found;
    Menu_ItemsDiscovered::onItemDiscovered->Connect(
        [&](const MatchObjectDefinition& kind) { found.push_back(kind.PrefabName); });
    const MatchObjectDefinition& kind = *MatchObjectDefinition::GetDefinition("PR_A3");
    // Made without Put, because the flag has to be set before the start runs. What comes with a
    // fresh map is not reported as found.
    DrawnObject& lying = *DrawnObject::Create("PR_A3");
    lying.createdDuringFreshMapLoad = true;
    Scene::Instance().RunPendingStarts();
    EXPECT_TRUE(found.empty());
    // Two of a kind are reported once, as the second finds its kind discovered already.
    for (int x : {0, 1}) Put("PR_A3", x);
    EXPECT_EQ(found, std::vector<std::string>{"PR_A3"});
    EXPECT_EQ(kind.DiscoveryState, DiscoveryItemStateID::JustDiscoveredAndUnlockable);

    // In the book, once.
    EXPECT_TRUE(UIHelper::OnLockObjectDefinition(kind));
    // The first call has entered the kind, so the second returns false and the list of new ones
    // stays empty.
    EXPECT_FALSE(UIHelper::OnLockObjectDefinition(kind));
    EXPECT_TRUE(DiscoveryChain::NewDiscoveryList->empty());
}

TEST_F(Things, StandBelowArrowsUntilTheyAreTouched) {
    DrawnObject& crop = Put("PR_C5", 0);
    Component_ArrowTip::CreateGuideArrow(crop);
    // The arrow comes back with the record. After the tap it is gone, and the next record no
    // longer brings it back.
    DrawnObject& again = Reload(crop);
    ASSERT_TRUE(again.Part<Component_ArrowTip>());
    again.Tapped();
    EXPECT_FALSE(Reload(again).Part<Component_ArrowTip>());
}

// One that can lean stands beside the bubble; groups go together.
TEST_F(Things, HaveArrowsBesideTheirBubbles) {
    DrawnObject &box = Put("PR_A1", 0), &other = Put("PR_A1", 2);
    box.Add<LootBundle>().AddPrefabLoot("PR_A2");
    // Puts the arrow on the same box anew with the given state and lets three frames pass before
    // it asks.
    const auto isShown = [&](ArrowState state) {
        Component_ArrowTip::Add(box, "boxes", state);
        Frames(3);
        return box.Part<Component_ArrowTip>()->IsShown();
    };
    EXPECT_FALSE(isShown(ArrowState::Normal));
    EXPECT_TRUE(isShown(ArrowState::CanTilt));
    Component_ArrowTip::Add(other, "others");
    const auto isOther = [](const Component_ArrowTip& arrow) { return arrow.Group() == "others"; };
    // Add ran three times, twice of them for box, yet there are two arrows: a second one on the
    // same thing doesn't pile up.
    EXPECT_EQ(Component_ArrowTip::GetArrows([](auto&) { return true; }).size(), 2u);
    EXPECT_EQ(&Component_ArrowTip::GetArrow(isOther)->Thing(), &other);
    Component_ArrowTip::RemoveGroup("boxes");
    Component_ArrowTip::Remove(other);
    EXPECT_TRUE(Component_ArrowTip::GetArrows([](auto&) { return true; }).empty());
}

// Let go, it glides on as fast as the finger was on average, and comes to rest.
TEST_F(Things, GlideOnWhenTheyHangInTheAir) {
    DrawnObject& balloon = *DrawnObject::Create("Air_Balloon");
    balloon.SetRootPosition(WorldPoint((*board)->GetBounds().centre));
    Scene::Instance().RunPendingStarts();
    Component_DragMomentum& momentum = *balloon.Part<Component_DragMomentum>();
    Frames(10); // the finger rests on it for so long that it falls asleep
    momentum.Dragged(true);
    // One frame runs after each step, so a step is the way made in one frame.
    for (const float step : {0.f, 0.03f, 0.03f, 0.06f}) {
        balloon.SetRootPosition(balloon.Position2D() + Vec2{step, 0});
        Frames(1);
    }
    momentum.Dragged(false);
    const float before = balloon.Position2D().x;
    Frames(1);
    // The last step alone would carry it on by 0.06; the slower ones before it bring that down to
    // 0.036.
    EXPECT_NEAR(balloon.Position2D().x - before, 0.036f, 1e-4f);
    Frames(120);
    EXPECT_FALSE(momentum.MomentumActive());
    const WorldPoint rest = balloon.Position2D();
    EXPECT_GT(rest.x - before, 0.1f);
    // One more frame must not move it at all, so the positions are compared exactly.
    Scene::Instance().Frame();
    EXPECT_EQ(balloon.Position2D(), rest);
}

TEST_F(Things, ShowHowManyTapsAreLeft) {
    DrawnObject& octopus = Put("EN2_SA5", 0);
    // Runs a frame before it looks, so the icons follow the present state, and skips children that
    // are switched off. Three icons give the same name three times, each with a space behind it.
    const auto icons = [&] {
        Scene::Instance().Frame();
        std::string names;
        for (const Object* child : octopus.LocalPositionAnimTarget().Children())
            if (child->Name() == "TapIcon" && child->Active()) names += child->Get<Picture>()->name + " ";
        return names;
    };
    // Cuts out the first name with its space, so that it can be repeated below. Without the space
    // it has to be the name of a definition.
    const std::string one = icons().substr(0, icons().find(' ') + 1);
    EXPECT_NE(MatchObjectDefinition::GetDefinition(one.substr(0, one.size() - 1)), nullptr);
    EXPECT_EQ(icons(), one + one + one);
    octopus.Part<Component_OnTapBehavior>()->tapsLeft = 1;
    // tapsLeft was written directly, so the thing is woken to have the next frame look at it
    // again.
    octopus.WakeUp();
    EXPECT_EQ(icons(), one);
}
} // namespace
