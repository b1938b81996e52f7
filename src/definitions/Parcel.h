#pragma once
#include <string>

class MatchObjectDefinition;

// What stands on the board for a thing that no sheet describes just now. The thing keeps its name and its record, and
// is itself again as soon as a sheet does.
class Parcel {
public:
    static const MatchObjectDefinition& Kind(bool isLarge = false);
    // Of a thing, or of its parcel.
    static const MatchObjectDefinition& KindOf(const std::string& prefabName);
};
