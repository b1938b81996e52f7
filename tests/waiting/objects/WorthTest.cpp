/*
 * Checks that a thing's worth stays with it: the strength of a coin, the treasures in an orb and
 * the hit points of a vase. Reloading the board between equal checks shows which values are saved.
 * Destroyed things report to a callback that adds their name and reason to one string.
 */
#include "board/SmallGarden.h"
#include "definitions/LootTable.h"
#include "objects/LootBundle.h"
#include "objects/TapCalls.h"
#include "waiting/objects/Component_LootOrb.h"
#include "waiting/objects/Component_ObjectLabel.h"
#include "waiting/objects/CurrencyRemainder.h"

namespace {
struct Worth : SmallGarden {
    std::string gone;
    Worth() {
        ObjectParts::Enter<LootBundle>("LootBundle", {}, LootBundle::IsIn);
        CustomCalls::Install();
        Component_LootOrb::Install();
        // Each call adds exactly one comma, so counting commas counts destroyed things.
        CustomCalls::AddDestroyed("Shatter", [this](DrawnObject& thing, DeathReasonID reason) {
            gone += thing.GetPrefabName() + " " + std::to_string(int(reason)) + ", ";
        });
    }
};

TEST_F(Worth, IsOneCoinsOwnAndLasts) {
    // The remainder becomes a coin on the board whose strength is 2.5, and its label shows that
    // number.
    const auto rest = CurrencyRemainder::HandleCurrencyRemainderCreation(board->GetCell(2, 2)->Center(), "Coin", 2.5f);
    EXPECT_EQ(Component_ObjectLabel::TextOf(*rest), "x2.5");
    Put("Coin", 0, 0).SetStrength(300);
    // No strength is set here, so this coin has its default of 25.
    Put("Coin", 5, 4);
    DrawnObject& egg = Put("Egg", 4, 0);
    // Eggs have no strength of their own: the call logs an error and leaves it at 0.
    egg.SetStrength(3);
    EXPECT_THAT(Errors(), testing::HasSubstr("doesn't use dynamic strength"));
    EXPECT_EQ(egg.Strength(), 0);
    Settle();
    const auto strengths = [] {
        // A multiset sorts the values, so the order in which coins are found before and after the
        // reload doesn't matter.
        std::multiset<float> all;
        for (const auto& coin : DrawnObject::GetDefObject("Coin")) all.insert(coin->Strength());
        return all;
    };
    EXPECT_EQ(strengths(), (std::multiset<float>{2.5f, 25, 300}));
    Reload();
    EXPECT_EQ(strengths(), (std::multiset<float>{2.5f, 25, 300}));
}

TEST_F(Worth, OfAnOrbIsThatOfAllThatLiesInIt) {
    DrawnObject& orb = Put("Orb", 2, 2);
    Settle();
    EXPECT_EQ(orb.GetSellValue(), 50);
    orb.Part<Component_LootOrb>()->AddTreasure("Vase");
    // The vase adds its 10 to the 50 that already lay in the orb.
    EXPECT_EQ(orb.GetSellValue(), 60);
    Reload();
    EXPECT_EQ(DrawnObject::GetDefObject("Orb")[0]->GetSellValue(), 60) << "nothing is drawn again";
}

TEST_F(Worth, GoesWithTheThing) {
    DrawnObject& vase = Put("Vase", 2, 2);
    Settle();
    EXPECT_EQ(vase.HP, 3);
    EXPECT_EQ(*MatchObjectDefinition::s_maxStartingHPFound, 3);
    EXPECT_TRUE(vase.IsInASellableState());
    // From now on nobody can do anything with it, but it stands there for a while.
    EXPECT_TRUE(vase.TrySetToSetToDying(DeathReasonID::NoHPLeft, 0.1f, 1));
    EXPECT_FALSE(vase.IsInASellableState());
    // After 50 frames the dying vase still stands at full size; 20 more bring its end and the
    // callback.
    Frames(50);
    EXPECT_EQ(vase.Root().Local().scale, Vec2(1, 1));
    Frames(20);
    EXPECT_EQ(gone, "Vase " + std::to_string(int(DeathReasonID::NoHPLeft)) + ", ");
    DrawnObject::CreateIcon_ForInWorld("Vase")->DestroyDrawnObject(DeathReasonID::Clear);
    // An icon of a vase is not a thing on the board, so destroying it adds no second entry.
    EXPECT_EQ(std::ranges::count(gone, ','), 1);
}
} // namespace
