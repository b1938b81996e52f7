#pragma once
#include "definitions/Rewards.h"

enum class RewardAnimType : std::int32_t { eCleanBlock, eCleanBox, eNormalLow, eNormal, eQuestReward, ePoint };

// A reward as a burst of icons: they pop out of where it was earned, fall around it, rest for a moment, and fly to
// where they are counted. EffectManager is the way to it, and knows what is counted.
class RewardAnimVisual {
public:
    struct Burst {
        RewardAnimType AnimType = RewardAnimType::eQuestReward;
        std::string reward; // a picture, or its name
        int count = 1;
        int Version = 2; // 1: those of a block roll to any side, and each flies in its own time
        Rewards::From from, to;
        std::function<void()> onArrived; // each of them
    };
    // They are gone with the area.
    static void RunAnim(Burst burst);
    static void Install();
};
