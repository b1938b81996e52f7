/*
 * Decides when the neighbours' land at home is there, which part of its fog is seen, and when a
 * neighbour invites. IsPlayCousinGuide says whether the lesson is still to come, and HasLandCome
 * is its opposite unless a lesson has set a value with SetNpcLandActive. ShowEventNpcCellLand lays
 * the land, fades it in and then lets Invite speak. The rest finds things by category and step,
 * partly for name patterns that Install registers with ComplexDefinition.
 */
#include "events/EventNpcHelper.h"
#include "board/DrawnObject.h"
#include "board/Ground.h"
#include "definitions/ComplexDefinition.h"
#include "definitions/DiscoveryChain.h"
#include "definitions/EUtils.h"
#include "definitions/FogDefinition.h"
#include "definitions/IslandNeighbour.h"
#include "definitions/LevelData.h"
#include "engine/Quiet.h"
#include "engine/RunSettings.h"
#include "engine/Sequence.h"
#include "events/QZEventManager.h"
#include "fog/Component_FogArea.h"
#include "fog/FogClouds.h"
#include "persistence/Prefs.h"
#include "quests/UIPanel_DialogAbout.h"

namespace {
using Kind = MatchObjectDefinition;
const Kind::List& ThingsOfEvent() {
    return Kind::GetDefinitionsForCategory(EUtils::GetCategoriesForNpcEvent());
}

constexpr const char *TellsOfLand = "461", *Invites = "462";
// Those of their lands that the map has.
constexpr const char* Lands[] = {"H5", "H6", "J6"};
// Three states: empty means that IsPlayCousinGuide decides, true or false overrules it.
PerLevel<std::optional<bool>> isActive; // as a lesson wants it
bool HasLandCome() {
    return isActive->value_or(!EventNpcHelper::IsPlayCousinGuide());
}
} // namespace

EventNpcHelper::Definition EventNpcHelper::GetEventNpcCategoryRule(std::string_view category, int position) {
    // Position alone isn't enough: things of several chains share a category, and those without a
    // chain are passed over. The first that fits is taken.
    const auto fits = [&](Definition kind) {
        return kind->HasCategory(category) && kind->ChainPosition == position && kind->HasChain;
    };
    const Kind::List& things = ThingsOfEvent();
    const auto found = std::ranges::find_if(things, fits);
    return found == things.end() ? nullptr : *found;
}

bool EventNpcHelper::IsVisibileEventNpcFogID(FogGroupID group) {
    // The order in which the land opens, which isn't quite that of the alphabet: J6 comes before
    // H6, and T6 before S6. Moving a name changes which fog the player sees next.
    constexpr std::string_view inOrder =
        "H5 I5 J5 K5 L5 M5 N5 O5 P5 Q5 R5 S5 T5 J6 H6 K6 I6 L6 M6 N6 O6 P6 Q6 R6 T6 S6 U6";
    const MainFogDefinition* asked = MainFogDefinition::GetDefinition(group);
    if (!asked || !QZEventManager::AreNpcEventUnlockedForPlayer() || !HasLandCome()) return false;
    // What has been opened stays visible, wherever it stands in the order.
    if (asked->IsMainFogUnlock()) return true;
    const auto chainOf = [](const MainFogDefinition& fog) {
        const Definition piece = Kind::GetDefinition(fog.NPCName);
        return piece ? piece->ChainLocID() : "";
    };
    // The first fog in the order that is still closed decides, and the loop ends there. With H5
    // and I5 open, J5 is next and is seen; K5 is seen as well only if it is a piece fog whose
    // neighbour has the same chain as that of J5. An empty chain matches nothing, so two fogs
    // without a neighbour don't count as one.
    for (const std::string_view name : Text::Split(inOrder, ' ')) {
        const MainFogDefinition* next = MainFogDefinition::GetDefinition(ToFogGroupID(name));
        if (!next || next->IsMainFogUnlock()) continue;
        return next == asked ||
               (IslandNeighbour::IsPieceFog(group) && !chainOf(*asked).empty() && chainOf(*next) == chainOf(*asked));
    }
    return false;
}

bool EventNpcHelper::HasNpcEventData() {
    return std::ranges::any_of(Table<LevelData>::All(), [](const LevelData* area) {
        return area->IsNpcEventLevel() && PlayerDataPrefs::Instance().HasLevelData(area->LevelID);
    });
}
bool EventNpcHelper::IsPlayCousinGuide() {
    // When he comes home; what is told from then on has its lesson first.
    static const PerLevel<std::optional<bool>> hasHeard;
    // Read once and then kept, so the answer stays the same when StartGuideEventNpc has the story
    // told meanwhile.
    if (!*hasHeard) *hasHeard = UIPanel_DialogAbout::WasTold(TellsOfLand);
    const Ref<Board> board = Board::Current();
    // Without a board no land counts as closed, so no lesson is to come. One of the three lands
    // without its fog is enough for the same result.
    const auto isClosed = [&](const char* land) { return board && board->Fog().Has(ToFogGroupID(land)); };
    return RunSettings::Instance().stories && !**hasHeard && IsGuideToCome() && std::ranges::all_of(Lands, isClosed) &&
           !HasNpcEventData();
}
void EventNpcHelper::StartGuideEventNpc() {
    if (Game::InAHomeArea() && QZEventManager::AreNpcEventUnlockedForPlayer() && IsPlayCousinGuide())
        UIPanel_DialogAbout::AddDialogOnce(TellsOfLand);
}
void EventNpcHelper::ShowEventNpcCellLand() {
    constexpr float after = 0.25f, seconds = 0.35f;
    if (!Game::InAHomeArea() || !Board::Current()) return;
    Ground::Current()->FadeIn(after, seconds);
    // False means that no land was added, so there is nothing to fade in and the invitation
    // needn't wait.
    if (!Board::Current()->LookForIslands()) return Invite(); // it was there
    // Areas have to be laid before the loop, which can fade in only those that exist. Of these it
    // takes just the fog over the neighbours' land.
    Component_FogArea::LayAll();
    for (const Ref<Component_FogArea>& area : Component_FogArea::All())
        if (IslandNeighbour::IsLandFog(area->Group())) FogClouds::Current()->FadeIn(area->Group(), after, seconds);
    Quiet::Break();
    // The invitation waits until the fade is over: 0.25 and 0.35 make 0.6 seconds.
    Tweens::After(*Board::Current(), after + seconds, Invite);
}
void EventNpcHelper::SetNpcLandActive(bool show) {
    *isActive = show;
    // Needs a current board. The wish is stored before this, since HasLandCome answers with it
    // from then on; fog areas are laid anew only if the search changed something.
    if (Board::Current()->LookForIslands()) Component_FogArea::LayAll();
}
void EventNpcHelper::Invite() {
    // He invites just to a live event whose island has no save data yet, and not while the lesson
    // is still ahead, which would otherwise be forestalled.
    const QZEventDefinition* event = QZEventManager::GetCurrentNpcEvent();
    if (Game::InAHomeArea() && event && event->IsLive() && QZEventManager::AreNpcEventUnlockedForPlayer() &&
        !PlayerDataPrefs::Instance().HasLevelData(event->level) && !IsPlayCousinGuide())
        UIPanel_DialogAbout::AddDialogOnce(Invites);
}

// A part of the neighbour's own house once it stands, else a box of the season.
EventNpcHelper::Definition EventNpcHelper::GetEventNpcRewardRule(int position) {
    const auto isHouse = [](Definition kind) { return kind->HasCategory("building"); };
    const auto stands = [&](Definition kind) {
        return isHouse(kind) && kind->IsUnique && DrawnObject::IsExists(kind->PrefabName);
    };
    const Kind::List& things = ThingsOfEvent();
    // One unique building that stands is enough to switch to house parts. Position 3 then gives
    // the building at chain position 2; if there is none, the box of the season is used after all.
    if (std::ranges::any_of(things, stands))
        for (const Definition kind : things)
            if (isHouse(kind) && kind->ChainPosition == position - 1) return kind;
    return EUtils::GetSeasonThing("SN_CH_", position);
}

// One step of each neighbour's castle at home: of those that are finished, or still being built. Without any it is the
// first one's.
std::vector<std::string> EventNpcHelper::GetBranchPrefabNames(int position, bool isFinished) {
    // Positions count from 1 and the list from 0: position 3 reads index 2, while zero and less
    // are taken as 1.
    const auto step = std::size_t(std::max(position, 1)) - 1;
    const auto chainOf = [](const IslandNeighbour& neighbour) {
        return DiscoveryChain::GetChainListByKeyChain(std::string("window.codex.Sranch.") + neighbour.letter);
    };
    std::vector<std::string> names;
    for (const IslandNeighbour& neighbour : IslandNeighbours) {
        const auto chain = chainOf(neighbour);
        if (step >= chain.size()) continue;
        // The last thing in the chain is the castle itself. It is finished if it exists, and being
        // built if only its namesake with "Fake" at the end does; a neighbour with neither adds
        // nothing. Chains too short for the step were skipped before.
        const std::string& castle = chain.back()->PrefabName;
        const bool stands = DrawnObject::IsExists(castle);
        if (isFinished ? stands : !stands && DrawnObject::IsExists(castle + "Fake"))
            names.push_back(chain[step]->PrefabName);
    }
    const auto first = chainOf(IslandNeighbours[0]);
    // The list can still come back empty, when the first neighbour's chain has no such step
    // either.
    if (names.empty() && step < first.size()) names.push_back(first[step]->PrefabName);
    return names;
}

void EventNpcHelper::Install() {
    Component_FogArea::IsNpcLandSeen.Answer(IsVisibileEventNpcFogID);
    Component_FogArea::HasNpcLandCome.Answer(HasLandCome);
    ComplexDefinition::SetRule("EN_NPCM_", GetEventNpcRewardRule);
    ComplexDefinition::SetListRule("eventnpcfakem", [](int position) { return GetBranchPrefabNames(position, false); });
    ComplexDefinition::SetListRule("eventnpcunlockm",
                                   [](int position) { return GetBranchPrefabNames(position, true); });
}
