/*
 * Turns weighted lists of names into things, either by a real draw or as expected amounts. Both
 * ways resolve a name through MeantBy, so the forecast spreads over the same candidates that a
 * draw picks from.
 */
#include "definitions/Lots.h"
#include "definitions/ComplexDefinition.h"
#include "foundation/RandomUtil.h"

namespace {
// The things of which one is meant. "Match_prop_1" and its kin are blanks.
Lots::Names MeantBy(const std::string& name, const MatchObjectDefinition& source) {
    if (name.starts_with("Match_prop_")) return {};
    Lots::Names things = ComplexDefinition::TryGetParsePrefabNameList(name);
    if (things.empty())
        things.push_back(ComplexDefinition::InSeason(ComplexDefinition::TryGetParsePrefabName(name, &source)));
    // An empty name left in the list would take a share of the draw and of the average.
    std::erase(things, "");
    return things;
}
} // namespace

Lots::Names Lots::Draw(const MatchObjectDefinition& source) const {
    Names drawn;
    for (const Lot& lot : lots)
        for (const std::string& name : lot.names.Draw(lot.amount.Random()))
            if (std::string thing = RandomUtil::RandomElement(MeantBy(name, source)); !thing.empty())
                drawn.push_back(std::move(thing));
    return drawn;
}

std::map<std::string, float> Lots::Average(const MatchObjectDefinition& source) const {
    std::map<std::string, float> average;
    for (const Lot& lot : lots)
        for (const auto& [name, weight] : lot.names.Elements()) {
            // An entry without weight gets no things, so nothing is divided for it. An amount
            // averaging 3, a weight of 1 in 4 and two things give each 3 * 1 / 4 / 2 = 0.375.
            const Names things = weight > 0 ? MeantBy(name, source) : Names();
            for (const std::string& thing : things)
                average[thing] +=
                    lot.amount.Midpoint() * float(weight) / lot.names.GetSumOfWeights() / float(things.size());
        }
    return average;
}
