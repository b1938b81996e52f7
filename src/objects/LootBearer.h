#pragma once
#include "board/ObjectPart.h"
#include "definitions/RewardItem.h"

// What fills the bundle of its own thing again and again: an obstacle, a plant, a mine, a castle. It hears when the
// player has let out all of it.
class LootBearer : public ObjectPart {
public:
    bool HasLoot() const;
    // The thing goes with the last of it, or turns into that.
    virtual bool IsUsedUp() const { return false; }
    // Gives the step's reward, and goes on. Also when it is used up: before it goes.
    virtual void LootTaken();
    virtual RewardItem StepReward() const; // as its kind says
};
