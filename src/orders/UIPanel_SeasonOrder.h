#pragma once
#include "ui/MessagePanel.h"

// What the player gets at the beginning of a season.
constexpr const char* SeasonSeeds = "SK3_PR";

// A new season has begun: some crops go to sleep, others wake up.
class UIPanel_SeasonOrder : public PopupUIBase {
public:
    static void Open();
    void InitPanel() override;
};

// What neighbours cook with now, and what there is to begin with.
class UIPanel_SeasonOrder_Recipe : public MessagePanel {
public:
    static void Open();
    void InitPanel() override;
};
