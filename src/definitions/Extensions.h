#pragma once
#include "definitions/MatchObjectDefinition.h"
#include "definitions/Season.h"

// What kind of thing a definition is. Without a definition every answer is no.
namespace Extensions {
// The season that it belongs to; NONE for most.
Season GetSeason(const MatchObjectDefinition* kind);
// A crop that may go out of season.
bool IsSeasonProduct(const MatchObjectDefinition* kind);
// "owl": the animal of the zoo that it is, or will become; else empty.
std::string GetAnimalCategory(const MatchObjectDefinition* kind);
inline bool IsAnimal(const MatchObjectDefinition* kind) {
    return !GetAnimalCategory(kind).empty();
}
// The home of a kind of animal: "HB_F".
bool IsHabitat(const MatchObjectDefinition* kind);

// ---- Nothing uses it yet
// The thing that stands for a name where a board is drawn.
std::string GetPrefabNameForDrawingBoard(const std::string& name);
} // namespace Extensions
