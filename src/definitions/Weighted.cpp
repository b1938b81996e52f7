/*
 * Keeps names with weights and draws from them. Add is the one way in here, and keeps the sum in
 * step with the weights, which the draw relies on for its upper limit.
 */
#include "definitions/Weighted.h"
#include <limits>

bool WeightDefinitionList::Add(const std::string& element, int weight, bool addUp) {
    const auto known = std::ranges::find(elements, element, &Pair::Element);
    const bool isNew = known == elements.end();
    Pair& pair = isNew ? elements.emplace_back(Pair{element}) : *known;
    // A negative weight counts as 0. The sum is taken in 64 bits and then capped, so adding up
    // can't overflow: 5 and 3 more give 8.
    const std::int64_t before = pair.Weight, wanted = std::max(weight, 0) + (addUp ? before : 0);
    pair.Weight = int(std::min<std::int64_t>(wanted, INT32_MAX));
    sum += pair.Weight - before;
    return isNew;
}

void WeightDefinitionList::AddRange(const WeightDefinitionList& other) {
    for (const Pair& pair : other.elements) Add(pair.Element, pair.Weight);
}

const WeightDefinitionList::Pair* WeightDefinitionList::GetPairByName(std::string_view element) const {
    const auto found = std::ranges::find(elements, element, &Pair::Element);
    return found == elements.end() ? nullptr : &*found;
}

std::vector<std::string> WeightDefinitionList::GetTotalItem() const {
    std::vector<std::string> names;
    for (const Pair& pair : elements)
        if (pair.Weight > 0) names.push_back(pair.Element);
    return names;
}

std::string WeightDefinitionList::GetRandomElementWeighted() const {
    const float drawn = Random::Play().Range(0.f, float(sum));
    std::string last;
    float reached = 0;
    for (const Pair& pair : elements) {
        if (pair.Weight == 0) continue;
        last = pair.Element;
        // With A at 2 and B at 3, a draw of 2.5 passes A and stops at B, where 5 is reached.
        // Should rounding leave the draw above the total, the last name with a weight is returned.
        if (drawn <= (reached += float(pair.Weight))) break;
    }
    return last;
}

std::vector<std::string> WeightDefinitionList::Draw(int count) const {
    std::vector<std::string> names;
    if (sum > 0)
        for (int i = 0; i < count; ++i) names.push_back(GetRandomElementWeighted());
    return names;
}
