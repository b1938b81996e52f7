/*
 * Plays the event islands: what he does on one, when he leaves, and how he gets to them.
 * CountWished holds back things that special obstacles ask for, and ShakeOutFinds taps only what
 * goes beyond that. SeeIslands and VisitIsland set isVisiting around Play, which keeps LeaveIsland
 * from sending him home; without it, low energy or a long stay does.
 */
#include "board/Board.h"
#include "board/DrawnObject.h"
#include "definitions/Currencies.h"
#include "definitions/MatchObjectDefinition.h"
#include "foundation/Game.h"
#include "objects/ObstacleObject.h"
#include "objects/OnTapBehavior.h"
#include "play/driver/Gardener.h"

namespace {
constexpr int Exhausted = 4;
constexpr double LongStay = 480;
} // namespace

// So many of them he keeps for who sits in the way.
int Gardener::CountWished(const MatchObjectDefinition& kind) {
    int count = 0;
    for (const Ref<ObstacleObject>& obstacle : DrawnObject::GetAllParts<ObstacleObject>())
        if (obstacle->IsSpecial() && obstacle->Thing().OnLivingLand())
            for (const PrefabItem& wish : ObstacleObject::Wishes(*obstacle->Thing().OriginalDefinition()))
                if (wish.name == kind.PrefabName) count += wish.num;
    return count;
}

// What is full of things, and isn't asked for.
Gardener::Act Gardener::ShakeOutFinds() {
    if (!Game::InAnEventArea() && !Game::InAnNpcEventArea()) return {};
    if (Board::Current()->EmptyLivingCells().size() < 4) return {};
    for (const Ref<DrawnObject>& thing : DrawnObject::GetCellObjectList()) {
        if (!thing || !thing->IsRightMetaCell() || !thing->OnLivingLand() || !thing->InTappableState()) continue;
        const MatchObjectDefinition& kind = *thing->OriginalDefinition();
        const auto taps = thing->Part<Component_OnTapBehavior>();
        if (!taps || !taps->HasTapsAvailable() || !kind.TapBehavior || kind.TapBehavior->CreateOnTap.empty()) continue;
        // With 5 wished for, tapping starts at the sixth, since a tap may use the thing up.
        if (int(DrawnObject::GetDefObject(kind.PrefabName).size()) <= CountWished(kind)) continue;
        if (TapThing(*thing)) return "shook out " + kind.PrefabName;
    }
    return {};
}

// Whoever came by himself goes home when he is tired there, or has seen enough.
Gardener::Act Gardener::LeaveIsland() {
    // The stay is counted from the first call on a level, and starts anew when the level changes.
    if (here != Game::CurrentLevelID()) {
        here = Game::CurrentLevelID();
        hereSince = Now();
    }
    const bool isEvent = Game::InAnEventArea();
    if (isVisiting || (!isEvent && !Game::InAnNpcEventArea())) return {};
    const int energy = Currencies::GetCurrencyAmount(isEvent ? CurrencyID::EventEnergy : CurrencyID::NpcEventEnergy);
    // Either limit is enough to leave: with 5 energy he stays until 480 have passed, with 4 he
    // goes at once.
    if (energy > Exhausted && Now() < hereSince + LongStay) return {};
    return GoTo("Level_Home") ? "went home from an island" : "";
}

// To each that can be entered, and home again.
void Gardener::SeeIslands(float minutes) {
    play.ClosePanels();
    std::set<std::string> seen;
    while (WidgetRoot::Find("btn_travel")) {
        play.Tap("btn_travel");
        Wait(1);
        const auto cards = Buttons("UIPanel_Travel");
        play.ClosePanels();
        const auto next = std::ranges::find_if(cards, [&](const Sight& button) {
            return button.name == "btn_Go" && button.on.starts_with("Level_Event") && !seen.contains(button.on);
        });
        if (next == cards.end()) break;
        // Noted before the trip, so no island is entered twice and the loop ends once each card
        // has been seen.
        const std::string level = *seen.insert(next->on).first;
        if (!GoTo(level)) break;
        isVisiting = true;
        Play(minutes);
        isVisiting = false;
        play.ClosePanels();
    }
    if (!Game::InAHomeArea()) GoTo("Level_Home");
}

void Gardener::VisitIsland(const std::string& level, float hours, float minutes) {
    play.StayAway(hours);
    play.ClosePanels();
    // At home a talk or a lesson may want him first.
    if (Game::CurrentLevelID() != level && !GoTo(level)) Play(1);
    // A second try after the short round at home; if that fails too, nothing is played. Afterwards
    // he stays on the island.
    if (Game::CurrentLevelID() != level && !GoTo(level)) return;
    isVisiting = true;
    Play(minutes);
    isVisiting = false;
}
