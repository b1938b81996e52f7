#pragma once
#include "ui/Parts.h"

// Another player's garden, to look at. It stands on the board as he left it, and nothing happens there. The player's
// own progress was saved before; from then on this run saves nothing, and the next one begins at home.
class QZCamp : public Panel {
public:
    // An area in name only: who travels there sees the garden that was fetched.
    static constexpr std::string_view Scene = "Scene_Camp";
    static void Install();
    // Fetches it from the cloud, by the player's account, and goes there. He hears when that isn't possible.
    static void Visit(const std::string& account);
    // Builds it, once the area before is gone.
    static void LoadCamp();
    static void QuitCamp();

    // What lies over it: whose it is, and the way home.
    void Awake() override;
};
