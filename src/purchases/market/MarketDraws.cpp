/*
 * Finds a random thing for a market slot by the slot's random type. Animals are drawn straight
 * from the definitions; for other types Choose first sets up a stock of crops and four chains,
 * once per object. Crops are taken out of that stock as they are drawn, while chains stay whole
 * and are narrowed to the steps that the slot allows. All draws for one filling should therefore
 * go through the same object, or its slots would offer different chains.
 */
#include "purchases/market/MarketDraws.h"
#include "definitions/CategoryID.h"
#include "definitions/DiscoveryChain.h"
#include "definitions/Extensions.h"
#include "definitions/Rarity.h"
#include "foundation/RandomUtil.h"

namespace {
using Kind = MatchObjectDefinition;
using Kinds = Kind::List;
using enum RandomType;

// Which steps of a chain a slot offers.
struct Steps {
    RandomType type;
    // Index into MarketDraws::chains, in the order in which Choose fills them.
    std::size_t chain;
    // Both ends are included and are compared with ChainPosition.
    int from, to;
};
constexpr Steps allSteps[] = {
    {BaseChestsFirst, 0, 1, 1},   {BaseChestsSecond, 0, 2, 2}, {BaseChestsLast, 0, 3, 3},    {MainPiecesEasy, 1, 1, 2},
    {MainPiecesNormal, 1, 3, 4},  {MainPiecesHard, 1, 5, 5},   {MainPiecesUnreal, 1, 6, 6},  {BasePiecesEasy1, 2, 1, 2},
    {BasePiecesNormal1, 2, 3, 4}, {BasePiecesHard1, 2, 5, 5},  {BasePiecesUnreal1, 2, 6, 6}, {BasePiecesEasy2, 3, 1, 2},
    {BasePiecesNormal2, 3, 3, 4}, {BasePiecesHard2, 3, 5, 5},  {BasePiecesUnreal2, 3, 6, 6},
};
constexpr std::string_view buildings[] = {"wood",       "stone",    "wagon",      "coral",      "moon",
                                          "magicwood",  "flower",   "circus",     "lighthouse", "waterlily",
                                          "applehouse", "carriage", "observatory"};

bool IsChainMet(const Kind& kind) {
    return kind.HasChain && DiscoveryChain::IsDiscoveredBreed(kind.locKey_Chain);
}
bool IsForSale(const Kind& kind) {
    // Only the second category decides; the size is checked first, as a thing may have fewer.
    return kind.Categories.size() > 1 && Contains(buildings, kind.Categories[1]);
}
template <class Test> Kinds Of(const char* category, Test test) {
    Kinds found;
    for (const Kind* kind : Kind::GetDefinitionsForCategory(category))
        if (Extensions::GetSeason(kind) == Season::NONE && test(*kind)) found.push_back(kind);
    return found;
}
// All of one chain, which is that of a thing that fits; nothing when none does.
template <class Test> Kinds ChainOf(const char* category, Test test) {
    // Chance picks a thing and not a chain, so a chain with more fitting things is likelier to
    // come.
    const Kind* chosen = RandomUtil::RandomElement(Of(category, test));
    if (!chosen) return {};
    // The test isn't applied again: the other steps of the chain come along even if they would
    // fail it.
    return Of(category, [&](const Kind& kind) { return kind.HasChain && kind.locKey_Chain == chosen->locKey_Chain; });
}
const Kind* DrawAnimal(RarityID rarity, int step) {
    return RandomUtil::RandomElement(Of("zoopack", [&](const Kind& kind) {
        return kind.HasCategory(CategoryID::creature) && Extensions::IsAnimal(&kind) && kind.Rarity &&
               kind.Rarity->Rareness == rarity && kind.ChainPosition == step && IsChainMet(kind);
    }));
}
} // namespace

void MarketDraws::Choose() {
    // The flag is set on the first call, and later calls leave the stock as it is.
    if (std::exchange(isChosen, true)) return;
    // Both lists start out the same but are emptied separately.
    crops.fill(Of("product", [](const Kind& kind) { return kind.ChainPosition == 5 && kind.IsDiscovered(); }));
    chains[0] = ChainOf("chest", [](const Kind& kind) {
        return kind.IsChest() && kind.ExchangePrice && kind.PrefabName.find("EN") == std::string::npos &&
               IsChainMet(kind) && kind.Template != "E_CH_A" && kind.Template != "E_CH_B";
    });
    // One undiscovered piece is enough to bring in the whole chain. Once all are discovered the
    // chain is empty, and its slots get nothing.
    chains[1] = ChainOf("building", [](const Kind& kind) {
        return kind.Template == "MK_A" && IsForSale(kind) && !kind.IsDiscovered() && IsChainMet(kind);
    });
    // The order matters: chain 2 is still empty while it is being chosen, and so excludes nothing,
    // but it is filled when chain 3 has to differ from it. Looking at the front is enough, as a
    // list holds a single chain.
    for (const std::size_t other : {2, 3})
        chains[other] = ChainOf("building", [&](const Kind& kind) {
            const auto isTaken = [&](const Kinds& chain) {
                return !chain.empty() && chain.front()->locKey_Chain == kind.locKey_Chain;
            };
            return IsForSale(kind) && IsChainMet(kind) && !isTaken(chains[1]) && !isTaken(chains[2]);
        });
}

MarketDraws::Definition MarketDraws::Draw(const MarketDefinition& slot) {
    if (slot.Random == ZooRare3) return DrawAnimal(RarityID::Rare, 3);
    if (slot.Random == ZooLegendary2) return DrawAnimal(RarityID::Legendary, 2);
    Choose();
    constexpr int cheap = 75;
    // A price of 75 gives index 0, any other index 1. Removing the crop keeps it from coming twice
    // out of the same list.
    if (slot.Random == Resources) return RandomUtil::RemoveRandomElement(crops[slot.Price.num != cheap]);
    const auto steps = std::ranges::find(allSteps, slot.Random, &Steps::type);
    if (steps == std::end(allSteps)) return nullptr;
    // A copy, so that the chain keeps its other steps for later slots. MainPiecesNormal, for
    // example, leaves only steps 3 and 4 in it.
    Kinds fitting = chains[steps->chain];
    std::erase_if(fitting, [&](const Kind* kind) {
        return kind->ChainPosition < steps->from || kind->ChainPosition > steps->to;
    });
    return RandomUtil::RandomElement(fitting);
}

std::string MarketDraws::GetAidName(RandomType type) {
    // Relies on the order of the enum: what lies outside these two ends gives an empty name.
    if (type < BaseChestsFirst || type > MainPiecesUnreal) return {};
    MarketDefinition slot;
    slot.Random = type;
    // A new object for each call, so its chains are chosen afresh and have nothing to do with what
    // the market has in stock.
    const Kind* drawn = MarketDraws().Draw(slot);
    return drawn ? drawn->PrefabName : "";
}
