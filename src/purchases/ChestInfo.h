#pragma once
#include "definitions/RewardItem.h"
#include "persistence/DateText.h"

// A chest that is sold with what it holds: as it was when it came to the board, whatever is offered later.
struct ChestInfo {
    struct Gift : RewardItem {
        template <class Archive> void Fields(Archive& archive) { archive(PrefabName, Num); }
    };
    float tapPosition = 0; // -1: the first one of all
    std::vector<Gift> chooseRewardItems, regularRewardItems;
    DateTime createTime;
    int payID = 0, gemsNum = 0;
    std::string text_Value, text;

    template <class Archive> void Fields(Archive& archive) {
        archive(tapPosition);
        archive.Array(chooseRewardItems);
        archive.Array(regularRewardItems);
        SaveAsText(archive, createTime);
        archive(payID, gemsNum, text_Value, text);
    }
};
