/*
 * Tries out parts, pieces of behaviour that hang on a thing of the board and answer its frames,
 * taps, drags and saving. A part type is entered under a name; given a condition on the kind, it
 * comes to matching things when they are put or loaded, otherwise a test adds it by hand. Taps go
 * from part to part until one returns true. What a part keeps over a reload passes through the
 * record of its thing.
 */
#include "board/AwakeObjects.h"
#include "board/SmallGarden.h"

namespace {
// The lambda copies the name, because the condition is still asked after the caller's temporary
// string is gone.
std::function<bool(const MatchObjectDefinition&)> Named(const std::string& name) {
    return [=](const MatchObjectDefinition& kind) { return kind.PrefabName == name; };
}

// Lays an egg every ten frames until it holds three; a tap takes one.
struct Nest : ObjectPart {
    int eggs = 0, frames = 0;
    void UpdateObject() override {
        // A full nest counts no frames. Filled at frame 30 and then emptied, it lays again at 40
        // and 50, which makes two eggs after 25 more frames.
        if (KeepsAwake() && ++frames % 10 == 0) ++eggs;
    }
    bool KeepsAwake() const override { return eggs < 3; }
    bool Tapped() override {
        if (eggs == 0) return false;
        --eggs;
        return true;
    }
    void FillRecord(SaveData_DrawnObject& record) const override {
        record.kind = SaveData_MineObject{.loopIndex = eggs};
    }
    void ApplyRecord(SaveData_DrawnObject& record) override {
        if (const auto* mine = std::get_if<SaveData_MineObject>(&record.kind)) eggs = mine->loopIndex;
    }
};
// Hears the taps that nobody before it took.
struct Bell : ObjectPart {
    int rings = 0;
    bool Tapped() override { return ++rings; }
};
struct Pebble : ObjectPart {
    // Shared by the pebbles and read after the stone and its part are gone, so it cannot be a
    // plain member.
    inline static PerRun<std::string> heard;
    void Dragged(bool on) override { *heard += on ? "dragged " : "dropped "; }
    void Placed() override { *heard += "placed "; }
    void Removed() override { *heard += Thing().DeathReason() == DeathReasonID::ReachedTarget ? "eaten" : "gone"; }
};

struct PartTest : SmallGarden {
    Ref<Nest> TheNest() const { return DrawnObject::GetAllParts<Nest>().at(0); }
};

TEST_F(PartTest, LiveWithTheirThing) {
    ObjectParts::Enter<Nest>("nest", Named("House"));
    ObjectParts::Enter<Bell>("bell");
    DrawnObject& house = Put("House", 2, 2);
    PutRow("Egg", 0, 0, 3);
    EXPECT_EQ(TheNest()->eggs, 3);
    EXPECT_EQ(AwakeObjects::Count(), 0u);
    EXPECT_FALSE(DrawnObject::GetDefObject("Egg")[0]->Part<Nest>());
    EXPECT_FALSE(DrawnObject::CreateIcon_ForInWorld("House")->Part<Nest>());

    Bell& bell = house.Add<Bell>();
    EXPECT_EQ(&house.Add<Bell>(), &bell);
    // The nest is asked first and gives its three eggs; the other two taps go on to the bell.
    for (int i = 0; i < 5; ++i) house.Tapped();
    EXPECT_EQ(TheNest()->eggs, 0);
    EXPECT_EQ(bell.rings, 2);
    Frames(25);
    EXPECT_EQ(TheNest()->eggs, 2);
    EXPECT_EQ(AwakeObjects::Count(), 1u);

    TheNest()->eggs = 3;
    Reload();
    EXPECT_EQ(TheNest()->eggs, 3);
    EXPECT_TRUE(DrawnObject::GetAllParts<Bell>().empty());
    TheNest()->Thing().DestroyDrawnObject(DeathReasonID::Clear);
    EXPECT_TRUE(DrawnObject::GetAllParts<Nest>().empty());
    EXPECT_EQ(Errors(), "");
}

TEST_F(PartTest, HaveASayInWhatTheHandDoes) {
    struct Goat : ObjectPart { // eats stones, and stays where it is
        bool CanBeFedWith(const DrawnObject& food) const override { return food.GetPrefabName() == "Stone"; }
        void BeFedWith(DrawnObject& food) override { food.DestroyDrawnObject(DeathReasonID::ReachedTarget); }
        bool MaySelect() const override { return false; }
    };
    struct Loner : ObjectPart {
        bool MayMerge() const override { return false; }
    };
    ObjectParts::Enter<Goat>("goat", Named("Rock"));
    ObjectParts::Enter<Pebble>("pebble", Named("Stone"));
    ObjectParts::Enter<Loner>("loner", Named("Brick"));
    DrawnObject &goat = Put("Rock", 4, 4), &stone = Put("Stone", 0, 0);
    Settle();
    EXPECT_FALSE(goat.IsInASelectableState());
    // Free land gives dragged, dropped, placed. The goat eats the stone before it is placed, so
    // the second drop ends without that word.
    Drop(stone, 1, 0);
    Drop(stone, 4, 4);
    EXPECT_EQ(*Pebble::heard, "dragged dropped placed dragged dropped eaten");

    // Three equal things side by side, yet all of them remain because each refuses to merge.
    PutRow("Brick", 0, 2, 2);
    Drop(Put("Brick", 4, 0), 0, 2);
    EXPECT_EQ(Things(), "Brick 3, Rock 1");
}

TEST_F(PartTest, LeaveInTheRecordWhatTheyDoNotKnow) {
    SaveData_DrawnObject record{.guid = 7, .prefabName = "House", .hasGuideArrow = true};
    record.position = Vec3(MetaCell(2, 2, 2, 2).Center());
    record.customLoot = {{"Egg"}, 1};
    record.kind = SaveData_MineObject{.loopIndex = 3};
    DrawnObject::LoadFromSave_Entity(record);
    // No part knows this record yet, so the mine data has to survive a reload unread before the
    // nest is entered and finds the three in it.
    Reload();
    ObjectParts::Enter<Nest>("nest", Named("House"));
    Reload();
    EXPECT_EQ(TheNest()->eggs, 3);
    TheNest()->Thing().Tapped();
    const SaveData_DrawnObject saved = TheNest()->Thing().GetSaveDataObject();
    EXPECT_EQ(std::get<SaveData_MineObject>(saved.kind).loopIndex, 2);
    EXPECT_TRUE(saved.hasGuideArrow);
    EXPECT_TRUE(saved.HasLoot());
}

TEST_F(PartTest, AreEnteredOnce) {
    ObjectParts::Enter<Nest>("nest");
    EXPECT_THROW(ObjectParts::Enter<Nest>("second nest"), std::logic_error);
    EXPECT_THROW(ObjectParts::Enter<Bell>("nest"), std::logic_error);
    // Bell is still unknown here, since entering it under the taken name failed.
    EXPECT_THROW(Put("Egg", 0, 0).Add<Bell>(), std::logic_error);
}
} // namespace
