#include "board/ObjectPart.h"
#include "board/SmallGarden.h"
#include "definitions/BringSceneRewards.h"
#include "engine/Screen.h"

namespace {
struct Sorting : SmallGarden {
    Sorting() : SmallGarden(std::vector<std::string>(9, "ooooooooos")) {}
    void Sort() {
        board->DrawnObjectAutoSort();
        Frames(60 * 5);
    }
    // How many columns or rows lie between one and the nearest of the others.
    int Gap(const std::vector<std::string>& names) const {
        std::vector<MetaCell> places;
        for (const std::string& name : names)
            for (const auto& object : DrawnObject::GetDefObject(name)) places.push_back(object->GetMetaCell());
        int widest = 0;
        for (const MetaCell& place : places) {
            int nearest = INT_MAX;
            for (const MetaCell& other : places)
                if (other != place) nearest = std::min(nearest, int(place.GetCellSeparationInCellRings(other)));
            widest = std::max(widest, nearest);
        }
        return widest;
    }
};

TEST_F(Sorting, GathersWhatBelongsTogether) {
    for (const auto& [x, y] : {std::pair(0, 0), {9, 8}, {0, 8}, {9, 0}}) Put("Egg", x, y);
    for (const auto& [x, y] : {std::pair(4, 0), {5, 8}}) Put("Chick", x, y); // of the same chain
    for (const auto& [x, y] : {std::pair(2, 4), {9, 4}}) Put("Stone", x, y); // of the same category
    DrawnObject &house = Put("House", 4, 4), &sticky = Put("Stone", 0, 4);
    Put("House", 7, 6);
    board->GetCell(0, 4)->isSticky = true;
    Settle();
    EXPECT_GT(Gap({"Egg", "Chick"}), 3);

    board->DrawnObjectAutoSort();
    EXPECT_FALSE(house.IsInASelectableState());
    Frames(20);
    board->DrawnObjectAutoSort(); // once more: it only takes longer
    Frames(20);
    EXPECT_FALSE(house.IsInASelectableState());
    Frames(20);
    EXPECT_TRUE(house.IsInASelectableState());
    Frames(60 * 5);
    EXPECT_LE(Gap({"Egg", "Chick"}), 2);
    EXPECT_EQ(Things(), "Chick 2, Egg 4, House 2, Stone 3");
    EXPECT_EQ(house.GetMetaCell(), MetaCell(4, 4, 2, 2));
    EXPECT_EQ(sticky.GetMetaCell(), MetaCell(0, 4, 1, 1));
    EXPECT_EQ(Errors(), "");
}

TEST_F(Sorting, GathersWhereThePlayerLooks) {
    for (const auto& [x, y] : {std::pair(1, 1), {2, 7}}) Put("Egg", x, y);
    const DrawnObject& seen = Put("Egg", 7, 4);
    Settle();
    View::Instance().centre = seen.Position2D();
    Sort();
    EXPECT_EQ(seen.GetMetaCell(), MetaCell(7, 4, 1, 1));
    EXPECT_LE(Gap({"Egg"}), 2);
}

TEST_F(Sorting, NothingStaysWithoutAPlace) {
    // Nearly full: the groups have no room beside each other.
    for (int i = 0; i < 88; ++i) Put(i % 3 == 0 ? "Rock" : i % 3 == 1 ? "Egg" : "Brick", i % 10, i / 10);
    Settle();
    Sort();
    EXPECT_EQ(Things(), "Brick 29, Egg 29, Rock 30");

    // A part of some of them is sick.
    struct Sick : ObjectPart {
        bool IsNail() const override { throw std::runtime_error("sick"); }
    };
    ObjectParts::Enter<Sick>("sick");
    for (const auto& egg : DrawnObject::GetDefObject("Egg"))
        if (egg->Guid() % 2 == 0) egg->Add<Sick>();
    Sort();
    EXPECT_EQ(Things(), "Brick 29, Egg 29, Rock 30");
    EXPECT_TRUE(DrawnObject::GetDefObject("Egg")[0]->IsInASelectableState());
    EXPECT_NE(Errors(), "");
    EXPECT_TRUE(BringSceneRewards::Instance().GetRewardsByTarget(RewardTargetType::Garden).empty());
}
} // namespace
