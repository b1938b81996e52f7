/*
 * Drags things about on the home board and checks what merges, what moves aside or flies back, and
 * what of it is saved. A test lays things into named cells, drags from cell to cell, waits for the
 * movement to end, and reads the board's state by names or by cell.
 */
#include "board/Board.h"
#include "engine/Screen.h"
#include "play/driver/GamePlay.h"

namespace {
// On the lawn of the home board, where columns 24 to 33 are free in the rows 3 to 6.
struct Merge : testing::Test {
    // Optional, so that Begin can end the running game and start another within one test.
    std::optional<GamePlay> play;
    Merge() { Begin(); }
    void Begin() {
        play.emplace();
        play->Boot();
    }

    // What lies there of a chain, by names, wherever.
    std::vector<std::string> All(std::string_view chain) const {
        // Sorted, so that where the things lie doesn't matter, and doubles are kept. The chain
        // "PR_A" finds PR_A1 as well as PR_A2.
        std::vector<std::string> names;
        const Json state = play->State();
        for (const Json& object : state["objects"].Items())
            if (object.GetString("name").starts_with(chain)) names.push_back(object.GetString("name"));
        std::ranges::sort(names);
        return names;
    }
    void Lay(const char* name, const std::vector<const char*>& cells) {
        for (const char* cell : cells) play->Set(name, cell);
    }
};
using Names = std::vector<std::string>;

TEST_F(Merge, GivesByTheNumberOfEqualThings) {
    struct Case {
        std::vector<const char*> lying; // a further one is dropped onto the first
        Names after;
    };
    // Three equal ones give one of the next kind and five give two. Of four, three merge and one
    // is left over, while two merge not at all.
    const Case cases[] = {
        {{"26,5"}, {"PR_A1", "PR_A1"}},
        {{"26,5", "27,5"}, {"PR_A2"}},
        {{"26,5", "27,5", "27,4"}, {"PR_A1", "PR_A2"}},
        {{"26,5", "27,5", "27,4", "26,4"}, {"PR_A2", "PR_A2"}},
    };
    for (const Case& c : cases) {
        // A new game for each case, or the results of the last one would be counted too.
        Begin();
        Lay("PR_A1", c.lying);
        play->Set("PR_A1", "31,5");
        play->DragCell(31, 5, 26, 5);
        play->Wait(3);
        EXPECT_EQ(All("PR_A"), c.after) << c.lying.size() + 1 << " equal ones";
    }
}

TEST_F(Merge, NeedsADropOntoOneOfThem) {
    Lay("PR_A1", {"26,5", "27,5", "31,5"});
    // The cell 28,5 is free and touches the pair, so three equal ones lie in a row and still stay
    // three.
    play->DragCell(31, 5, 28, 5);
    play->Wait(3);
    EXPECT_EQ(All("PR_A").size(), 3u) << "beside a pair nothing merges";
    EXPECT_EQ(play->At(28, 5), "PR_A1");
}

TEST_F(Merge, AStrangerMovesAside) {
    Lay("PR_A1", {"26,5"});
    Lay("PR_C1", {"31,5"});
    play->DragCell(31, 5, 26, 5);
    play->Wait(3);
    // The one dropped keeps the cell. Where the other goes is left open, only that it still
    // exists.
    EXPECT_EQ(play->At(26, 5), "PR_C1");
    EXPECT_EQ(play->At(31, 5), "") << "where it came from";
    EXPECT_EQ(All("PR_A").size(), 1u);
}

TEST_F(Merge, WhatIsDroppedOffTheLandFliesBack) {
    Lay("PR_A1", {"33,4"});
    play->DragCell(33, 4, 36, 2);
    play->Wait(3);
    EXPECT_EQ(play->At(33, 4), "PR_A1");
}

TEST_F(Merge, StaysMergedThroughRestartAndKill) {
    Lay("PR_A1", {"26,5", "27,5", "31,5"});
    play->DragCell(31, 5, 26, 5);
    play->Wait(1);
    const Json merged = play->State("objects");
    play->Restart();
    EXPECT_EQ(play->At(26, 5), "PR_A2");
    EXPECT_EQ(play->State("objects").Items().size(), merged.Items().size());

    play->DragCell(26, 5, 30, 4);
    play->Wait(3);
    play->Kill();
    EXPECT_EQ(play->At(30, 4), "PR_A2") << "what was done two seconds before is kept";
    play->DragCell(30, 4, 26, 5);
    play->Kill();
    // Killed right after the drag, so either cell would be right. Only the number and the kind are
    // checked.
    EXPECT_EQ(All("PR_A"), Names{"PR_A2"}) << "what was not saved yet is as it was before, and whole";
}

TEST_F(Merge, LandStaysInSightHoweverTheViewIsDragged) {
    const Vec2 screen{float(Screen::Instance().width), float(Screen::Instance().height)};
    for (const Vec2 corner : {Vec2{0, 0}, Vec2{0, 1}, Vec2{1, 1}, Vec2{1, 0}}) {
        // Each drag runs across the whole screen, from the opposite corner. For the corner 0,1 on
        // 1000 by 600 it goes from 1000,0 to 0,600, and twelve of them push the view against its
        // limit.
        const PixelPoint to(screen.x * corner.x, screen.y * corner.y), from(screen.x - to.x, screen.y - to.y);
        for (int i = 0; i < 12; ++i) play->Drag({from, to});
        play->Wait(1);
        const Board& board = *Board::Current();
        bool seen = false;
        for (int x = 0; x < board.Width(); ++x)
            for (int y = 0; y < board.Height(); ++y) {
                const PixelPoint at = View::ToPixels(Board::MapGridToWorld({float(x), float(y)}));
                // One cell of ground within the screen is enough.
                seen |= board.IsGround(x, y) && Bounds{screen * 0.5f, screen * 0.5f}.Contains(at);
            }
        EXPECT_TRUE(seen) << "towards " << corner.x << "," << corner.y;
    }
}
} // namespace
