#pragma once
#include "board/Cell.h"
#include "board/FogMap.h"
#include "board/MapData.h"
#include "engine/Hook.h"

class Ground;
struct SaveData_Board;
struct SaveData_DrawnObject;
struct SaveData_Level;

// How a search goes outward: to the first ring of cells that has room, or through all of them.
enum class CellProximitySearchTypeID : std::int32_t { RandomFromAll, PreferCloser };
enum class CellAdjacencySearchTypeID : std::int32_t { PreferAdjacent, AllowAll };

// Which places a search takes: GetEmptyMetaCellNear(here, 1, 1, {.radius = 2, .allowOverlapOfCenter = false}).
struct PlaceSearch {
    int radius = -1; // in rings of cells; below 0 up to the edge of the board
    bool allowOverlapOfCenter = true;
    CellProximitySearchTypeID proximity = CellProximitySearchTypeID::PreferCloser;
    CellAdjacencySearchTypeID adjacency = CellAdjacencySearchTypeID::AllowAll;
    bool allowDeadCells = false, allowOccupiedCells = false, allowStickyCells = true;
    bool onScreen = false; // only places whose lower left cell the player sees
};

// The grid of the level that is loaded: its land, the only way from world points to cells and back, and the searches
// for places where something can stand.
class Board : public Component {
public:
    static constexpr float TileW = 2.469753f, TileH = 1.4256f; // of a cell's diamond
    // Where things without a cell go when the land has none that is free.
    inline static const WorldPoint Level_Home_Spring_Position{42.035957f, -15.724881f};

    // The one that is loaded, or none.
    static Ref<Board> Current();

    // ---- Making

    // Builds the land and what lies on it, from the map and from the record that SaveData_Level::CurrentLoadedData
    // holds. Throws, with what to tell the player, when the map is broken: half a board must never be saved.
    void LoadNewBoard(MapData map);
    // Further land from another map, wherever there is no fog. Nothing uses it yet.
    void AdditivelyAddBoardLayerFromData(MapTileLayerID layer, const MapData& other);
    // What the map has on one layer of a place, during play.
    void LoadCellFromMapData(int x, int y, MapTileLayerID layer);
    // A part of the fog goes for good, and what it lies over is there at once. A large thing never stays half below it.
    void ClearFog(FogGroupID group);
    // The fog over a cell was cleared: its land is there now, and what the map has on it.
    void LoadCellDuringGameplay_Unfogged(int x, int y, bool withEntity = true);
    // The fog over a cell became thin: the same is seen below it, grey, and can't be used yet.
    void LoadCellDuringGameplay_SetIsolated(int x, int y);
    // The further cells of a large thing that the map has there: their fog has to go with that of the first one.
    std::vector<std::pair<int, int>> Fog_PreLoadCellEntity_GetDependentCellCoords(int x, int y) const;

    SaveData_Board GetSaveDataObject() const;
    // Saved things that could not be made. They go into the next record as they are.
    static const std::vector<SaveData_DrawnObject>& NotRestored();

    // ---- The grid

    int Width() const { return width; }
    int Height() const { return height; }
    Ref<Cell> GetCell(int x, int y) const;
    Ref<Cell> GetCell(WorldPoint point) const;
    // In the order in which they came.
    const std::vector<Ref<Cell>>& AllCells() const { return allCells; }
    // alsoNull: a missing or fogged cell counts as outside too.
    bool InBounds(int x, int y, bool alsoNull = false) const;
    bool InBounds(WorldPoint point, bool alsoNull = false) const;

    static GridPoint MapWorldToGrid(WorldPoint point);
    static WorldPoint MapGridToWorld(GridPoint point);

    // The footprint of that size whose middle is nearest to the point; moved onto the board, and to the nearest land.
    MetaCell GetMetaCell_CenteredOn(WorldPoint point, int width, int height) const;
    // The one that a thing is held over: it may reach beyond the board and over water.
    MetaCell GetForceMetaCell(WorldPoint point, int width, int height) const;
    MetaCell GetForceMetaCell(WorldPoint point, const DrawnObject& object) const;

    // The box around the whole board, and the one in which things without a cell may stand.
    const Bounds& GetBounds() const { return bounds; }
    // Whether the map has land there, under fog too.
    bool IsGround(int x, int y) const;
    bool LookForIslands(); // whether some have come
    // The name of that ground; and what the map has there from the beginning, if anything.
    std::string GroundName(int x, int y) const;
    const MatchObjectDefinition* EntityOf(int x, int y) const;
    // The point itself, or the nearest one that lies no further from land than that.
    WorldPoint NearLand(WorldPoint point, float distance) const;
    bool InWideBounds_WorldSpace(WorldPoint point) const;
    // Where no thing without a cell may stand. Nothing uses these yet.
    void AddBoardForbiddenAreas(const Bounds& area) { forbiddenAreas.push_back(area); }
    bool InBoard_ForbiddenAreas(WorldPoint point) const;
    // A small nudge along the grid, for motions. Nothing uses it yet.
    static Vec2 MapGridToWorldNoOffset(Vec2 grid);
    // The point itself, or one somewhere on the board when it lies outside.
    WorldPoint WideLevelBoundsCheck(WorldPoint point) const;

    const MapData& Map() const { return map; }
    FogMap& Fog() { return fog; }
    const FogMap& Fog() const { return fog; }
    // Whether a cell lies under mist, which counts as no land at all. Asked of the feature that has the mist.
    inline static Hook<bool(int x, int y)> IsMistLand{[](int, int) { return false; }};
    // Whether the player sees already what lies below this part of the fog, without paying for it.
    inline static Hook<bool(FogGroupID)> IsShownThin{[](FogGroupID) { return false; }};
    // Whether the land below this part of the fog is there yet: the story brings islands.
    inline static Hook<bool(FogGroupID)> HasCome{[](FogGroupID) { return true; }};
    // Whether a part of the fog lies over land that is sold, and counts for no goal.
    inline static Hook<bool(FogGroupID)> IsPremiumLand{[](FogGroupID) { return false; }};

    // ---- Room. Only living cells count, and no locked keyholes.

    bool BoardTooFullFor(int count = 1) const;
    bool BoardTooFullFor(const MatchObjectDefinition* definition) const;
    bool BoardTooFullFor(const std::string& prefabName) const;

    // Nothing uses these yet.
    bool BoardTooFullForBeingToMakeNewObjects() const { return BoardTooFullFor(6); }
    bool BoardTooFullForBeingToHarvest() const { return BoardTooFullFor(4); }

    std::vector<Ref<Cell>> LivingCells() const;
    std::vector<Ref<Cell>> EmptyLivingCells() const;
    std::vector<Ref<Cell>> DeadCells() const;
    bool HasDeadCells() const;
    // So little living land is left that it smokes.
    static constexpr int k_tilesLeftAtWhichToAddLevelDyingVFX = 5;
    bool IsDying() const { return int(LivingCells().size()) <= k_tilesLeftAtWhichToAddLevelDyingVFX; }
    void TryAddLevelDyingVFX();
    void TryRemoveLevelDyingVFX();
    // An empty one if preferred and there is one; any cell when none is living.
    Ref<Cell> GetRandomLivingCell(bool preferEmpty) const;
    WorldPoint GetRandomPointOnInternalGridJoint() const;

    // ---- Searches for places, outward from a point or a footprint. Who is equally near is drawn by lot.

    // The cell under the point, or the nearest one without fog.
    Ref<Cell> GetCellNear(WorldPoint point) const;
    std::vector<Ref<Cell>> GetCellRing(const Cell& center, int radius) const;
    Ref<Cell> GetEmptyCellNear(WorldPoint point, const PlaceSearch& search = {}) const;
    WorldPoint GetEmptyWorldPointNear(WorldPoint point, const PlaceSearch& search = {}) const;
    std::vector<MetaCell> GetMetaCellRing(const MetaCell& around, int radius, int width, int height,
                                          const PlaceSearch& search = {}) const;
    MetaCell GetEmptyMetaCellNear(const MetaCell& around, int width, int height, const PlaceSearch& search = {}) const;
    MetaCell GetEmptyMetaCellNear(WorldPoint point, int width, int height, const PlaceSearch& search = {}) const;
    // Where something new appears: beside the nearest thing of its chain and level, else of its chain, else near the
    // point. Empty when the board is full.
    MetaCell GetHollowbyEmptyMetaCellByMatchDefinition(const MatchObjectDefinition& definition, WorldPoint point) const;
    // The same where the player sees it, if there is room; a radius is for the search near the point. Nothing uses it
    // yet.
    MetaCell GetHollowbyEmptyMetaCellByMatchDefinitionInScreen(const MatchObjectDefinition& definition,
                                                               WorldPoint point, int radius = -1) const;
    // The free cells that lie farther away than the first number of columns or rows, and no farther than the second.
    std::vector<Ref<Cell>> GetCellWithinMinIndexAndMaxIndex(int x, int y, int minIndex, int maxIndex) const;

    // Equal small things are gathered, so that they can be merged by hand. Until half a second later nothing can be
    // taken up.
    void DrawnObjectAutoSort();

    // Where things of a kind stand.
    std::vector<MetaCell> GetMetaCellsWithOccupantOfType(const MatchObjectDefinition& definition) const;
    // Where things of a chain stand, if asked only those nearest to a step of it. Nothing uses it yet.
    std::vector<MetaCell> GetMetaCellsWithOccupantOfSameChainAs(const std::string& chain,
                                                                int chainIndexToBiasToward = -1,
                                                                bool allowDeadCells = false) const;

    // ---- Widgets over the things of the world: what belongs to a thing, and before that what a tap opens, arrows and
    // what a lesson shows.

    static Object& InWorldUIRoot() { return WidgetsRoot("GUI_InWorldRoot", 0); }
    static Object& InWorldNearUI() { return WidgetsRoot("GUI_InWorldNearRoot", 1); }

    // ---- Land that can be reached from where the area begins

    // Walks over the land anew; what it doesn't reach turns grey. Called whenever something goes that closed the way.
    void UpdateObstacleCells();
    // Where the walk may begin besides the map's own start: whoever opens land enters it here.
    using Seeds = std::function<std::vector<std::pair<int, int>>()>;
    inline static PerRun<std::vector<Seeds>> LandSeeds;

    // Dead land was healed, for so many points; something was pulled off it, which healed it.
    inline static PerRun<Signal<Cell&, int>> OnLandRevived;
    inline static PerRun<Signal<DrawnObject&>> OnPulledFromDeadLand;
    // The key of a locked keyhole was put there, or taken away again.
    inline static PerRun<Signal<Cell&, bool>> OnKeyPending;

    // In cells. Of those under fog some are shown through it.
    struct LandCellCountStats {
        int unlocked = 0, isolated = 0, healed = 0, fogged = 0, shown = 0;
    };
    LandCellCountStats GetLandCellCountStats() const;
    // Nothing is left to clear, or to heal either, but land that is sold.
    bool IsAllFogClear_ExcludingFoggedPremium() const;
    bool IsAllLandHealed_ExcludingFoggedPremium() const;

    void Awake() override;
    void LateUpdate() override;

    // ---- Nothing uses these yet

    // The land that is met first from outside, around the board from its upper left corner; those of it that are dead.
    std::vector<Ref<Cell>> GetOutterCellRing() const;
    std::vector<Ref<Cell>> OutterRingDeadCells() const;
    // Along a row or a column.
    Ref<Cell> GetFirstCellInLine(int x, int y, int xDelta, int yDelta) const;
    // The tufts of grass along the edges of the land.
    void ShowTufts(bool on);

private:
    friend class Cell;
    friend class MetaCell;
    // Without fog; the cells' neighbours.
    Ref<Cell> ClearCell(int x, int y) const { return fog.FoggedAt(x, y) ? nullptr : GetCell(x, y); }
    // Inside the board, and a cell on each place.
    bool IsLand(int x, int y, int width, int height) const;
    void LockInBounds(bool aroundTheLand);
    static Object& WidgetsRoot(const std::string& name, int layer);
    void LayGround();
    void CreateCell(int x, int y);
    bool ShouldLoadEntity(int x, int y, bool wasOpen) const;
    void LoadEntity(int x, int y);
    // To each cell that can be reached, from where the area begins.
    using Steps = std::unordered_map<const Cell*, int>;
    Steps WalkOverLand() const;
    // Cells and what stands on them learn whether they can still be reached. Those that can be again are returned.
    std::vector<Ref<Cell>> Isolate(const Steps& steps);
    void Revive(const std::vector<Ref<Cell>>& freed, const Steps& steps);
    void ReviveLand();
    void LetGreyLandSmoke();
    void LoadFromSave(const SaveData_Level& saved);
    int MaxCellCountToEdgeOfBoardFrom(const Cell& cell) const;
    std::vector<Ref<DrawnObject>> GetStanding(const std::function<bool(const MatchObjectDefinition&)>& kind) const;
    std::vector<Ref<DrawnObject>> GetRelatives(const MatchObjectDefinition& definition, WorldPoint point) const;

    int width = 0, height = 0;
    MapData map;
    FogMap fog;
    std::set<FogGroupID> away;                // islands that are still to come
    std::vector<std::unique_ptr<Cell>> cells; // column by column, none over water
    std::vector<Ref<Cell>> allCells;
    Bounds bounds, wideBounds;
    std::vector<Bounds> forbiddenAreas;
    std::vector<std::pair<double, Ref<Cell>>> reviving; // when each is seen to be alive again
    Ref<Ground> ground;
    bool playObjectAppearAnimsOnLoad = false, groundChanged = false, isDying = false;
    inline static PerRun<bool> hasNoTufts;
};
