#pragma once
#include "definitions/GameActionTypeID.h"
#include "definitions/RewardItem.h"
#include "definitions/Table.h"
#include "engine/Hook.h"
#include "foundation/FogGroupID.h"

class MatchObjectDefinition;

// A part of an area's fog, as its sheet has it: what opens it, what that gives, and what comes after it.
struct FogDefinition {
    std::string GoalID;
    FogGroupID FogGroup = FogGroupID::NONE;
    int Level = 0; // that the player, or the zoo, must have reached
    std::vector<RewardItem> Rewards;
    std::vector<std::string> Unlocks; // goals of the fogs that it leads to; in the zoo also animals that it waits for
    // Where the land below it begins, when that can't be reached from elsewhere.
    std::optional<std::pair<int, int>> Start;

    std::string Key() const { return NameOf(FogGroup); }
    bool HasReward() const { return !Rewards.empty(); }
    void DropReward(WorldPoint at) const;

    // Whether a part of the area that is played is still there.
    inline static const Hook<bool(FogGroupID)> IsFogged{[](FogGroupID) { return false; }};
    // Of the area that is played, where its fogs are gone.
    static std::vector<std::pair<int, int>> GetUnlockLandStartCells();

protected:
    void Read(const SheetRow& cell);
    std::string objectiveType;
};

// The fogs of home. Magic wands lift them; some lie over land that is sold.
struct MainFogDefinition : FogDefinition {
    int Count = 0;       // so many wands
    std::string NPCName; // who must live here first
    std::string Quest;   // an island drifts by with it
    void Read(const SheetRow& cell);

    static void LoadData() { Table<MainFogDefinition>::LoadData(); }
    static void AfterLoad();
    static const MainFogDefinition* GetDefinition(FogGroupID group) {
        return Table<MainFogDefinition>::Find(NameOf(group));
    }
    static const MainFogDefinition* GetDefinitionByGoalID(std::string_view id);

    GameActionTypeID GetActionTypeID() const;
    std::vector<FogGroupID> GetUnlocks() const;
    // Nothing that leads to it lies on the board any more.
    bool IsPreUnlockClear() const;
    // Whatever it takes besides wands is there.
    bool IsMainFogUnlock() const;
    // Who must live here first does; of some it is enough that the player knows them.
    bool HasNeighbour() const;
    // What is missing, for the player; empty when nothing is.
    std::string GetMainFogTouchTipContent() const;

    static constexpr SheetInfo Sheet{
        .name = "Main_Fogs",
        .repeatedText = "ERROR: Found two Match Object Definitions with the same Prefab Name! --> [",
    };
};

// The fogs of the zoo. They open with its level; the nest of an animal has one of its own, which waits for the animal.
struct ZooFogDefinition : FogDefinition {
    void Read(const SheetRow& cell) { FogDefinition::Read(cell); }

    static void LoadData() { Table<ZooFogDefinition>::LoadData(); }
    static void AfterLoad();
    static const ZooFogDefinition* GetDefinition(FogGroupID group) {
        return Table<ZooFogDefinition>::Find(NameOf(group));
    }
    static const ZooFogDefinition* GetDefinitionByGoalID(std::string_view id);

    GameActionTypeID GetActionTypeID() const;
    std::vector<FogGroupID> GetUnlocks() const;
    bool IsPreUnlockClear() const;
    bool IsZooNest() const; // "Fog_Zoo_12_1"
    // The fog beside it: of the land "Fog_Zoo_12" for its nest, and the other way round. None when there isn't one.
    const ZooFogDefinition* GetPartner() const;
    // The first animal that it waits for and that the player hasn't met.
    const MatchObjectDefinition* GetMissingAnimal() const;
    bool HasFoundAllUnlock() const { return !GetMissingAnimal(); }
    // What is missing, for the player; empty when nothing is.
    std::string GetZooFogTouchTipContent() const;
    inline static const Hook<int()> ZooLevel{[] { return 1; }};
    // Beyond this level there is no land yet.
    inline static const Hook<int()> ZooFogUnLockLimit{[] { return std::numeric_limits<int>::max(); }};

    static constexpr SheetInfo Sheet{
        .name = "Zoo_Fogs",
        .repeatedText = "ERROR: Found two Match Object Definitions with the same Prefab Name! --> [",
    };
};

// How much experience a level of the zoo takes, and what reaching it pays.
struct ZooExperienceDefinition {
    int index = 0, experience = 0, rewards_Coins = 0, rewards_Crystals = 0;
    int Key() const { return index; }
    void Read(const SheetRow& cell);
    static const ZooExperienceDefinition* GetDefinition(int level) {
        return Table<ZooExperienceDefinition>::Find(level);
    }
    static int MaxLevel();
    static constexpr SheetInfo Sheet{.name = "Zoo_Level"};
};

// ---- Nothing reads this sheet yet

// The fogs of a weekly event's or a neighbour's island, beside those that its document has. No sheet brings any yet:
// who adds one enters LoadData among the tables of game/Boot.cpp.
struct EventFogDefinition : FogDefinition {
    std::string LevelID, ObjectiveType;
    int Count = 0;
    std::string Piece; // that it waits for
    void Read(const SheetRow& cell);

    static void LoadData() { Table<EventFogDefinition>::LoadData(); }
    static void AfterLoad();
    // Of the island that is played.
    static const EventFogDefinition* GetDefinition(FogGroupID group);
    static GameActionTypeID GetActionTypeID() { return GameActionTypeID::Create; }
    std::string GetEventFogTouchTipContent() const;

    static constexpr SheetInfo Sheet{.name = "Event_Fogs", .required = false, .repeated = SheetInfo::Repeated::Stands};
    const std::string& Key() const { return LevelID; }
};
