#pragma once
#include "definitions/Weighted.h"
#include "foundation/Range.h"

class MatchObjectDefinition;

// The drop draws of chests, obstacles, castles and mines: so many from a weighted list of names, then so many from the
// next. A name may be a pattern, which becomes the thing that fits to what drops it.
class Lots {
public:
    using Names = std::vector<std::string>;

    void Add(const RangeI& amount, WeightDefinitionList names) {
        if (amount.Max > 0) lots.push_back({amount, std::move(names)});
    }
    void Add(int amount, WeightDefinitionList names) { Add(RangeI(amount, amount), std::move(names)); }

    // Anew each time. What stands for nothing just now is a blank.
    Names Draw(const MatchObjectDefinition& source) const;
    // How many of each come on average: all that can come stands here.
    std::map<std::string, float> Average(const MatchObjectDefinition& source) const;

private:
    struct Lot {
        RangeI amount;
        WeightDefinitionList names;
    };
    std::vector<Lot> lots;
};
