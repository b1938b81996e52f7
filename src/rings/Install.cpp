/*
 * Registers the ring puzzles with the rest of the game: the saved state, three panels, the loot of
 * chests, an icon on the main screen and a command for developers.
 */
#include "rings/Install.h"
#include "foundation/DevTools.h"
#include "hud/MainScreen.h"
#include "objects/Chests.h"
#include "persistence/SavedModules.h"
#include "rings/RingSenceManager.h"
#include "rings/UIPanel_RewardType_1.h"
#include "rings/UIPanel_RingGame.h"
#include "rings/UIPanel_RingLevel.h"

void InstallRings() {
    SavedModules::Add<RingSenceManager>("mk_ringlevel");
    Templates::Add<UIPanel_RingGame>();
    Templates::Add<UIPanel_RewardType_1>();
    Templates::Add<UIPanel_RingLevel>();
    Chests::PackedFor.Answer(RingSenceManager::TakeFirstChestLoot);
    // The icon names its panel by text, which must match the class added to Templates above.
    MainScreen::AddIcon({.icon = "icon_Rings",
                         .name = "ringObj",
                         .title = "screen.main.rings",
                         .place = MainScreen::Place::Right,
                         .rank = MainScreen::Always + 30,
                         .open = RingSenceManager::IsOpen,
                         .tap = "UIPanel_RingLevel"});
    DevTools::AddCommand("rings", "begins a ring puzzle, 1 to 30", [](int level) {
        // A level that can't be started becomes an exception that names it.
        if (!RingSenceManager::StartRingLevel(level, RingSenceManager::IsPlayedLevel(level)))
            throw std::runtime_error("ring level " + std::to_string(level) + " can't begin now");
    });
}
