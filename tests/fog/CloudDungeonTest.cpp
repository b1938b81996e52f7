/*
 * Takes a fog area from locked to opened by dropping pieces on its keyhole. The fixture marks the
 * fog and the keyhole on the board first, then installs the feature, lays the areas and shows the
 * keyholes.
 */
#include "fog/CloudDungeon.h"
#include "board/SmallGarden.h"
#include "fog/Component_FogArea.h"

namespace {
struct KeyedFog : SmallGarden {
    KeyedFog() : SmallGarden({"ooooAA", "ooooAA", "soooAA"}) {
        for (int x = 4; x < 6; ++x)
            for (int y = 0; y < 3; ++y) board->Fog().Set(x, y, FogGroupID::Key_A);
        board->GetCell(2, 1)->keyhole = Keyhole{FogGroupID::Key_A, "Chick"};
        CloudDungeon::Install();
        Component_FogArea::LayAll();
        CloudDungeon::ShowKeyholes();
    }
};

TEST_F(KeyedFog, OpensWhenItsKeyIsPutIntoTheKeyhole) {
    Settle();
    const auto outlines = [] { return Scene::Instance().Find<Component_KeyObject>(); };
    EXPECT_TRUE(outlines());
    DrawnObject& egg = Put("Egg", 0, 1);
    DrawnObject& chick = Put("Chick", 0, 2);
    Settle();
    // The wrong piece doesn't stay on the keyhole's cell, and the fog remains.
    Drop(egg, 2, 1);
    EXPECT_EQ(At(2, 1), "");
    EXPECT_TRUE(board->Fog().FoggedAt(4, 1));

    Drop(chick, 2, 1);
    EXPECT_EQ(At(2, 1), "Chick") << "it stays there";
    EXPECT_FALSE(board->GetCell(2, 1)->IsLocked());
    EXPECT_TRUE(board->Fog().Groups().empty());
    EXPECT_FALSE(outlines());
    // The fog's groups are gone right after the drop; the area's components are checked only once
    // the scene has settled.
    Settle();
    EXPECT_TRUE(Component_FogArea::All().empty());
}
} // namespace
