#pragma once
#include "hud/LevelBar.h"

// The level of the zoo, in place of the player's.
class Component_UIMainPanelZooScore : public LevelBar {
public:
    Component_UIMainPanelZooScore() : LevelBar("icon_ZooScore", "icon_ZooLevel", Look::Leaf) {}
    struct Standing {
        int level = 0, points = 0, span = 0; // points inside the level, of those that it takes
        bool operator==(const Standing&) const = default;
    };
    // How far some experience reaches, by what each level takes, from the first. The last one has no end.
    static Standing Of(int experience, const std::vector<int>& spans);
    void RefreshImmediate(const Standing& standing);
};
