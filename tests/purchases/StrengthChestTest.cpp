#include "definitions/ChestDefinition.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/ObstacleDefinition.h"
#include "objects/LootBundle.h"
#include "OnBoard.h"
#include "persistence/Commit.h"
#include "persistence/Prefs.h"
#include "play/driver/GamePlay.h"
#include "purchases/StrengthChestManager.h"
#include "Purse.h"

namespace {
// The first one comes when energy is short, and is paid as it was offered then.
TEST(HummingChests, LieUnderObstaclesAndOpenForGems) {
    GamePlay play;
    play.Boot();
    play.Set("OB1_A", "26,5");
    play.Frames(1);
    // The thing on the cell is looked up at every call, so no reference is kept over the frames
    // between.
    const auto clear = [] { LootBundle::OnEmptied->Raise(ThingOn(26, 5)); };
    clear();
    EXPECT_EQ(OnBoard("CH_Energy_1"), 0) << "too early";
    play.Set("level", "6");
    play.Wait(3);
    play.Set("Energy", "5");
    play.Set("Gems", "0");
    // Counted beforehand, because the board may hold some already and only the one that comes with
    // the chest is of interest.
    const int energyBefore = OnBoard("E_Energy_1");
    clear();
    play.Wait(3);
    EXPECT_EQ(OnBoard("CH_Energy_1"), 1);
    EXPECT_EQ(OnBoard("E_Energy_1"), energyBefore + 1);
    // The chest is paid only after a restart, so its price has to come from what was saved with
    // it.
    play.Restart();
    play.Wait(1);

    const auto tap = [&] {
        DrawnObject::GetDefObject("CH_Energy_1").at(0)->Tapped();
        play.Wait(1);
        play.Tap("UIPanel_Chest/btn_Pay");
        play.Wait(1);
    };
    tap();
    EXPECT_EQ(OnBoard("CH_Energy_1"), 1) << "no gems";
    play.ClosePanels();
    play.Set("Gems", "20");
    const int energy = Energy();
    tap();
    EXPECT_EQ(play.Value("panels"), "[]");
    // The first pass looks at the running game and the second at what is there after Kill. Of 20
    // gems 8 are left both times, so neither the payment nor the 60 energy may be lost or come
    // twice.
    for (int run = 0; run < 2; ++run) { // it is opened once, whatever happens then
        EXPECT_EQ(OnBoard("CH_Energy_1"), 0);
        EXPECT_EQ(Gems(), 20 - 12);
        EXPECT_EQ(Energy(), energy + 60);
        play.Kill();
    }
}

// Few are bought, most are merged or dug away, and more come for months.
TEST(HummingChests, LeaveNothingInTheSavedGame) {
    GamePlay play;
    play.Boot();
    // Commit goes first, so that the length is that of the record as it stands now.
    const auto saved = [] {
        Commit();
        return PlayerDataPrefs::Instance().GetString("mk_strengthchest").size();
    };
    const std::size_t before = saved();
    play.Set("CH_Energy_1", "26,5");
    play.Wait(1);
    play.TapCell(26, 5);
    play.Wait(1);
    // The record has to grow here, or the equal length at the end would prove nothing.
    EXPECT_GT(saved(), before);
    DrawnObject::GetDefObject("CH_Energy_1").front()->DestroyDrawnObject(DeathReasonID::SoldOrTrashed);
    play.Wait(1);
    EXPECT_EQ(saved(), before);
}

// One of another name is the first, where there is none.
TEST(HummingChests, MayBeCalledAnything) {
    // The second piece begins with a comma, so that it can be put behind the first one or left
    // out.
    const std::string other = R"("small": {"diamond_price": 3, "items": {"a": "energy,20"}})",
                      first = R"(, "chest_1": {"diamond_price": 9, "items": {"a": "energy,90"}})";
    // With 3 there is only "small", which has to serve as the first. With 9 "chest_1" stands
    // behind it and is taken all the same, so the name counts before the order.
    for (const int price : {3, 9}) {
        GamePlay play;
        play.Service("remote.chest_energy", R"({"chest_energy": {)" + other + (price == 9 ? first : "") + "}}");
        play.Boot();
        play.Set("CH_Energy_1", "26,5");
        play.Wait(1);
        const ChestInfo* chest = StrengthChestManager::Instance().ClickStrengthChest(ThingOn(26, 5));
        ASSERT_TRUE(chest);
        EXPECT_EQ(chest->gemsNum, price);
    }
}

// Over many chests, what the tables promise.
TEST(AllChests, KeepToTheirOdds) {
    constexpr int times = 10000;
    GamePlay play;
    play.Boot();
    play.Set("level", "9");
    play.Wait(3);
    // Allows 4.5 standard deviations of a yes-or-no draw, and one more for chances near 0 or 1
    // where the deviation vanishes. For a chance of 0.5 in 10000 draws that is 4.5 * 50 + 1, so
    // 4774 to 5226 pass.
    const auto isNear = [](double found, double chance, double draws) {
        return std::abs(found - chance * draws) <= 4.5 * std::sqrt(draws * chance * (1 - chance)) + 1;
    };
    for (const char* name : {"CH1_A", "CH2_A", "CH3_A", "CH1_B", "CH2_B", "CH3_B", "CH_NPC", "CH_Free"}) {
        const MatchObjectDefinition& chest = *MatchObjectDefinition::GetDefinition(name);
        const ChestDefinition& row = *ChestDefinition::GetDefinition(chest);
        std::map<std::string, int> found;
        for (int i = 0; i < times; ++i)
            for (const std::string& thing : ChestDefinition::OpenChestByTap(chest)) ++found[thing];
        // Each opening counts as PieceAmount draws. A thing that never came is read as 0 from the
        // map and is compared too.
        for (const auto& [thing, weight] : row.PieceWeights.Elements())
            EXPECT_TRUE(isNear(found[thing], weight / double(row.PieceWeights.GetSumOfWeights()),
                               double(times) * row.PieceAmount))
                << name << " gave " << found[thing] << " " << thing;
    }

    // And how often one hums below a tree.
    play.Set("Energy", "5");
    play.Set("OB4_A", "26,5");
    play.Frames(1);
    DrawnObject& tree = ThingOn(26, 5);
    const MatchObjectDefinition& kind = *tree.OriginalDefinition();
    const float chance = ObstacleDefinition::GetDefinition(kind.Template, kind.ItemLevel)->ProSTChest;
    ASSERT_GT(chance, 0);
    LootBundle::OnEmptied->Raise(tree); // the first one of all comes for sure
    // Starts at -1 to take off the sure chest: the count at i = 0 finds it and brings the sum to
    // 0.
    int chests = -1;
    // One round more than there are raises: the last, at 10000, only counts what the 50 before it
    // have left.
    for (int i = 0; i <= times; ++i) {
        if (i % 50 == 0) {
            play.Frames(2);
            chests += OnBoard("CH_Energy_1");
            // Both kinds are cleared away after each count, so that the board keeps room and no
            // chest is counted twice. The list is copied because destroying a thing may change the
            // one that is walked.
            for (const char* name : {"CH_Energy_1", "E_Energy_1"})
                for (const Ref<DrawnObject>& thing : std::vector(DrawnObject::GetDefObject(name)))
                    thing->DestroyDrawnObject_Immediate(DeathReasonID::SoldOrTrashed);
        }
        if (i < times) LootBundle::OnEmptied->Raise(tree);
    }
    EXPECT_TRUE(isNear(chests, chance, times)) << chests;
}
} // namespace
