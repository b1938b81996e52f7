#include "definitions/SeasonProductManager.h"
#include "definitions/BranchDefinition.h"
#include "definitions/OrderDefinition.h"
#include "foundation/Game.h"
#include "persistence/Player.h"

namespace {
constexpr int cropBranch = 2;

std::set<std::string> ChainsOfSeason() {
    std::set<std::string> chains;
    for (const std::string& crop : OrderDefinition::SeasonCrops(GetSeason()))
        if (const auto* kind = MatchObjectDefinition::GetDefinition(crop)) chains.insert(kind->locKey_Chain);
    return chains;
}
} // namespace

bool SeasonProductManager::CanUseSeasonOrder() {
    return QZUserModel::Player::Instance().curentLevel > 12;
}
bool SeasonProductManager::RulesHere() {
    return CanUseSeasonOrder() && Game::InAHomeArea();
}
bool SeasonProductManager::IsCurSeasonProduct(const MatchObjectDefinition& definition) {
    return ChainsOfSeason().contains(definition.locKey_Chain);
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
        if (const auto* kind = MatchObjectDefinition::GetDefinition(crop);
            kind && kind->DiscoveryState != DiscoveryItemStateID::Undiscovered)
            fruits.Add(crop, 1);
    const auto chains = fruits.IsNullOrEmpty() ? GetAllCurSeasonProducts() : std::vector<Chain>();
    if (!chains.empty()) {
        const Chain& first = chains.front();
        fruits.Add((first.size() > 4 ? first[4] : first.front())->PrefabName, 1);
    }
    return fruits;
}
