/*
 * Ties the areas to the rest of the game: what happens on entering one, what testers can call, and
 * how the areas are saved. The saved module writes only the area that is played, but reads every
 * area in the table when it loads. On entering an area, TellOfHalf looks at whether its record was
 * read whole, and asks the player if it wasn't.
 */
#include "levels/Install.h"
#include "board/DrawnObject.h"
#include "bridge/QZAnalyticsHelper.h"
#include "definitions/LevelData.h"
#include "engine/Moments.h"
#include "foundation/DevTools.h"
#include "foundation/EnumNames.h"
#include "foundation/Game.h"
#include "foundation/Terms.h"
#include "levels/AreaEntry.h"
#include "levels/Level.h"
#include "levels/LevelGoals.h"
#include "levels/LostThings.h"
#include "levels/VersionUpdate.h"
#include "levels/WindLoot.h"
#include "persistence/Commit.h"
#include "persistence/SavedModules.h"
#include "ui/Messages.h"

namespace {
void LetTestersTravel() {
    DevTools::AddCommand("area", "goes there: Level_Zoo", [](const std::string& id) {
        // An unknown name ends here, before any journey begins.
        if (!Level::Exists(id)) throw std::invalid_argument("there is no area " + id);
        Game::LoadLevel(id);
    });
    DevTools::AddState("area", Game::CurrentLevelID);
    DevTools::AddState("state", [] {
        const Ref<Level> level = Level::Current();
        return level ? EnumNames<LevelStateID>::Of(level->State()) : "";
    });
    DevTools::AddPlace("first", "a new player", {});
}

// What can't be read is looked for in the copy, before that is made anew.
void ReadAllAreas() {
    // The records themselves are dropped; each area reads its own again when it is built.
    for (const LevelData* area : Table<LevelData>::All()) Level::LoadSaveDataWithID(area->LevelID);
}
void SaveArea() {
    const Ref<Level> level = Level::Current();
    // The name is stored even if there is no level, or if the level holds back its record.
    PlayerDataPrefs::Instance().SetString("m_savedInLevelID", Game::CurrentLevelID());
    if (level) level->SaveDataLevel();
}

PerRun<bool> hasBegun;
// The player hears when what he does isn't saved, and can begin that area anew.
void TellOfHalf() {
    const Ref<Level> level = Level::Current();
    if (!level->IsHalf()) {
        // A half area returns no earlier than the question below and leaves the flag alone, so
        // KeepAll waits for the first area that isn't half, and runs once.
        if (!std::exchange(*hasBegun, true)) AutoCommit::KeepAll();
        return;
    }
    UIPanel_EasyPopup_TwoButton::Open({.title = Say("screen.save.title"),
                                       .content = Say("screen.save.half"),
                                       .funcAction =
                                           [level] {
                                               // The question can stay open longer than the area
                                               // lives, so the reference is checked again.
                                               if (level) level->BeginAnew();
                                           },
                                       .btnText = Say("screen.save.anew")});
}
} // namespace

void InstallLevels() {
    DrawnObject::OnMerged->Connect([](const DrawnObject::Merge&) { QZAnalyticsHelper::recordCoreAction("match"); });
    Moments::Enter("area entry", "saved game", TellOfHalf);
    AreaEntry::Install();
    LevelGoals::Install();
    Moments::Enter("level ready", "in-level handler", LostThings::GiveBack);
    WindLoot::Install();
    Templates::Add<UIPanel_VersionUpdate>();
    LetTestersTravel();
    // The record of the area that is played, and which it is: there the next start begins.
    SavedModules::Add({.key = "m_savedInLevelID", .saveValues = SaveArea, .loadValues = ReadAllAreas, .vital = true});
}
