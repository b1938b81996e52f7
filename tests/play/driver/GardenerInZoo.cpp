/*
 * Plays the zoo: feeding, gifts and nuts, the album, and a summary of how far it has grown.
 * FeedAnimals and MergeInAlbum do at most one thing per call and name it, or give back an empty
 * act. SeeZoo brings him there, lets Play run under a stop condition of its own and takes him
 * home, with lastZoo keeping the rounds apart.
 */
#include "board/DrawnObject.h"
#include "definitions/FogDefinition.h"
#include "definitions/MatchObjectDefinition.h"
#include "foundation/Game.h"
#include "hud/PipManager.h"
#include "play/driver/Gardener.h"
#include "zoo/ZooAnimalObject.h"
#include "zoo/ZooSystem.h"

namespace {
constexpr double Day = 20 * 3600.; // between two rounds through the zoo
} // namespace

// Its guests eat nuts, and for some meals there is a gift.
Gardener::Act Gardener::FeedAnimals() {
    if (!Game::InAnZooArea()) return {};
    if (ZooSystem::CanCollectFeedReward() && WidgetRoot::Find("btn_Zoo_Chest")) {
        play.Tap("btn_Zoo_Chest");
        return "took a gift of the zoo";
    }
    for (const Ref<DrawnObject>& thing : DrawnObject::GetCellObjectList()) {
        if (!thing || !thing->IsRightMetaCell() || !thing->OnLivingLand() || !thing->InTappableState()) continue;
        const auto animal = thing->Part<ZooAnimalObject>();
        // TapThing refuses what was tapped less than Patience ago, so one that gave nothing
        // doesn't hold up the others.
        if (animal && animal->IsAsking() && TapThing(*thing)) return "fed an animal";
        if (thing->GetPrefabName() == "Z_PR_A5" && TapThing(*thing)) return "took nuts";
        if (thing->GetPrefabName() == "Z_SK_PR_Free" && TapThing(*thing)) return "opened a sack of nuts";
    }
    return {};
}

// Its album brings equal ones together from all over the land.
Gardener::Act Gardener::MergeInAlbum() {
    if (!Game::InAnZooArea() || !PipManager::IsOn("btn_Book") || !WidgetRoot::Find("btn_Book")) return {};
    play.Tap("btn_Book");
    return "looked for equal animals";
}

// Once a day, until there is nothing left to do.
void Gardener::SeeZoo(float minutes) {
    if (Now() < lastZoo + Day) return;
    play.ClosePanels();
    if (!GoTo(ZooSystem::LevelID_Zoo)) return;
    // Set only on arrival, so a trip that failed is tried again at the next call.
    lastZoo = Now();
    // The usual condition is put back after Play, or the home-area test would stay in force for
    // later rounds.
    const auto usual = std::exchange(isEnough, [] { return Game::InAHomeArea(); });
    Play(minutes);
    isEnough = usual;
    if (Game::InAHomeArea()) return;
    play.ClosePanels();
    GoTo("Level_Home");
}

std::string Gardener::ZooSum() const {
    const int level = ZooSystem::ZooLevel();
    // Lands and homes start at one because the loop skips rows of level 1: at level 3, one plain
    // row each for levels 2 and 3 makes three lands.
    int met = 0, grown = 0, lands = 1, homes = 1;
    const auto isKnown = [](const MatchObjectDefinition* kind) {
        return kind && kind->DiscoveryState != DiscoveryItemStateID::Undiscovered;
    };
    for (const MatchObjectDefinition* kind : ZooSystem::GetAllAnimalIgnorePack()) {
        met += isKnown(kind);
        grown += isKnown(kind) && ZooSystem::IsMaxLevel(*kind);
    }
    for (const ZooFogDefinition* fog : Table<ZooFogDefinition>::All())
        if (fog->Level > 1 && fog->Level <= level) {
            if (!fog->IsZooNest())
                ++lands;
            else
                homes += !fog->Unlocks.empty() && isKnown(MatchObjectDefinition::GetDefinition(fog->Unlocks.front()));
        }
    return "zoo: level " + std::to_string(level) + ", lands " + std::to_string(lands) + ", homes " +
           std::to_string(homes) + ", animals " + std::to_string(met) + ", grown " + std::to_string(grown) + ", nuts " +
           std::to_string(ZooSystem::FoodCount()) + ", busy " + std::to_string(int(diary.inZoo / 60)) + " min";
}
