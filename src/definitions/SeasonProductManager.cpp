#include "definitions/SeasonProductManager.h"
#include "definitions/BranchDefinition.h"
#include "definitions/OrderDefinition.h"
#include "foundation/RandomUtil.h"
#include "game/Game.h"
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

std::string SeasonProductManager::TryRandomGetCurSeasonFruit() {
    std::vector<std::string> known = OrderDefinition::SeasonCrops(GetSeason());
    std::erase_if(known, [](const std::string& crop) {
        const auto* kind = MatchObjectDefinition::GetDefinition(crop);
        return !kind || kind->DiscoveryState == DiscoveryItemStateID::Undiscovered;
    });
    if (!known.empty()) return RandomUtil::RandomElement(known);
    const auto chains = GetAllCurSeasonProducts();
    return chains.empty() ? "" : (chains.front().size() > 4 ? chains.front()[4] : chains.front().front())->PrefabName;
}
