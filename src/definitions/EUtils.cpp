/*
 * Answers questions about the present state of the game with one definition, and enters the
 * answers as rules under pattern names. Many of the functions turn branch keys into chains with
 * ChainsOf, walk these in the order of the keys, and judge a chain by its last member: whether it
 * was discovered, or stands on the board. Others take a category, of a season or of a running
 * event, and let First choose by position and a test. No answer is kept here, so two calls may
 * differ as the game goes on.
 */
#include "definitions/EUtils.h"
#include "definitions/BranchDefinition.h"
#include "definitions/CategoryID.h"
#include "definitions/ComplexDefinition.h"
#include "definitions/IslandNeighbour.h"
#include "definitions/LiveEvent.h"
#include "definitions/LvDefinition.h"
#include "foundation/Game.h"

namespace {
using Definition = EUtils::Definition;
using Kind = MatchObjectDefinition;
constexpr const char* home = "Level_Home";

// The order of the list decides when several things share a position, as they can in a category
// that spans more than one chain; the test then narrows the choice.
template <class Test> Definition First(const Kind::List& list, int position, Test test) {
    const auto fits = [&](Definition kind) { return kind->ChainPosition == position && test(*kind); };
    const auto found = std::ranges::find_if(list, fits);
    return found == list.end() ? nullptr : *found;
}
Definition First(const Kind::List& list, int position) {
    return First(list, position, [](const Kind&) { return true; });
}

// Keeps the order of the keys and drops chains without members. The callers rely on that: they
// call back() on each chain without asking whether it is empty.
std::vector<Kind::List> ChainsOf(const BranchDefinition::Keys& keys) {
    std::vector<Kind::List> chains;
    for (const std::string& key : keys)
        if (auto chain = DiscoveryChain::GetChainListByKeyChain(key); !chain.empty())
            chains.push_back(std::move(chain));
    return chains;
}
// Only the last member counts. A chain whose earlier steps were found but not its end is still
// unfinished.
bool IsFinished(const Kind::List& chain) {
    return chain.back()->IsDiscovered();
}

// A chest of the family that a building belongs to.
Definition ChestOf(const Kind& building, int position) {
    // The second category is taken as the family, so a building with fewer than two has no chest
    // to offer.
    if (building.Categories.size() < 2) return nullptr;
    return First(Kind::GetDefinitionsForCategory(building.Categories[1]), position,
                 [](const Kind& kind) { return kind.HasCategory(CategoryID::chest); });
}
} // namespace

Definition EUtils::GetSceneNextUnlockBuildingDefinition(int position) {
    // Kept in a variable because the last chain is needed again after the loop.
    const auto chains = ChainsOf(BranchDefinition::GetBuildingChain(home));
    for (const Kind::List& chain : chains)
        if (!IsFinished(chain) && !chain.back()->Template.empty())
            if (const Definition chest = ChestOf(*chain.back(), position)) return chest;
    // Reached when no unfinished building has a chest at this position. The last chain then
    // supplies it, even if that one is finished.
    return chains.empty() ? nullptr : ChestOf(*chains.back().back(), position);
}

// Walks up to and including the first unfinished chain and keeps the latest match. If a finished
// chain has 5 members and the unfinished one after it has 3, position 2 gives the second of the
// unfinished chain, while position 4 falls back to the fourth of the finished one.
Definition EUtils::GetSceneTopABCDUnlockBuildingDefinition(int position) {
    Definition building = nullptr;
    for (const Kind::List& chain : ChainsOf(BranchDefinition::GetBuildingChain(home))) {
        if (const Definition here = First(chain, position)) building = here;
        // Must come after the lookup, or the unfinished building itself would never be considered.
        if (!IsFinished(chain)) break;
    }
    return building;
}

Definition EUtils::GetSceneNextCollectNpcDefinition(int position) {
    // An unfinished chain that has nothing at this position is passed over, and the next
    // unfinished one is asked.
    for (const Kind::List& chain : ChainsOf(BranchDefinition::GetNPCKeyChain(home)))
        if (!IsFinished(chain))
            if (const Definition belonging = First(chain, position)) return belonging;
    return First(DiscoveryChain::GetChainListByKeyChain("window.codex.branch.Boost_WR"), position);
}

Definition EUtils::GetSceneConfigLvResourceDefinition() {
    // Draws anew at each call, so repeated calls can give different things.
    return Kind::GetDefinition(LvDefinition::GetGoods().GetRandomElementWeighted());
}

Definition EUtils::GetBefitSeasonDefinition(int position, Season season) {
    // The order must follow the numbers of Season, which serve as the index below.
    constexpr const char* categories[] = {"spring", "summer", "fall", "winter"};
    // NONE has to be replaced before the lookup, since it has no entry among the categories.
    if (season == Season::NONE) season = GetSeason();
    return First(Kind::GetDefinitionsForCategory(categories[std::size_t(season)]), position);
}

Definition EUtils::GetRecentCollectNpcDefinition() {
    // Who is at home can't be seen from elsewhere, but whoever was met lives there.
    const auto isAtHome = [](const Kind::List& chain) {
        return Game::InAwayLevel() ? IsFinished(chain) : ComplexDefinition::IsOnBoard(chain.back());
    };
    for (const Kind::List& chain : ChainsOf(BranchDefinition::GetNPCKeyChain(home)))
        if (!isAtHome(chain)) return chain.back();
    return nullptr;
}
// Counts finished chains, not things on the board, so the number doesn't depend on the area that
// is played.
int EUtils::CountMetNeighbours() {
    return int(std::ranges::count_if(ChainsOf(BranchDefinition::GetNPCKeyChain(home)), IsFinished));
}
Definition EUtils::GetRecentEventNpcDefinition() {
    BranchDefinition::Keys keys;
    // The order of IslandNeighbours decides who is offered first.
    for (const IslandNeighbour& neighbour : IslandNeighbours) keys.push_back(neighbour.Chain());
    for (const Kind::List& chain : ChainsOf(keys))
        if (!ComplexDefinition::IsOnBoard(chain.back())) return chain.back();
    return nullptr;
}
Definition EUtils::FindMaxLevelNPC() {
    Definition npc = nullptr;
    for (const Kind::List& chain : ChainsOf(BranchDefinition::GetNPCKeyChain(home))) {
        // Set before the test, so that the last neighbour remains when none fits. Without any
        // chain the answer stays none.
        npc = chain.back();
        if (IsFinished(chain) && !ComplexDefinition::IsOnBoard(npc)) break;
    }
    return npc;
}

std::string EUtils::GetCategoriesForEvent() {
    const LiveEvent* event = LiveEvent::Of(EventTypeID::Type1_ResourceCollection);
    constexpr std::string_view start = "event_";
    // "event_fish" gives "fish"; an id that doesn't begin this way gives an empty name.
    return event && event->id.starts_with(start) ? event->id.substr(start.size()) : "";
}
std::string EUtils::GetCategoriesForNpcEvent() {
    const LiveEvent* event = LiveEvent::Of(EventTypeID::Type_NpcEvnet);
    // Takes what follows the last underscore: "npc_event_bob" gives "bob". Without an underscore
    // rfind gives npos, which wraps to 0 when 1 is added, and the whole id is taken.
    return event ? event->id.substr(event->id.rfind('_') + 1) : "";
}
Definition EUtils::GetBefitMarketDefinition(const std::string& templateId, int position) {
    // An empty template is refused because it would otherwise match things that have no template.
    return First(Kind::GetDefinitionsForCategory(GetCategoriesForEvent()), position,
                 [&](const Kind& kind) { return !templateId.empty() && kind.Template == templateId; });
}
Definition EUtils::ParseByIndexAndCategory(int position, const std::string& category) {
    return First(Kind::GetDefinitionsForCategory(category), position, [](const Kind& kind) {
        return kind.HasCategory(CategoryID::creature) && !kind.HasCategory(CategoryID::zoopack);
    });
}

// "SN_CH_Free", "SN_CH_3" and "SN_Main2" stand for the present season's things.
Definition EUtils::GetSeasonThing(const std::string& pattern, int position) {
    // The season's number becomes a letter, 0 being A. In season 2, "SN_CH_Free" becomes
    // "SN_CH_C_Free", "SN_CH_" at position 3 becomes "SN_CH3_C", and "SN_Main" at position 2
    // becomes "SN_C2". The first kind takes no notice of the position.
    const int season = int(GetSeason());
    const std::string letter(1, char('A' + season)), number = std::to_string(position);
    if (pattern == "SN_CH_Free" || pattern == "SN_CH_Rich")
        return Kind::GetDefinition(Text::Replace(pattern, "SN_CH_", "SN_CH_" + letter + "_"));
    return Kind::GetDefinition(pattern == "SN_CH_" ? "SN_CH" + number + "_" + letter : "SN_" + letter + number);
}
Definition EUtils::GetNpcEventMarket(const std::string& templateId, int position) {
    return First(Kind::GetDefinitionsForCategory(GetCategoriesForNpcEvent()), position,
                 [&](const Kind& kind) { return kind.Template == templateId; });
}

void EUtils::Install() {
    using Complex = ComplexDefinition;
    Complex::SetRule("config_object_CH", GetSceneNextUnlockBuildingDefinition);
    Complex::SetRule("building", GetSceneTopABCDUnlockBuildingDefinition);
    Complex::SetRule("character", GetSceneNextCollectNpcDefinition);
    // Wrapped because a rule is called with a position, which this choice has no use for.
    Complex::SetRule("config_lv_resource", [](int) { return GetSceneConfigLvResourceDefinition(); });
    Complex::SetRule("Seasonal_A", [](int position) { return GetBefitSeasonDefinition(position); });
    Complex::SetRule("EChest_A", [](int position) { return GetBefitMarketDefinition("E_CH_A", position); });
    Complex::SetRule("EChest_B", [](int position) { return GetBefitMarketDefinition("E_CH_B", position); });
    Complex::SetRule("E_creature", GetCreature);
    Complex::SetRule("N_creature", GetNpcEventCreature);
    // The name is captured by value: the rule outlives the loop's variable, and a reference would
    // dangle.
    for (const std::string pattern : {"SN_CH_Free", "SN_CH_Rich", "SN_CH_", "SN_Main"})
        Complex::SetRule(pattern, [pattern](int position) { return GetSeasonThing(pattern, position); });
    for (const std::string spawn : {"Spawn_A", "Spawn_B", "Spawn_C"})
        Complex::SetRule("NPC_" + spawn, [spawn](int position) { return GetNpcEventMarket(spawn, position); });
}
