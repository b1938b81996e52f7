#pragma once
#include "definitions/MatchObjectDefinition.h"
#include "definitions/Season.h"

// What kind of thing it is, asked by many. None is no kind at all.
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
} // namespace Extensions
