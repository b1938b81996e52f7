#pragma once
#include "board/Board.h"
#include "board/DrawnObject.h"
#include "definitions/BringSceneRewards.h"
#include "definitions/Rewards.h"

// So many things of a kind the player can find there.
inline int OnBoard(const std::string& kind) {
    return int(DrawnObject::GetDefObject(kind).size());
}

// The same, with those that a balloon brings here.
inline int OnBoardOrComing(const std::string& kind) {
    int count = OnBoard(kind);
    for (const BundleItem& owed : BringSceneRewards::Instance().GetRewardsByTarget(Rewards::CurrentArea()))
        if (owed.PrefabName == kind) count += owed.Num;
    return count;
}

// What stands on a cell.
inline DrawnObject& ThingOn(int x, int y) {
    return *Board::Current()->GetCell(x, y)->Occupant();
}
