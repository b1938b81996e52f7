#pragma once
#include "engine/Pch.h"
#include "engine/Tint.h"

class Label;

enum class RarityID : std::int32_t { NONE, Common, Uncommon, Rare, Epic, Legendary, Mythical, Premium, Event };

// How rare a kind of thing is: a name, and the colours of labels that tell it.
struct Rarity {
    RarityID Rareness;
    std::string_view nameTerm;
    Colour TextColor, TextShadowColor;

    std::string Name() const;
    // Gives a label its colours.
    void FormatRarityLabel(Label& label) const;
    auto operator<=>(const Rarity& other) const { return Rareness <=> other.Rareness; }
    bool operator==(const Rarity& other) const { return Rareness == other.Rareness; }

    // None for NONE, Premium and Event.
    static const Rarity* Find(RarityID id);
};
