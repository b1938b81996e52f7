/*
 * Keeps the one fixed table of rarities and hands out pointers into it, which therefore stay valid
 * for the whole run. A label takes both of its colours from the entry that it is given.
 */
#include "definitions/Rarity.h"
#include "engine/widgets/Views.h"
#include "foundation/Terms.h"

namespace {
constexpr Colour light{0.863f, 0.863f, 0.863f, 0.557f}, dark{0, 0, 0, 0.554f};
constexpr Rarity rarities[] = {
    {RarityID::Common, "Script/Rarity_Common", {0.804f, 0.784f, 0.749f, 1}, dark},
    {RarityID::Uncommon, "Script/Rarity_Uncommon", {0.2823f, 0.6863f, 0.0235f, 1}, dark},
    {RarityID::Rare, "Script/Rarity_Rare", {0.0901f, 0.4313f, 1, 1}, light},
    {RarityID::Epic, "Script/Rarity_Epic", {0.6627f, 0.0156f, 1, 1}, dark},
    {RarityID::Legendary, "Script/Rarity_Legendary", {1, 0.3882f, 0.0901f, 1}, dark},
    {RarityID::Mythical, "Script/Rarity_Mythical", {1, 0, 0.3137f, 1}, dark},
};
} // namespace

std::string Rarity::Name() const {
    return Say(nameTerm);
}

void Rarity::FormatRarityLabel(Label& label) const {
    TextStyle& style = label.caption.style;
    style.colour = TextColor;
    style.rim = TextShadowColor;
    // Raises a thin rim and leaves a wide one: 1 becomes 2, 3 stays 3.
    style.rimWidth = std::max(style.rimWidth, 2.f);
}

const Rarity* Rarity::Find(RarityID id) {
    const auto found = std::ranges::find(rarities, id, &Rarity::Rareness);
    // The end of the table is no entry, so it must not leave here as a pointer.
    return found == std::end(rarities) ? nullptr : found;
}
