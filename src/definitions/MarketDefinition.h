#pragma once
#include "definitions/Price.h"
#include "definitions/Table.h"

enum class TabType : std::int32_t { Coins, Supplies, Building, Magic, Event, Zoo, NpcEvent };

// How the market finds what it sells in a slot that names no thing.
enum class RandomType : std::int32_t {
    Base,
    Resources,
    BaseChestsFirst,
    BaseChestsSecond,
    BaseChestsLast,
    MainPiecesEasy,
    MainPiecesNormal,
    MainPiecesHard,
    MainPiecesUnreal,
    BasePiecesEasy1,
    BasePiecesNormal1,
    BasePiecesHard1,
    BasePiecesUnreal1,
    BasePiecesEasy2,
    BasePiecesNormal2,
    BasePiecesHard2,
    BasePiecesUnreal2,
    NPCPieces,
    NPCChests,
    Worker,
    Season,
    EventChest,
    EventCreature,
    ZooRare3,
    ZooLegendary2,
    EventChain
};

// A slot of the market: what may be sold there, for how much, to whom. What is on sale is saved by the slot's number.
class MarketDefinition {
public:
    int Id = 0;
    TabType Tab = TabType::Coins;
    std::string GameFieldType; // "Any", "Main", "Event", "Event_NPC", "Zoo"
    int UnlockLevel = 0;
    int Amount = 0, MinAmout = 0, MaxAmout = 0; // one number, or the ends of a range
    std::string Weight_Uid;                     // a thing, or a pattern
    PrefabItem Price;
    RandomType Random = RandomType::Base;
    bool IsPermanent = false;
    std::string Icon, Name, Description, Bundle;
    int Capacity = 0;

    static void LoadData() { Table<MarketDefinition>::LoadData(); }
    static const MarketDefinition* GetDefinition(int id) { return Table<MarketDefinition>::Find(id); }
    static const std::vector<const MarketDefinition*>& Markets() { return Table<MarketDefinition>::All(); }

    static constexpr SheetInfo Sheet{.name = "Market"};
    int Key() const { return Id; }
    void Read(const SheetRow& cell);
};
