/*
 * Builds a large board filled with things for the benchmarks. The run is declared before the board
 * and so exists first; the tables are loaded next, and only then is the land laid on which Fill
 * and Put place things.
 */
#pragma once
#include "board/DrawnObject.h"
#include "board/SmallBoard.h"
#include "definitions/LootTable.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/MatchRecipe.h"

// A hundred cells wide; its lowest row stays free.
struct WideBoard {
    // The comma makes Load run before SmallBoard is constructed. The one row more is the free one.
    explicit WideBoard(int rows) : board((Load(), Land(rows + 1))) {}
    static std::vector<std::string> Land(int rows) {
        std::vector<std::string> land(std::size_t(rows), std::string(100, 'o'));
        land[0][0] = 's';
        return land;
    }
    static void Load() {
        LootTable::LoadData();
        MatchRecipe::LoadData();
        MatchObjectDefinition::LoadData();
    }
    // Seeds of three kinds, so that few of one kind touch each other.
    void Fill() {
        static constexpr const char* kinds[] = {"PR_A1", "PR_B1", "PR_C1"};
        for (int y = 1; y < board->Height(); ++y)
            for (int x = 0; x < 100; ++x) Put(kinds[(x / 2 + y) % 3], x, y);
        Frames(60);
    }
    DrawnObject& Put(const char* name, int x, int y) {
        DrawnObject& made = *DrawnObject::Create(name);
        const MetaCell place(*board->GetCell(x, y));
        made.SetRootPosition(place.Center());
        made.OccupyMetaCell(place);
        return made;
    }
    static void Frames(int count) {
        for (int i = 0; i < count; ++i) Scene::Instance().Frame();
    }
    GameRun run;
    SmallBoard board;
};
