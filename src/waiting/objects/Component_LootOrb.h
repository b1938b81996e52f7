#pragma once
#include "board/ObjectPart.h"

class LootBundle;

// An orb full of treasures: what a tap on it would draw lies in it from the beginning, and it costs what that is worth.
class Component_LootOrb : public ObjectPart {
public:
    void AddTreasure(std::string name);
    void AddAllTreasures(const LootBundle& bundle);
    void RefreshDynamicSellValue();
    void Start() override;

    static void Install(); // for things of the category LootOrbs
};
