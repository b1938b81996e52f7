/*
 * Reads the fogs of home, zoo and islands from their sheets, enters each as a goal, and tells
 * which are open and what the player still lacks. Read fills a row, and AfterLoad passes the rows
 * of a table to GoalManager. Fogs point to each other by goal id through Unlocks; the templates
 * below follow these links forwards and backwards, for home and zoo alike. Whether a fog still
 * lies there is not stored in a row but asked of the IsFogged hook. The levels of the zoo have a
 * small table at the end.
 */
#include "definitions/FogDefinition.h"
#include "definitions/ComplexDefinition.h"
#include "definitions/DiscoveryChain.h"
#include "definitions/EconTypes.h"
#include "definitions/GoalManager.h"
#include "definitions/IslandNeighbour.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/ReadGoods.h"
#include "definitions/Rewards.h"
#include "foundation/Game.h"
#include "foundation/Terms.h"
#include "persistence/Player.h"

namespace {
// What the goal id of a nest has beyond that of its land. IsZooNest and GetPartner both depend on
// it.
constexpr std::string_view Nest = "_1";

// The objective must match as a whole. With the land "PremiumLand", both "PremiumLand" and
// "PremiumLand1" give PremiumLand, "PremiumLand3" gives PremiumLand3, and "PremiumLand5" gives the
// action passed as otherwise.
GameActionTypeID ActionOf(const std::string& objective, std::string_view land, GameActionTypeID otherwise) {
    using enum GameActionTypeID;
    constexpr std::pair<std::string_view, GameActionTypeID> sold[] = {
        {"", PremiumLand}, {"1", PremiumLand}, {"2", PremiumLand2}, {"3", PremiumLand3}, {"4", PremiumLand4}};
    for (const auto& [number, action] : sold)
        if (objective == std::string(land) + std::string(number)) return action;
    return otherwise;
}

// Goes through all rows, since the tables of home and zoo are keyed by the fog's group and not by
// its goal.
template <class Row> const Row* FindGoal(std::string_view id) {
    const auto& all = Table<Row>::All();
    const auto found = std::ranges::find(all, id, &Row::GoalID);
    return found == all.end() ? nullptr : *found;
}
template <class Row> std::vector<FogGroupID> FollowersOf(const Row& fog) {
    std::vector<FogGroupID> groups;
    // Names that are no goal of this table are left out; in the zoo these can be animals.
    for (const std::string& goal : fog.Unlocks)
        if (const Row* next = FindGoal<Row>(goal)) groups.push_back(next->FogGroup);
    return groups;
}
// The links are stored only forwards, so all rows are searched for those that lead here. Every one
// of them must be gone, not just one; a fog that nothing leads to is clear from the start.
template <class Row> bool IsWayClear(const Row& fog) {
    return std::ranges::none_of(Table<Row>::All(), [&](const Row* before) {
        return std::ranges::count(before->Unlocks, fog.GoalID) > 0 && FogDefinition::IsFogged(before->FogGroup);
    });
}
template <class Row> std::vector<std::pair<int, int>> StartsOfClearLand(const std::vector<const Row*>& rows) {
    std::vector<std::pair<int, int>> starts;
    for (const Row* row : rows)
        if (row->Start && !FogDefinition::IsFogged(row->FogGroup)) starts.push_back(*row->Start);
    return starts;
}
} // namespace

// The part that all fogs share; the derived types call it first and then read their own columns. A
// row without a goal or with an unknown group is refused, because links and lookups depend on
// both.
void FogDefinition::Read(const SheetRow& cell) {
    cell("Goal ID", GoalID);
    if (GoalID.empty()) throw BadRow("has no goal");
    const std::string group = cell.GetString("Fog Group");
    FogGroup = ToFogGroupID(group);
    if (FogGroup == FogGroupID::NONE) throw BadRow("no part of the fog is called \"" + group + "\"");
    cell("Level", Level);
    cell("Objective Type", objectiveType);
    Rewards = ReadGoods(cell.GetString("Reward"));
    cell.Names("Unlock", Unlocks);
    // Begins at -1 so that a start which was not given can be told from cell 0, 0.
    int x = -1, y = -1;
    cell.Pair("Start", x, y);
    // A row with x 3 and y 2 starts at 3, 7. If either number is negative, Start stays unset.
    if (x >= 0 && y >= 0) Start.emplace(x, y + 5); // counted from below the first rows that the land has
}
void FogDefinition::DropReward(WorldPoint at) const {
    // Before the two colons, Rewards can't mean the field, so the field can be handed to a
    // function of the same-named scope.
    if (HasReward()) Rewards::Grant(Rewards, EnumEconEarnType::FOG_UNLOCK, at);
}
// Home and zoo have a whole table each, while the islands share one, from which only the rows of
// the current level are taken.
std::vector<std::pair<int, int>> FogDefinition::GetUnlockLandStartCells() {
    if (Game::InAHomeArea()) return StartsOfClearLand(Table<MainFogDefinition>::All());
    if (Game::InAnZooArea()) return StartsOfClearLand(Table<ZooFogDefinition>::All());
    return StartsOfClearLand(Table<EventFogDefinition>::FindAll(Game::CurrentLevelID()));
}

void MainFogDefinition::Read(const SheetRow& cell) {
    FogDefinition::Read(cell);
    cell("Count", Count);
    cell("Piece", NPCName);
    cell("Quest", Quest);
}
// Runs over the finished table; the count of wands becomes the number of times that the goal must
// be completed.
void MainFogDefinition::AfterLoad() {
    for (const MainFogDefinition* fog : Table<MainFogDefinition>::All())
        GoalManager::Add({.GoalType = fog->GetActionTypeID(),
                          .LevelID = std::string(Game::LevelHomeID),
                          .LocalID = fog->GoalID,
                          .FogGroup = fog->FogGroup,
                          .TimesToComplete = fog->Count});
}
const MainFogDefinition* MainFogDefinition::GetDefinitionByGoalID(std::string_view id) {
    return FindGoal<MainFogDefinition>(id);
}
GameActionTypeID MainFogDefinition::GetActionTypeID() const {
    return ActionOf(objectiveType, "PremiumLand", GameActionTypeID::MagicWand);
}
std::vector<FogGroupID> MainFogDefinition::GetUnlocks() const {
    return FollowersOf(*this);
}
bool MainFogDefinition::IsPreUnlockClear() const {
    return IsWayClear(*this);
}
// Doesn't look at the fogs before this one; IsPreUnlockClear answers that separately.
bool MainFogDefinition::IsMainFogUnlock() const {
    return PlayerLevel() >= Level && HasNeighbour();
}
bool MainFogDefinition::HasNeighbour() const {
    if (NPCName.empty()) return true;
    const MatchObjectDefinition* neighbour = MatchObjectDefinition::GetDefinition(NPCName);
    // A name that no thing bears keeps the fog closed, unlike an empty name, which asks for
    // nobody.
    if (!neighbour) return false;
    if (ComplexDefinition::IsOnBoard(neighbour)) return true;
    // A later step of the chain counts as well. If the row names position 3, having found position
    // 5 is enough, but position 2 is not.
    const auto isKnown = [&](const MatchObjectDefinition* step) {
        return step->ChainPosition >= neighbour->ChainPosition && step->IsDiscovered();
    };
    // Some open for a neighbour who is only known, and doesn't live here.
    return IslandNeighbour::IsPieceFog(FogGroup) &&
           (isKnown(neighbour) ||
            std::ranges::any_of(DiscoveryChain::GetChainListByKeyChain(neighbour->ChainLocID()), isKnown));
}
std::string MainFogDefinition::GetMainFogTouchTipContent() const {
    const MatchObjectDefinition* neighbour = MatchObjectDefinition::GetDefinition(NPCName);
    // Comes before the level, so a player who lacks both is told about the neighbour.
    if (neighbour && !HasNeighbour()) return Say("message.error.fogHero", neighbour->Name());
    if (PlayerLevel() < Level) return Say("message.error.fogLevel", std::to_string(Level));
    return {};
}

// The first entry of Unlocks, an animal or a goal, goes along as the prefab name; it stays empty
// when the row has none.
void ZooFogDefinition::AfterLoad() {
    for (const ZooFogDefinition* fog : Table<ZooFogDefinition>::All())
        GoalManager::Add({.GoalType = fog->GetActionTypeID(),
                          .LevelID = "Level_Zoo",
                          .LocalID = fog->GoalID,
                          .FogGroup = fog->FogGroup,
                          .PrefabName = fog->Unlocks.empty() ? "" : fog->Unlocks.front()});
}
const ZooFogDefinition* ZooFogDefinition::GetDefinitionByGoalID(std::string_view id) {
    return FindGoal<ZooFogDefinition>(id);
}
GameActionTypeID ZooFogDefinition::GetActionTypeID() const {
    return ActionOf(objectiveType, "zoo_premium_land", GameActionTypeID::ZooUnLock);
}
std::vector<FogGroupID> ZooFogDefinition::GetUnlocks() const {
    return FollowersOf(*this);
}
bool ZooFogDefinition::IsPreUnlockClear() const {
    return IsWayClear(*this);
}
// Cuts the known beginning and end off and demands a whole number between them: "Fog_Zoo_12_1"
// leaves "12" and is a nest, "Fog_Zoo_x_1" is not.
bool ZooFogDefinition::IsZooNest() const {
    constexpr std::string_view land = "Fog_Zoo_";
    std::string_view number = GoalID;
    if (!number.starts_with(land)) return false;
    number.remove_prefix(land.size());
    if (!number.ends_with(Nest)) return false; // "Fog_Zoo_1" is land
    number.remove_suffix(Nest.size());
    return Text::ToWhole<unsigned>(number).has_value();
}
// Works both ways: "Fog_Zoo_12_1" loses its ending, "Fog_Zoo_12" gains it. The lookup gives none
// if no row has the resulting goal.
const ZooFogDefinition* ZooFogDefinition::GetPartner() const {
    return GetDefinitionByGoalID(IsZooNest() ? GoalID.substr(0, GoalID.size() - Nest.size())
                                             : GoalID + std::string(Nest));
}
const MatchObjectDefinition* ZooFogDefinition::GetMissingAnimal() const {
    // Goals of other fogs stand in the same list; they are passed over when no thing has that
    // name.
    for (const std::string& name : Unlocks)
        if (const auto* animal = MatchObjectDefinition::GetDefinition(name); animal && !animal->IsDiscovered())
            return animal;
    return nullptr;
}
std::string ZooFogDefinition::GetZooFogTouchTipContent() const {
    // The limit has to be checked first. With a limit of 20 and the zoo at level 18, a fog of
    // level 25 says that it is locked, while one of level 19 names the level to reach.
    if (Level > ZooFogUnLockLimit()) return Say("window.match3.lock.message");
    if (Level > ZooLevel()) return Say("message.error.fogLevel", std::to_string(Level));
    const MatchObjectDefinition* animal = GetMissingAnimal();
    return animal ? Say("message.error.fogHero", animal->Name()) : "";
}

void EventFogDefinition::Read(const SheetRow& cell) {
    FogDefinition::Read(cell);
    cell("Level ID", LevelID);
    cell("Count", Count);
    cell("Piece", Piece);
    ObjectiveType = objectiveType;
    // Rows of one level share their key, so a repeated goal must be caught here. The level must be
    // read before this. The same goal on two different levels is allowed.
    if (Contains(Table<EventFogDefinition>::FindAll(LevelID), GoalID, &EventFogDefinition::GoalID))
        throw BadRow("ERROR: Found two Match Object Definitions with the same Prefab Name! --> [" + GoalID + "]");
}
void EventFogDefinition::AfterLoad() {
    for (const EventFogDefinition* fog : Table<EventFogDefinition>::All())
        GoalManager::Add({.GoalType = GetActionTypeID(),
                          .LevelID = fog->LevelID,
                          .LocalID = fog->GoalID,
                          .FogGroup = fog->FogGroup,
                          .TimesToComplete = fog->Count});
}
// Looks only among the rows of the level that is played, so the same group may occur on several
// islands.
const EventFogDefinition* EventFogDefinition::GetDefinition(FogGroupID group) {
    const auto& fogs = Table<EventFogDefinition>::FindAll(Game::CurrentLevelID());
    const auto found = std::ranges::find(fogs, group, &EventFogDefinition::FogGroup);
    return found == fogs.end() ? nullptr : *found;
}
std::string EventFogDefinition::GetEventFogTouchTipContent() const {
    const MatchObjectDefinition* kind = MatchObjectDefinition::GetDefinition(Piece);
    // Falls back to the message without a name when the piece is unknown.
    return kind ? Say("message.error.fogHero", kind->Name()) : Say("message.error.fogHero");
}

void ZooExperienceDefinition::Read(const SheetRow& cell) {
    cell("Index", index);
    cell("ZooExperience", experience);
    cell("Rewards_Coins", rewards_Coins);
    cell("Rewards_Crystals", rewards_Crystals);
}
// The highest index, not the number of rows, so gaps and the order of the sheet don't matter; 0
// for an empty table.
int ZooExperienceDefinition::MaxLevel() {
    int highest = 0;
    for (const ZooExperienceDefinition* level : Table<ZooExperienceDefinition>::All())
        highest = std::max(highest, level->index);
    return highest;
}
