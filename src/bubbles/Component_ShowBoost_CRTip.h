#pragma once
#include "bubbles/WorldBubble.h"

// Over a joker that was touched: a small button that shows what one does with it.
class Component_ShowBoost_CRTip : public WorldBubble {
public:
    static void Install();
    void Awake() override;
    void Update() override;
};
