/*
 * Enters the zoo into the game's registries once: its system, the part that makes an object a zoo
 * animal, the pack's drawer, the travel area, buttons, panels and stories. What is entered here is
 * called later by those registries, so the rest of the game needs no call into the zoo by name.
 */
#include "zoo/Install.h"
#include "board/ObjectPart.h"
#include "engine/Moments.h"
#include "hud/UIPanel_Travel.h"
#include "zoo/Component_BGzoo.h"
#include "zoo/UISubPanel_ZooPackContainer.h"
#include "zoo/ZooAnimalObject.h"
#include "zoo/ZooButtons.h"
#include "zoo/ZooPackSlots.h"
#include "zoo/ZooPanels.h"
#include "zoo/ZooStories.h"
#include "zoo/ZooSystem.h"

void InstallZoo() {
    ZooSystem::Install();
    ObjectParts::Enter<ZooAnimalObject>("zoo animal", ZooAnimalObject::IsOf);
    UISubPanel_ZooPackContainer::Install();
    UI_ZooPackItem::Install();
    // This moment isn't bound to one area; Lay itself returns without doing anything outside the
    // zoo.
    Moments::Enter("level ready", "scenery", Component_BGzoo::Lay);
    UIPanel_Travel::AddArea({.levelId = ZooSystem::LevelID_Zoo,
                             .title = "zoo.title",
                             .desc = "zoo.message",
                             .look = {"Zoo_Savanna", {"CR_A5", "CR_B4", "CR_C4"}, CloudKind::Hazy},
                             .owed = RewardTargetType::Zoo,
                             .level = ZooSystem::OpenLevel,
                             .locked = "message.error.zoo",
                             .asleep = "zoo.title.unlocktips2",
                             .preview = "UIPanel_Tip_ZooLock"});
    InstallZooButtons();
    InstallZooPanels();
    InstallZooStories();
}
