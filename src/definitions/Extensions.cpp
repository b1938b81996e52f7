/*
 * Tells what kind of thing a definition is from its categories and the beginning of its prefab
 * name, with no state of its own.
 */
#include "definitions/Extensions.h"
#include "definitions/CategoryID.h"

Season Extensions::GetSeason(const MatchObjectDefinition* kind) {
    constexpr const char* names[] = {"spring", "summer", "fall", "winter"};
    // The index becomes the Season, so the names must keep that order. If a thing has two seasons,
    // the earlier name wins. Without a definition the loop doesn't start.
    for (int i = 0; kind && i < 4; ++i)
        if (kind->HasCategory(names[i])) return Season(i);
    return Season::NONE;
}
bool Extensions::IsSeasonProduct(const MatchObjectDefinition* kind) {
    return kind && kind->HasChain && (kind->HasCategory(CategoryID::product) || kind->PrefabName.starts_with("PR_"));
}
bool Extensions::IsHabitat(const MatchObjectDefinition* kind) {
    return kind && kind->PrefabName.starts_with("HB_") && kind->HasCategory(CategoryID::habitat);
}
std::string Extensions::GetAnimalCategory(const MatchObjectDefinition* kind) {
    const auto& animals = MatchObjectDefinition::ZooAnimalCategoryList();
    // The thing's own order of categories decides, not that of the animal list.
    if (kind)
        for (const std::string& category : kind->Categories)
            if (Contains(animals, category)) return category;
    return {};
}
std::string Extensions::GetPrefabNameForDrawingBoard(const std::string& name) {
    return name == "gems" ? "Hard2" : name == "AM" ? "temp_AM" : name;
}
