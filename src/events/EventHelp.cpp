/*
 * Gathers texts and pictures for the help windows about events and opens the one that suits. The
 * lookups go by category and step and hand back an empty name where nothing is found, so a window
 * can open on an island that lacks some of its things. Install ties the windows to taps on fog, to
 * taps in vain and to the entry into an area. On a first visit to a weekly event Introduce opens
 * its window and hands it FlyDown, which ends by opening the help itself.
 */
#include "events/EventHelp.h"
#include "board/Board.h"
#include "board/CameraManager.h"
#include "board/DrawnObject.h"
#include "definitions/BranchDefinition.h"
#include "definitions/CategoryID.h"
#include "definitions/EUtils.h"
#include "definitions/FogDefinition.h"
#include "definitions/IslandNeighbour.h"
#include "definitions/LevelData.h"
#include "definitions/LiveEvent.h"
#include "engine/Moments.h"
#include "engine/RunSettings.h"
#include "events/EventIslands.h"
#include "events/EventNpcHelper.h"
#include "events/EventTips.h"
#include "events/QZEventManager.h"
#include "events/UIPanel_WeeklyEventTips.h"
#include "fog/Component_FogArea.h"
#include "foundation/Terms.h"
#include "hud/UIPanel_PellimarMainPanel.h"
#include "persistence/Prefs.h"
#include "ui/UIManager.h"

namespace {
using Names = std::vector<std::string>;
std::string NameOf(const MatchObjectDefinition* kind) {
    return kind ? kind->PrefabName : "";
}
std::string OfNeighbour(const char* category, int position) {
    return NameOf(EventNpcHelper::GetEventNpcCategoryRule(category, position));
}
// A lookup that finds nothing leaves an empty name; these are dropped so that a row holds real
// things only. The others keep their order.
Names Known(Names names) {
    std::erase(names, "");
    return names;
}

// The guests of a weekly event come running for it.
std::string Lure() {
    const auto& things = MatchObjectDefinition::GetDefinitionsForCategory(EUtils::GetCategoriesForEvent());
    // The first match in the order of the list counts, so with two spawnA things at position 3 the
    // later one is passed over.
    const auto found = std::ranges::find_if(
        things, [](const auto* kind) { return kind->HasCategory(CategoryID::spawnA) && kind->ChainPosition == 3; });
    return found == things.end() ? "" : (*found)->PrefabName;
}
UIPanel_Tip_Tiger::Data Points(const QZEventDefinition& event) {
    // One choice of lookup for both positions: a neighbour's event shows its own creatures 2 and
    // 3, another one the usual ones. The lure stays empty for a neighbour's event.
    const auto creature = event.npcEvent ? EUtils::GetNpcEventCreature : EUtils::GetCreature;
    return {Say(event.message), "icon_Token", {NameOf(creature(2)), NameOf(creature(3))}, event.npcEvent ? "" : Lure()};
}
// The texts name the first finds of any island.
std::string OfIsland(const char* term) {
    // Swaps two placeholders in the translated text for prefab names of the present island: first
    // the spawnA thing at position 4, then the creature at position 1. Translations must keep
    // these two words exactly, or the text names the wrong things.
    return Text::Replace(Text::Replace(Say(term), "EN_SP_A4", OfNeighbour("spawnA", 4)), "NPC_EN_S1",
                         OfNeighbour("creature", 1));
}
UIPanel_Tip_EventNpc::Data Island(const QZEventDefinition& event) {
    // The same finds open both rows of steps: they lead to keepsakes and points in one, and to
    // buildings in the other.
    const Names finds = Known({OfNeighbour("spawnB", 4), OfNeighbour("spawnC", 4), OfNeighbour("spawnA", 4)});
    const Names keepsakes =
        Known({OfNeighbour("character", 2), OfNeighbour("character", 3), OfNeighbour("creature", 1)});
    return {.find = OfIsland("window.event.npc.message1"),
            .build = OfIsland("window.event.npc.message2"),
            .findSteps = {{finds}, {keepsakes}, {{"icon_Token"}}},
            .buildSteps = {{finds},
                           {Known({OfNeighbour("building", 1), OfNeighbour("building", 2)})},
                           {{OfNeighbour("building", 5)}}},
            .points = Points(event)};
}

// Fog at home that waits for a neighbour's belongings.
void TellWhoIsMissing(FogGroupID group) {
    const MainFogDefinition* land = Game::InAHomeArea() ? MainFogDefinition::GetDefinition(group) : nullptr;
    // Silent unless the fog is at home, has a definition, is of the kind that takes pieces, has an
    // area on the board, and its neighbour has not come yet.
    if (!land || !IslandNeighbour::IsPieceFog(group) || !Component_FogArea::Of(group) || land->HasNeighbour()) return;
    const MatchObjectDefinition* neighbour = MatchObjectDefinition::GetDefinition(land->NPCName);
    if (!neighbour) return;
    // Both messages name the first thing of the neighbour's chain, since that is what the player
    // has to look for, while the picture shows the neighbour's own piece.
    const std::string first = NameOf(DiscoveryChain::GetFirstPosition(neighbour->ChainLocID()));
    const auto island = [](const std::string& sign, AreaLook look) {
        // The sign becomes part of the text keys: "lily" reads
        // window.navigation.islandcard.lily.title and the description beside it.
        const std::string card = "window.navigation.islandcard." + sign;
        return UIPanel_Tip_HomeNpcFog::Neighbour{Say(card + ".title"), Say(card + ".description"), std::move(look)};
    };
    UIManager::OpenUIPanel<UIPanel_Tip_HomeNpcFog>(
        {.name = neighbour->Name(),
         .missing = Say("window.main.eventnpc.message1", first, neighbour->Name()),
         .where = Say("window.main.eventnpc.message2", first),
         .piece = neighbour->PrefabName,
         .neighbours = {island("cousin", {"Cell_Sand", {"EN2_A6", "EN2_A4", "EN_Julie"}}),
                        island("lily", {"Cell_Meadow", {"EN3_A6", "EN3_A5", "EN_Lily"}})}},
        UILayer::PopupNear);
}

// What he wants lies behind something, and all he has are odds and ends: so he reads once in a turn what they are for.
void ExplainIsland() {
    constexpr const char* explained = "event_island_explained";
    const QZEventDefinition* event = QZEventManager::Here();
    if (!event || !event->npcEvent || !RunSettings::Instance().stories) return;
    const std::string turn = LiveEvent::In(event->level)->Key();
    // One key holds just the latest turn that was explained. A new turn has another key, so the
    // texts come up again and overwrite the old entry. It is written before the window opens, so a
    // second tap in the same turn does nothing.
    if (SaveUtils::GetString(explained) == turn) return;
    SaveUtils::SetString(explained, turn);
    EventHelp::Open(*event);
}

// ---- The first time on an island

// From high above to where the island begins. Nothing stands before it on the way.
void FlyDown() {
    const LevelData* area = LevelData::Current();
    const Ref<Board> board = Board::Current();
    // Runs at the end of the flight, or at once when there is none. It asks for the event again
    // instead of keeping the earlier one, because seconds have passed, and it takes off the blur
    // in either case.
    const auto tell = [] {
        UIPanel_PellimarMainPanel::Current()->SetGaussianBlur(false, 0);
        if (const QZEventDefinition* event = QZEventManager::Here()) EventHelp::Open(*event);
    };
    // Without a start view or a board there is nowhere to fly, yet the help must still be told.
    if (!area || !area->StartCameraVars || !board) return tell();
    UIPanel_PellimarMainPanel::Current()->SetGaussianBlur(true, 0);
    constexpr float high = 16, seconds = 3;
    // The flight starts over the middle of the board; the camera has to be set there first, or it
    // would set off from wherever it stood.
    CameraManager::SetPosition(Board::MapGridToWorld({float(board->Width() / 2), float(board->Height() / 2)}));
    CameraManager::Instance().MoveAndScaleCamera(area->StartCameraVars->centre, high, area->StartCameraVars->zoom,
                                                 seconds, tell);
}
void Introduce() {
    const QZEventDefinition* event = QZEventManager::Here();
    // Neighbours' events are left out here, as ExplainIsland tells of those on a tap. Playing
    // without stories silences both.
    if (!event || event->npcEvent || !event->IsLive() || !RunSettings::Instance().stories ||
        !QZEventManager::FirstLoadEveryEvent())
        return;
    const auto* guests =
        BranchDefinition::GetBranchByIndexFromBranchList(BranchDefinition::GetBranchListByLevel(event->level), 14);
    const auto chain = DiscoveryChain::GetChainListByKeyChain(guests ? guests->KeyChain : "");
    Names shown;
    for (const std::size_t i : {1, 2, 4})
        if (i + 1 < chain.size()) shown.push_back(chain[i]->PrefabName);
    if (!chain.empty()) shown.push_back(chain.back()->PrefabName);
    UIManager::OpenUIPanel<UIPanel_WeeklyEventTips>(
        {.title = Say(event->name), .chain = std::move(shown), .clouds = LookOf(*event).clouds, .flyDown = FlyDown});
}
} // namespace

void EventHelp::Open(const QZEventDefinition& event) {
    if (event.npcEvent)
        UIManager::OpenUIPanel<UIPanel_Tip_EventNpc>(Island(event), UILayer::PopupNear);
    else
        UIManager::OpenUIPanel<UIPanel_Tip_Tiger>(Points(event), UILayer::PopupNear);
}
void EventHelp::Open() {
    // For points without an event there is no lure to show, so that field keeps its default.
    UIManager::OpenUIPanel<UIPanel_Tip_Tiger>({Say("window.navigation.help.popup.title"),
                                               "icon_Token",
                                               {NameOf(EUtils::GetCreature(2)), NameOf(EUtils::GetCreature(3))}},
                                              UILayer::PopupNear);
}

void EventHelp::Install() {
    Templates::Add<UIPanel_Tip_Tiger>();
    Templates::Add<UIPanel_Tip_EventNpc>();
    Templates::Add<UIPanel_Tip_HomeNpcFog>();
    Templates::Add<UIPanel_WeeklyEventTips>();
    FogMap::OnTapped->Connect(TellWhoIsMissing);
    // Which object was tapped doesn't matter; ExplainIsland decides by the island and the turn.
    DrawnObject::OnTappedInVain->Connect([](DrawnObject&) { ExplainIsland(); });
    Moments::Enter("area entry", "live events", Introduce);
    // Once something is created in an event area, the flag that Introduce asks for is put to
    // false, so the introduction belongs to the time before that.
    DrawnObject::OnCreated->Connect([](DrawnObject&) {
        if (Game::InAnEventArea()) QZEventManager::SetFirstLoadEveryEvent(false);
    });
}
