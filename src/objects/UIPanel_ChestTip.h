#pragma once
#include "definitions/Weighted.h"
#include "ui/PopupUIBase.h"

class MatchObjectDefinition;

// What is inside of a chest that the player may buy or open: how many of each sort, and the chances of all that can
// come.
class UIPanel_ChestTip : public PopupUIBase {
public:
    struct Data {
        const MatchObjectDefinition* chest = nullptr;
        bool isCrate = false; // with animals for the zoo
    } data;
    static void Open(const MatchObjectDefinition& chest) { Open({&chest, false}); }
    static void ZooOpen(const MatchObjectDefinition& crate) { Open({&crate, true}); }
    void InitPanel() override;

    // One sort of what is inside, with the share of each kind.
    struct Sort {
        std::string title;
        WeightDefinitionList names;
    };
    static std::vector<Sort> SortsOf(const Data& about);
    // Per cent with two decimals, 100 together: the last one bears what rounding left. What can't come isn't there.
    struct Chance {
        std::string name, text;
        bool operator==(const Chance&) const = default;
    };
    static std::vector<Chance> ChancesOf(const WeightDefinitionList& names);

private:
    static void Open(Data data);
    std::vector<Sort> sorts;
};
