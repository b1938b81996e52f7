#pragma once
#include "hud/LevelBar.h"

// The player's level on its star, and how far he is towards the next one. What he gains climbs up after a moment, the
// faster the more it is; a new level first fills the bar of the old one.
class ExperienceBar : public LevelBar {
public:
    ExperienceBar() : LevelBar("icon_Experience", "icon_Level", Look::Sun) {}
    void Awake() override;
    void Update() override;
    // The player has reached his next level.
    static void CalculateExpIncreaseSpeedWhenLevelUp();

private:
    void InitPlayerUIData();
    void CalculateExpIncreaseSpeedWhenExpAdd(int to, int seconds);
    void SetExpChange();
    void Write();
    int currentLevel = 0, currentLevelPoint = 0, currentLevelTotalPoint = 0; // as they are shown
    bool isLevelUp = false;
    float delay = 0, timer = 0;                          // until it climbs, and since its last step
    float expIncreaseTime = 0.05f, expIncreaseSpeed = 0; // seconds from step to step; points in a second
};
