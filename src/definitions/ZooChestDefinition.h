#pragma once
#include "definitions/Rarity.h"
#include "definitions/Table.h"
#include "foundation/Range.h"

class MatchObjectDefinition;

// A crate with young animals for the zoo: so many of each rarity. Only animals that the player has met come out, and
// those of one rarity are all of a kind.
class ZooChestDefinition {
public:
    std::string templateId;
    RangeI CommonAmount, RareAmount, LegendaryAmount;

    static void LoadData() { Table<ZooChestDefinition>::LoadData(); }
    static const ZooChestDefinition* GetDefinition(const std::string& name) {
        return Table<ZooChestDefinition>::Find(name);
    }
    static bool IsZooChest(const std::string& name) { return GetDefinition(name) != nullptr; }

    // The young of every animal that the player has met.
    static std::vector<std::string> AnimalsOf(RarityID rarity);
    // Drawn anew each time. Nothing for a thing that is no crate.
    static std::vector<std::string> OpenZooChestByTap(const MatchObjectDefinition& chest);
    // Every animal that it may give now, the common ones first.
    static std::vector<std::string> GetChestObjectChancePrefabs(const MatchObjectDefinition& chest);
    static std::vector<std::string> GetPieceAmoutReward(RarityID rarity, const RangeI& amount);

    // The crate of one kind of animal, which needs no row: its young come out, whether the player has met them or not.
    static bool IsAnimalBox(const MatchObjectDefinition& kind);
    static std::vector<std::string> OpenAnimalBox(const MatchObjectDefinition& box);

    // Nothing uses it yet: how rare a crate itself is, by the level of its kind.
    static RarityID GetRarityID(const MatchObjectDefinition& chest);

    static constexpr SheetInfo Sheet{.name = "Zoo_Box", .repeated = SheetInfo::Repeated::Replaces};
    const std::string& Key() const { return templateId; }
    void Read(const SheetRow& cell);
};
