#include "board/DrawnObject.h"
#include "board/SmallBoard.h"
#include "definitions/LootTable.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/MatchRecipe.h"
#include "objects/Install.h"
#include "objects/LootBundle.h"
#include "objects/OnTapBehavior.h"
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

TEST_F(Things, KeepTheirTaps) {
    const DrawnObject& plant = Put("PR_C4", 0);
    const auto& taps = *plant.Part<Component_OnTapBehavior>();
    EXPECT_GT(taps.tapsLimitLeft, 0);
    EXPECT_TRUE(taps.plantRechargeTime);
    const TimeStamp ripe(1000);
    const auto& again = *Reload(plant, [&](SaveData_DrawnObject& record) {
                             record.limitedTaps->left = 1;
                             record.plantRechargeTime = ripe.GetTime();
                             // The device's clock stood years ahead.
                             record.tapRechargeTimer = TimeStamp::DATE_MAX_VALUE;
                         }).Part<Component_OnTapBehavior>();
    EXPECT_EQ(again.tapsLimitLeft, 1);
    EXPECT_EQ(again.plantRechargeTime, ripe);
    EXPECT_GT(again.tapRechargeTimer->TimeLeft(), 0);
    EXPECT_EQ(again.tapRechargeTimer->TimeLeft(), again.tapRechargeTimer->OriginalTime());
}
} // namespace
