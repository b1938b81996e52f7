/*
 * Swaps young crops for those of the current season, and lists what the season grows. The season's
 * crop names come from OrderDefinition and are reduced to their chains. A swap looks up the
 * partner of the crop's chain, which is kept in the player's prefs, and takes the thing at the
 * same position in it. The lists go through the crop branch instead and are empty outside a home
 * area; the fruits fall back on them while the player knows no crop of the season.
 */
#include "definitions/SeasonProductManager.h"
#include "definitions/BranchDefinition.h"
#include "definitions/DiscoveryChain.h"
#include "definitions/Extensions.h"
#include "definitions/OrderDefinition.h"
#include "foundation/Game.h"
#include "foundation/RandomUtil.h"
#include "persistence/Player.h"
#include "persistence/Prefs.h"

namespace {
constexpr int cropBranch = 2;

std::set<std::string> ChainsOfSeason() {
    // A set, so that a chain counts once however many crops lead to it. Names without a definition
    // are skipped.
    std::set<std::string> chains;
    for (const std::string& crop : OrderDefinition::SeasonCrops(GetSeason()))
        if (const auto* kind = MatchObjectDefinition::GetDefinition(crop)) chains.insert(kind->locKey_Chain);
    return chains;
}

// A chain that grows in place of another one: one that the player doesn't know yet, else a known one, and each as often
// as the others.
std::string ChooseChain(std::vector<std::string> taken) {
    // Each pass strikes every season chain off the list of taken ones once, and only a chain that
    // isn't struck off can be chosen. With known chains A and B and A taken, the first pass leaves
    // only B. With both taken, the first pass chooses none and the second draws between them. An
    // undiscovered chain is returned as soon as it is met, before any draw.
    for (std::vector<std::string> known; known.empty();) {
        const std::size_t before = taken.size();
        for (const std::string& crop : OrderDefinition::SeasonCrops(GetSeason())) {
            const auto* kind = MatchObjectDefinition::GetDefinition(crop);
            if (!kind) continue;
            if (const auto once = std::ranges::find(taken, kind->locKey_Chain); once != taken.end())
                taken.erase(once);
            else if (!kind->IsDiscovered())
                return kind->locKey_Chain;
            else
                known.push_back(kind->locKey_Chain);
        }
        if (!known.empty()) return RandomUtil::RandomElement(known);
        // A pass that neither struck off nor found anything would repeat forever. Otherwise the
        // list shrinks with each further pass, so the loop ends.
        if (taken.size() == before) break; // nothing grows in this season
    }
    return {};
}
// Kept, so that what was sown together is replaced by equal things. Of a season that is over nothing counts.
std::string PartnerOf(const std::string& chain) {
    constexpr const char* key = "key_seasonChange";
    Json partners = PlayerDataPrefs::Instance().GetCustomObject(key);
    const std::set<std::string> inSeason = ChainsOfSeason();
    Json valid = Json::Object();
    std::vector<std::string> taken;
    // Only partners whose new chain belongs to the present season are carried over. They also
    // count as taken, which spreads further choices over the other chains.
    for (const auto& [from, to] : partners.Members())
        if (inSeason.contains(to.ToText())) {
            valid.Set(from, to);
            taken.push_back(to.ToText());
        }
    if (const Json* known = valid.Find(chain)) return known->ToText();
    const std::string chosen = ChooseChain(taken);
    // The store is written only when a partner was chosen. Until then outdated entries stay in it,
    // but the filter above passes over them each time.
    if (!chosen.empty()) {
        valid.Set(chain, chosen);
        PlayerDataPrefs::Instance().SetCustomObject(key, valid);
    }
    return chosen;
}
} // namespace

bool SeasonProductManager::CanUseSeasonOrder() {
    return PlayerLevel() >= FirstLevel;
}
bool SeasonProductManager::RulesHere() {
    return CanUseSeasonOrder() && Game::InAHomeArea();
}
bool SeasonProductManager::IsCurSeasonProduct(const MatchObjectDefinition& definition) {
    return ChainsOfSeason().contains(definition.locKey_Chain);
}
std::string SeasonProductManager::FindCurSeasonChangePrefabName(const std::string& prefabName) {
    const MatchObjectDefinition* kind = MatchObjectDefinition::GetDefinition(prefabName);
    // These tests come before PartnerOf, because that call may choose a partner and save it.
    // Positions above 3 stay as they are, and so does what already belongs to the season.
    if (!kind || !RulesHere() || !Extensions::IsSeasonProduct(kind) || kind->ChainPosition > 3 ||
        IsCurSeasonProduct(*kind))
        return prefabName;
    const auto* there = DiscoveryChain::Find(PartnerOf(kind->locKey_Chain));
    // The partner chain may be shorter: position 3 has no match in a chain of 2, and the thing
    // keeps its own name.
    const auto* grown = there && kind->ChainPosition <= there->ChainSize() ? there->At(kind->ChainPosition) : nullptr;
    return grown ? grown->PrefabName : prefabName;
}

std::vector<SeasonProductManager::Chain> SeasonProductManager::GetAllCurSeasonProducts() {
    std::vector<Chain> products;
    if (!Game::InAHomeArea()) return products;
    const std::set<std::string> inSeason = ChainsOfSeason();
    for (const auto& [branch, chains] : BranchDefinition::GetAllBranchs())
        if (branch == cropBranch)
            std::ranges::copy_if(chains, std::back_inserter(products),
                                 [&](const Chain& chain) { return inSeason.contains(chain.front()->locKey_Chain); });
    return products;
}
SeasonProductManager::Chain SeasonProductManager::GetAllCurSeasonProductFirstLevel() {
    Chain first;
    for (const Chain& chain : GetAllCurSeasonProducts()) first.push_back(chain.front());
    return first;
}

// Who knows none yet gets the first that he could grow.
WeightDefinitionList SeasonProductManager::GetCurSeasonFruits() {
    WeightDefinitionList fruits;
    for (const std::string& crop : OrderDefinition::SeasonCrops(GetSeason()))
        if (const auto* kind = MatchObjectDefinition::GetDefinition(crop); kind && kind->IsDiscovered())
            fruits.Add(crop, 1);
    const auto chains = fruits.IsNullOrEmpty() ? GetAllCurSeasonProducts() : std::vector<Chain>();
    if (!chains.empty()) {
        const Chain& first = chains.front();
        // Index 4 is the fifth of the chain; a chain of four or fewer gives its first. Away from
        // home there are no chains, and the result stays empty.
        fruits.Add((first.size() > 4 ? first[4] : first.front())->PrefabName, 1);
    }
    return fruits;
}
