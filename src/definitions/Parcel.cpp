/*
 * Finds a definition to show for a name, falling back to a plain parcel when the sheets have none.
 * Callers thus get a reference in every case and need no null test.
 */
#include "definitions/Parcel.h"
#include "definitions/MatchObjectDefinition.h"

const MatchObjectDefinition& Parcel::Kind(bool isLarge) {
    // The sheet itself may be what is missing.
    static const PerRun<std::array<MatchObjectDefinition, 2>> plain{[] {
        std::array<MatchObjectDefinition, 2> both;
        both[0].PrefabName = "Temporary_Object_1x1";
        both[1].PrefabName = "Temporary_Object_2x2";
        both[1].WidthInTiles = both[1].HeightInTiles = 2;
        return both;
    }};
    // The flag is the index: false takes the 1x1 parcel, true the 2x2.
    const MatchObjectDefinition& parcel = (*plain)[isLarge];
    const MatchObjectDefinition* row = MatchObjectDefinition::GetDefinition(parcel.PrefabName);
    return row ? *row : parcel;
}
const MatchObjectDefinition& Parcel::KindOf(const std::string& prefabName) {
    const MatchObjectDefinition* kind = MatchObjectDefinition::GetDefinition(prefabName);
    return kind ? *kind : Kind();
}
