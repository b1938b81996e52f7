#pragma once
#include "board/MetaCell.h"

class MatchObjectDefinition;
class Picture;

enum class MatchStateID : std::int32_t {
    Idle,
    SwoopingToCell,
    JumpToCell,
    SwoopingToOffGridLocation,
    PostSwoopStillSelected,
    ReservedForMatch,
    ReservedForMatchRecheck,
    Matching,
    FlyingToUI,
    Dying,
    Death,
    Icon,
    Keyhole,
    Sorting
};

// Why an object leaves the board.
enum class DeathReasonID : std::int32_t {
    None,
    LifeTimedOut,
    HarvestedAway,
    MasterMatched,
    SlaveMatched,
    ReachedTarget,
    Tapped,
    Replaced,
    SoldOrTrashed,
    PurposeFulfilled,
    UnSummoned,
    CheatUsed,
    Sold,
    NoHPLeft,
    LootOrbExchange,
    Error,
    Clear,
    SourceCollected,
    DelayFinishTo,
    ZooPack
};

// Everything that stands on the board of a level. What kind of thing it is comes from its definition; kinds with a
// behaviour of their own derive from it in objects/.
class DrawnObject : public Component {
public:
    // Always makes something: a name that nothing answers to gives a placeholder.
    static Ref<DrawnObject> Create(const std::string& prefabName);

    // A merge was done: its leader (still readable), what went in, and what came out of it first.
    struct Merge {
        Ref<DrawnObject> leader, output;
        int inputs = 0;
    };
    inline static PerRun<Signal<const Merge&>> OnMerged;
    inline static PerRun<Signal<DrawnObject&>> OnObjectSpawn, OnObjectDestroy, OnMergeStart;

    std::uint64_t Guid() const { return guid; }
    const MatchObjectDefinition* Definition() const { return definition; }
    const MatchObjectDefinition* OriginalDefinition() const { return originalDefinition; }
    void SetDefinition(const MatchObjectDefinition* to) { definition = originalDefinition = to; }
    std::string GetPrefabName() const;
    std::string ToString() const;

    MatchStateID State() const { return state; }
    void SetMatchState(MatchStateID to);
    bool Selected() const { return selected; }
    // What it occupies, and where it is heading.
    const MetaCell& GetMetaCell() const { return metaCell; }
    const MetaCell& TargetMetaCell() const { return targetMetaCell; }

    // The root is where it is; the object below it carries hops and idle motions.
    Object& Root() const { return *root; }
    WorldPoint Position2D() const;
    void SetRootPosition(WorldPoint to);

    bool RequiresCellPlacement() const;
    bool InFog() const;
    bool Isolated() const;
    bool Dead() const;
    bool IsSwapPosition() const;
    bool CanDrag() const;

    // The hand: called by MasterObjectMover.
    bool IsInASelectableState() const;
    bool IsInADraggableState() const;
    void Select();
    void StartingDrag();
    void UpdateDragOrClickTargetCell(const MetaCell& target, bool occupyAtOnce = false);
    void OnDrag(Vec2 delta);
    bool Dragging_CanBeMovedMOM() const;
    void PlayerDroppedFromDrag();
    void Deselect();
    bool TrySwapObjectWith_OrMatchOverlap(DrawnObject& other);
    void Tapped();

    // Places: called by cells, searches and whoever puts things down.
    void OccupyMetaCell(const MetaCell& place, bool overlap = false);
    void VacateMetaCell();
    void TrySwitchToSwooping();
    void TrySwitchToJumping();
    bool IsDragSwap(const DrawnObject& other) const;

    // Merging: asked by the partner search.
    bool TryClaimForMatch(DrawnObject& requester);
    void ReleaseMatchReservation();

    virtual void DestroyDrawnObject(DeathReasonID reason);

private:
    std::uint64_t guid = 0;
    const MatchObjectDefinition* definition = nullptr;
    const MatchObjectDefinition* originalDefinition = nullptr;
    MatchStateID state = MatchStateID::Idle;
    bool selected = false;
    MetaCell metaCell, targetMetaCell;
    Ref<Object> root;
};
