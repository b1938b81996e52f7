#include "board/ChainMatchInfo.h"
#include "board/SmallGarden.h"
#include "definitions/BringSceneRewards.h"
#include "definitions/Currencies.h"

namespace {
struct Merging : SmallGarden {
    std::vector<std::string> Owed() const {
        std::vector<std::string> names;
        for (const auto& item : BringSceneRewards::Instance().GetRewardsByTarget(RewardTargetType::Garden))
            names.push_back(item.PrefabName);
        return names;
    }
};

TEST_F(Merging, DroppingOntoEqualThingsMerges) {
    struct Case {
        int row;
        const char* after;
    };
    for (const auto& [row, after] : {Case{1, "Egg 2"},
                                     {2, "Chick 1"},
                                     {3, "Chick 1, Egg 1"},
                                     {4, "Chick 2"},
                                     {5, "Chick 2, Egg 1"},
                                     {6, "Chick 2, Egg 2"}}) {
        PutRow("Egg", 0, 3, row);
        Drop(Put("Egg", 2, 0), 0, 3);
        EXPECT_EQ(Things(), after) << row + 1 << " things";
        for (const auto& object : DrawnObject::GetAllDrawnObjects()) object->DestroyDrawnObject_Immediate();
        Frames(1);
    }
    EXPECT_EQ(Errors(), "");
}

TEST_F(Merging, TheGroupShowsItselfWhileTheFingerIsOnIt) {
    PutRow("Egg", 0, 3, 2);
    DrawnObject& egg = Put("Egg", 3, 0);
    const auto shining = [&](int x) {
        return board->GetCell(x, 3)->Occupant()->GetPicture()->tint.look == Tint::Look::Glow;
    };
    HoldOver(egg, 2, 3); // beside the pair
    EXPECT_TRUE(egg.MatchPartners().empty());
    HoldOver(egg, 1, 3);
    EXPECT_EQ(egg.MatchPartners().size(), 2u);
    EXPECT_EQ(egg.ComingOutput(), "Chick");
    EXPECT_TRUE(shining(0) && shining(1));
    HoldOver(egg, 4, 1);
    EXPECT_EQ(egg.ComingOutput(), "");
    EXPECT_FALSE(shining(0) || shining(1));
    LetGo(egg);
    Settle();
    EXPECT_EQ(Things(), "Egg 3");
    EXPECT_EQ(At(4, 1), "Egg");
}

TEST_F(Merging, OthersHearOfItWithAllTheFacts) {
    std::string told;
    const auto note = [&](const char* what) {
        return [&told, what](DrawnObject& object) { told += what + object.GetPrefabName() + " "; };
    };
    PutRow("Egg", 0, 3, 4);
    DrawnObject& leader = Put("Egg", 3, 0);
    Settle();
    DrawnObject::OnMergeStart->Connect(note("in:"));
    DrawnObject::OnObjectDestroy->Connect(note("-"));
    DrawnObject::OnObjectSpawn->Connect(note("+"));
    DrawnObject::OnMerged->Connect([&](const DrawnObject::Merge& merge) {
        EXPECT_EQ(merge.leader, &leader);
        EXPECT_EQ(merge.kind->PrefabName, "Egg");
        EXPECT_EQ(merge.inputs, 5);
        EXPECT_EQ(merge.outputs.size(), 2u);
        EXPECT_EQ(merge.bonus, 1);
        EXPECT_TRUE(merge.outputs[0]->CreatedByMatch());
        told += "merged ";
    });
    Drop(leader, 0, 3);
    EXPECT_EQ(told, "in:Egg in:Egg in:Egg in:Egg in:Egg -Egg -Egg -Egg -Egg -Egg merged +Chick +Chick ");
}

TEST_F(Merging, WhatComesOutMergesNoFurtherUnlessTheRulesSaySo) {
    int longest = 0;
    DrawnObject::OnMerged->Connect([&](const auto&) { longest = ChainMatchInfo::ChainMatchInfos->at(0).ChainCount; });
    for (const bool chain : {false, true}) {
        DrawnObject::Rules->allowChainReactions = chain;
        PutRow("Egg", 0, 3, 2);
        PutRow("Chick", 0, 2, 2);
        Drop(Put("Egg", 3, 0), 0, 3);
        EXPECT_EQ(Things(), chain ? "Hen 1" : "Chick 3");
        EXPECT_EQ(longest, chain ? 2 : 1);
        EXPECT_TRUE(ChainMatchInfo::ChainMatchInfos->empty());
        for (const auto& object : DrawnObject::GetAllDrawnObjects()) object->DestroyDrawnObject_Immediate();
        Frames(1);
    }
}

// Unless the player has caught it meanwhile.
TEST_F(Merging, WhatComesOutMergesInAQuickHand) {
    PutRow("Egg", 0, 4, 2);
    PutRow("Chick", 0, 1, 2);
    DrawnObject& egg = Put("Egg", 5, 4);
    HoldOver(egg, 0, 4);
    LetGo(egg);
    while (DrawnObject::GetDefObject("Chick").size() < 3) Frames(1);
    DrawnObject& made = *DrawnObject::GetDefObject("Chick").back();
    EXPECT_FALSE(made.Idle());
    Drop(made, 1, 1);
    EXPECT_EQ(Things(), "Hen 1");
}

TEST_F(Merging, OfAUniqueThingThereIsOne) {
    PutRow("Hen", 0, 3, 4);
    DrawnObject& fifth = Put("Hen", 3, 0);
    Drop(fifth, 0, 3); // takes two of the four with it
    EXPECT_EQ(Things(), "Hen 2, Queen 1");
    PutRow("Hen", 0, 0, 2);
    Drop(Put("Hen", 5, 4), 0, 0);
    EXPECT_EQ(Things(), "Hen 5, Queen 1");
}

// Also when a second merge begins before the first one is done, however much sooner.
TEST_F(Merging, TwoQuickMergesMakeOneUniqueThing) {
    for (int between = 1; between < 40; ++between) {
        PutRow("Hen", 0, 4, 2);
        PutRow("Hen", 0, 1, 2);
        DrawnObject &first = Put("Hen", 4, 4), &second = Put("Hen", 4, 1);
        Settle();
        HoldOver(second, 1, 1, 10); // found its partners, and waits there
        HoldOver(first, 1, 4, 10);
        LetGo(first);
        Frames(between);
        LetGo(second);
        Settle();
        ASSERT_EQ(Things(), "Hen 3, Queen 1") << between << " frames";
        for (const auto& object : DrawnObject::GetAllDrawnObjects()) object->DestroyDrawnObject_Immediate();
        Frames(1);
    }
}

// They stand between the cells, and find each other over neighbouring ones.
TEST_F(Merging, ThingsWithoutACellMergeWhereTheyMeet) {
    const auto put = [&](float x, float y) -> DrawnObject& {
        DrawnObject& bird = *DrawnObject::Create("Bird");
        bird.SetRootPosition(Board::MapGridToWorld({x, y}));
        Frames(3);
        return bird;
    };
    const auto dragTo = [&](DrawnObject& bird, float x, float y) {
        bird.Select();
        bird.StartingDrag();
        bird.SetRootPosition(Board::MapGridToWorld({x, y}));
        bird.OnDrag({});
        const std::size_t partners = bird.MatchPartners().size();
        LetGo(bird);
        Settle();
        return partners;
    };
    for (const float x : {0.2f, 1.4f, 2.5f}) put(x, 3.3f);
    DrawnObject& last = put(5.5f, 0.5f);
    EXPECT_EQ(dragTo(last, 4.5f, 3.5f), 0u); // an empty cell lies between
    EXPECT_EQ(dragTo(last, 2.1f, 3.9f), 2u); // of a flock there is one
    EXPECT_EQ(DrawnObject::GetDefObject("Flock").size(), 1u);
    EXPECT_EQ(DrawnObject::GetDefObject("Bird").size(), 1u);
    put(0.5f, 3.5f), put(0.7f, 3.7f);
    EXPECT_EQ(dragTo(put(5.5f, 0.5f), 1.4f, 3.4f), 0u);
    EXPECT_EQ(Errors(), "");
}

TEST_F(Merging, ALargeOutputFindsRoomOrIsOwed) {
    PutRow("Brick", 0, 3, 2);
    const int coins = Currencies::GetCurrencyAmount(CurrencyID::Emblems);
    Drop(Put("Brick", 3, 0), 0, 3);
    EXPECT_EQ(Things(), "House 1");
    EXPECT_EQ(Currencies::GetCurrencyAmount(CurrencyID::Emblems), coins + 5);
    // Now all but five cells are taken.
    for (int x = 0; x < 6; ++x)
        for (int y = 0; y < 5; ++y)
            if (!board->GetCell(x, y)->Occupied() && board->EmptyLivingCells().size() > 5) Put("Rock", x, y);
    Settle();
    const auto free = board->EmptyLivingCells();
    for (int i = 0; i < 3; ++i) Put("Brick", free[std::size_t(i)]->XIndex(), free[std::size_t(i)]->YIndex());
    Settle();
    DrawnObject& leader = *free[0]->Occupant();
    Drop(leader, free[1]->XIndex(), free[1]->YIndex());
    EXPECT_THAT(Owed(), testing::ElementsAre("House"));
    EXPECT_EQ(Things(), "House 1, Rock 21");
}

TEST_F(Merging, AFullBoardStillMerges) {
    for (int x = 0; x < 6; ++x)
        for (int y = 0; y < 5; ++y) Put(x < 5 || y > 0 ? "Stone" : "Egg", x, y);
    Settle();
    EXPECT_FALSE(DrawnObject::CreateAtPointAndSwoopToFreeCell("Egg", {5, 0}));
    EXPECT_THAT(Owed(), testing::ElementsAre("Egg"));
    // A stranger in the way has nowhere to go but the free place of the one that pushed it.
    Drop(*board->GetCell(5, 0)->Occupant(), 0, 4);
    EXPECT_EQ(At(0, 4), "Egg");
    EXPECT_EQ(Things(), "Egg 1, Stone 29");
}

TEST_F(Merging, ALossInTheMiddleStopsNothing) {
    const auto merging = [&](int row) -> DrawnObject& {
        PutRow("Egg", 0, row, 3);
        DrawnObject& leader = Put("Egg", 5, row);
        HoldOver(leader, 0, row);
        LetGo(leader);
        while (leader.State() != MatchStateID::Matching) Frames(1);
        Frames(2);
        return leader;
    };
    // The one in the hand goes: the others are free again.
    PutRow("Hen", 4, 2, 2);
    DrawnObject& held = Put("Hen", 0, 1);
    HoldOver(held, 4, 2);
    held.DestroyDrawnObject(DeathReasonID::Clear);
    Settle();
    EXPECT_EQ(Things(), "Hen 2");
    DrawnObject::DestroyDrawnObjectListsElement("Hen", DeathReasonID::Clear);
    // A partner goes: what was begun is done.
    merging(0).MatchPartners()[1]->DestroyDrawnObject(DeathReasonID::Clear);
    Settle();
    EXPECT_EQ(Things(), "Chick 1, Egg 1");
    // The leader goes: the others return to their places.
    merging(3).DestroyDrawnObject(DeathReasonID::Clear);
    Settle();
    EXPECT_EQ(Things(), "Chick 1, Egg 4");
}

TEST_F(Merging, WhereNothingComesOfItNothingIsLost) {
    PutRow("Dream", 0, 3, 2);
    Drop(Put("Dream", 3, 0), 0, 3);
    EXPECT_EQ(Things(), "Dream 3");
    EXPECT_GT(run.errors.Count(), 0);
}

TEST_F(Merging, TheWildcardCompletesTheBestGroup) {
    PutRow("Egg", 0, 4, 4);
    PutRow("Hen", 0, 2, 2);
    DrawnObject& wildcard = Put("Boost_CR", 5, 0);
    Settle();
    wildcard.Select();
    wildcard.StartingDrag();
    EXPECT_EQ(board->GetCell(0, 2)->Occupant()->GetPicture()->tint.look, Tint::Look::Plain);
    EXPECT_EQ(board->GetCell(0, 4)->Occupant()->GetPicture()->tint.look, Tint::Look::Glow); // 4 + 1 against 2 + 3
    HoldOver(wildcard, 0, 2);
    EXPECT_EQ(wildcard.Definition()->PrefabName, "Hen");
    HoldOver(wildcard, 3, 1);
    EXPECT_EQ(wildcard.Definition()->PrefabName, "Boost_CR");
    Drop(wildcard, 0, 2);
    EXPECT_EQ(Things(), "Egg 4, Queen 1");
}
} // namespace
