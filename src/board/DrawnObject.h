#pragma once
#include "board/MetaCell.h"
#include "board/ObjectPart.h"
#include "motion/ObjectBody.h"

class DragMarks;
class MatchObjectDefinition;
class Sequence;
struct SaveData_DrawnObject;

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

// Everything that stands on the board of a level: where it is, how it is dragged, what it merges into. What kind of
// thing it is comes from its definition; whatever else it can do are its parts, see ObjectPart.
//
// It rests most of the time, and costs nothing then: only what is awake has its part of a frame. A change of its state
// wakes it.
class DrawnObject final : public ObjectBody {
public:
    // ---- Making. Whatever the caller does with the new thing comes before its own first frame.

    // A name that nothing answers to gives a parcel. It keeps what it stands for until that is known again.
    static Ref<DrawnObject> Create(const std::string& prefabName);

    struct FreeCell {
        std::optional<WorldPoint> near; // the middle of the screen, if not given
        std::string particles;
        bool shakeCameraVerticalImpact = false;
        bool allowLootOrb = true; // without room it goes to the balloon store
        bool forceLootOrb = false;
    };
    // None when the board has no room.
    static Ref<DrawnObject> CreateInFreeCell(const std::string& prefabName, const FreeCell& wish);
    // It appears at the point and glides to the nearest free place; without room it goes to the balloon store.
    static Ref<DrawnObject> CreateAtPointAndSwoopToFreeCell(const std::string& prefabName, WorldPoint at);
    // An order is handed out at a house. None when the board is too full.
    static Ref<DrawnObject> TryDrop_CheckFreeCells(const std::string& prefabName, const DrawnObject& npc);
    // Only to be looked at: it isn't on the board, and has no parts.
    static Ref<DrawnObject> CreateIcon_ForInWorld(const std::string& prefabName, std::optional<WorldPoint> at = {});

    // ---- Finding. Only what was initialised and stands on the board is listed.

    static Ref<DrawnObject> TryGetFromGuidMap(std::uint64_t guid);
    // The number of the next thing. It is saved, so that none is ever given again.
    inline static PerRun<std::uint64_t> s_guidCounter{[] { return std::uint64_t(1); }};
    static std::vector<Ref<DrawnObject>> GetAllDrawnObjects();
    static std::vector<Ref<DrawnObject>> GetCellObjectList();
    // All of a kind, of a category.
    static const std::vector<Ref<DrawnObject>>& GetDefObject(const MatchObjectDefinition* definition);
    static const std::vector<Ref<DrawnObject>>& GetDefObject(const std::string& prefabName);
    static const std::vector<Ref<DrawnObject>>& GetCategoryObjects(const std::string& category);
    static bool IsExists(const std::string& prefabName) { return !GetDefObject(prefabName).empty(); }
    // It stands there, or a merge that makes it has begun, or a balloon will bring it.
    static bool IsExistsOrComes(const std::string& prefabName);
    static bool IsUnique(const std::string& prefabName);
    // All that can do something: every mine, every worker.
    template <class T> static std::vector<Ref<T>> GetAllParts() {
        std::vector<Ref<T>> found;
        for (const auto& part : PartsAt(ObjectParts::Of(typeid(T)).place))
            if (part && !part->Destroyed()) found.push_back(static_cast<T*>(part.Get()));
        return found;
    }
    static void DestroyDrawnObjectListsElement(const std::string& prefabName, DeathReasonID reason);
    // One of the highest of a chain that the player can use.
    static Ref<DrawnObject> GetSceneObjTopLevelByBranchID(const std::string& chain);

    // ---- What happens to them. Facts only; whoever cares makes something of them.

    // A merge was done. Its leader is still readable.
    struct Merge {
        Ref<DrawnObject> leader;
        const MatchObjectDefinition* kind = nullptr; // of what went in
        int inputs = 0;
        std::string outputName; // of the first one, also when it found no room
        std::vector<Ref<DrawnObject>> outputs, leftovers;
        int bonus = 0; // so many of the outputs, the last ones, were given for groups of five
    };
    inline static PerRun<Signal<const Merge&>> OnMerged;
    // OnObjectSpawn: stands in the lists now, wherever it came from. OnCreated: the player got a new one, on living
    // land. OnBecomeAlive: the land below it came back to life. OnPlaced: came to rest on its place.
    // OnTapped: a tap that counts. OnTappedInVain: on one that stands on grey land.
    inline static PerRun<Signal<DrawnObject&>> OnObjectSpawn, OnCreated, OnBecomeAlive, OnObjectDestroy, OnPlaced,
        OnTapped, OnTappedInVain;

    // How merging goes: a player's merge starts by dropping onto an equal thing, and what comes out merges no further.
    struct MergeRules {
        bool requiresOverlapToInitiate = true, allowChainReactions = false;
    };
    inline static PerRun<MergeRules> Rules;
    // While the board sorts itself nothing can be taken up.
    inline static PerLevel<bool> autoSorting;
    inline static PerLevel<bool> autoMatching; // the same while merges run by themselves; nothing sets it yet

    // ---- What is saved of them

    static std::vector<SaveData_DrawnObject> GetSaveDataForAllDrawnObjects();
    // Makes a thing of its record; one that may exist only once isn't made twice.
    static void LoadFromSave_Entity(const SaveData_DrawnObject& record);
    SaveData_DrawnObject GetSaveDataObject() const;
    bool ShouldSave() const;

    // ---- Its parts

    // None if it can't do that.
    template <class T> Ref<T> Part() const {
        for (const auto& [place, part] : parts)
            if (const Ref<T> found = part.template As<T>(); found && !found->Destroyed()) return found;
        return {};
    }
    // The one that it has, or a new one.
    template <class T> T& Add() { return static_cast<T&>(AddPart(ObjectParts::Of(typeid(T)))); }

    // ---- What it is

    std::uint64_t Guid() const { return guid; }
    // The wildcard takes on the kind of what it is held over; the original one stays.
    const MatchObjectDefinition* Definition() const { return definition; }
    const MatchObjectDefinition* OriginalDefinition() const { return originalDefinition; }
    void SetDefinition(const MatchObjectDefinition* to) { definition = originalDefinition = to; }
    std::string GetPrefabName() const;
    std::string ToString() const;

    MatchStateID State() const { return state; }
    void SetMatchState(MatchStateID to);
    bool Idle() const { return state == MatchStateID::Idle; }
    bool Selected() const { return selected; }
    bool IsIcon() const { return state == MatchStateID::Icon; }
    // A parcel, which stands for what the sheets don't know now.
    bool IsTemporary() const { return !unknownName.empty(); }
    bool LoadedFromSave() const { return loadedFromSave; }
    // Set by whoever makes it: it lay on the map from the beginning, or comes with an event, and counts for no goal.
    bool createdDuringFreshMapLoad = false;
    // It grows in or shrinks away in place of another.
    bool spawnReplaceEffect = false;
    // How much a coin or a spark is worth: its own worth, if its kind has things of different ones.
    float Strength() const;
    void SetStrength(float to);
    int HP = 0; // what it can still stand, if it can be hit
    // How it came out of a merge, if it did.
    bool IsLeftoverFromMatch() const { return leftoverFromMatch; }

    bool IsCategoryProduct() const;

    // What it occupies, and where it is heading.
    const MetaCell& GetMetaCell() const { return metaCell; }
    const MetaCell& TargetMetaCell() const { return targetMetaCell; }
    void SetTargetMetaCell(const MetaCell& to) { targetMetaCell = to; }

    // It rests on its own place, and nobody holds it.
    bool IsRightMetaCell() const { return Idle() && !marks && metaCell && targetMetaCell == metaCell; }

    void SetRootPosition(WorldPoint to);
    void UpdateZ(bool forceUpdate = false);
    float GetProperZDepth() const;

    bool RequiresCellPlacement() const;
    bool InFog() const;
    bool Isolated() const;
    bool Dead() const;
    bool OnLivingLand() const { return !InFog() && !Isolated() && !Dead(); }
    // The free cells right beside it. Nothing uses it yet.
    std::vector<Ref<Cell>> GetFreeLinkCell() const { return metaCell.FindFreeCell_Recursive(); }
    bool CanRemove() const;      // by the player's shovel
    bool IsSwapPosition() const; // small enough to be pushed aside
    // Closes off the land behind it: an obstacle that can't be dragged away.
    bool IsNail() const;
    bool CanDrag() const;
    bool IsInLandToPlay() const;

    // ---- The hand: called by MasterObjectMover

    bool IsInASelectableState() const;
    bool IsInADraggableState() const;
    void Select();
    void StartingDrag();
    // The finger chose a place, or none.
    void UpdateDragOrClickTargetCell(const MetaCell& target, bool occupyAtOnce = false);
    // Whether the glide to the target follows the finger.
    void SetUserDirectedOnGridSwoop(bool on) { userDirectedOnGridSwoop = on; }
    bool Dragging_CanBeMovedMOM() const;
    void OnDrag(Vec2 delta);
    void PlayerDroppedFromDrag();
    // Over the zoo's basket, which takes it.
    void PlayerDroppedFromDrag_ByZooPack();
    void Deselect();
    // A tap on another thing while this one is selected.
    bool TrySwapObjectWith_OrMatchOverlap(DrawnObject& other);
    void Tapped();
    bool InTappableState() const;
    // What a tap does, whatever holds the player back: the first part takes it.
    void TriggerTapBehavior();
    // The player is asked before money that lies there is taken up. His setting.
    inline static PerRun<bool> IsTapConfirm;
    static void SetTapConfirm(bool on) { *IsTapConfirm = on; }

    // The first of them that eats or collects this thing; then call BeFedWith(thing) on it.
    Ref<ObjectPart> FindEater(const std::vector<Ref<DrawnObject>>& among) const;

    // ---- Places: called by cells, searches and whoever puts things down

    void OccupyMetaCell(const MetaCell& place, bool overlap = false);
    void VacateMetaCell();
    void TrySwitchToSwooping();
    void TrySwitchToJumping();
    void SwoopOffGridTo(WorldPoint to, bool userDirected = false, float ratio = 1);
    // Whether the other one may be dropped onto this one's place.
    bool IsDragSwap(const DrawnObject& other) const;
    void SetToAutoSortState(const MetaCell& anchorCellTarget);
    // Something that pushed it away took its place: to the nearest free one, or to the balloon store.
    void ForcePushHomelessObjectToNewLocationOrOrb(const MetaCell& nearCell, const DrawnObject* pushedBy);

    // The land below it turned grey, or came back to life.
    void LandChanged();
    // Grey with its land, and whatever else its parts make of it.
    void RefreshLook();

    // ---- Another in its place: a house in that of its site, a crop in that of another season

    // Whether a thing of that name exists and is as large as this one. What else is in the way is logged.
    bool IsCanReplaceWith(const std::string& name) const;
    // When it can't be done, this gives none and changes nothing.
    Ref<DrawnObject> DestroyAndReplaceWith(const std::string& name);
    // Also by a smaller one. Whoever didn't earn it gets nothing for having made it.
    Ref<DrawnObject> DestroyAndReplaceWith(const MatchObjectDefinition& kind, bool isEarned = true);

    // ---- Merging

    const std::vector<Ref<DrawnObject>>& MatchPartners() const { return matchPartners; }
    bool EnoughMatchPartners() const { return matchPartners.size() >= 2; }
    // The partner search reserves it for a merge. False when it is busy with something else.
    bool TryClaimForMatch(DrawnObject& requester);
    void ReleaseMatchReservation();
    void CheckForMatchPartners();
    void ClearMatchPartners();
    // This one leads, its partners fly to it. False without partners.
    bool TryActivateMatch();
    bool TryFindAndTriggerAnyMerges();
    // With others of its kind, wherever they stand: what a book gathers. False when fewer than two of them can come.
    bool MergeWith(const std::vector<Ref<DrawnObject>>& others);
    // What the player gets for having made a thing of this kind, by merging or building.
    void GiveCreateRewards();
    // The name of what would come of a merge with the partners found so far; empty while there are too few.
    const std::string& ComingOutput() const { return comingOutput; }

    // What comes out of so many: five give two, three give one, one or two are left over.
    struct MergeTally {
        int outputs = 0, bonus = 0, leftovers = 0; // the bonus is one of the outputs
        bool operator==(const MergeTally&) const = default;
    };
    static MergeTally TallyMergeOutputs(int inputs);

    // ---- Life

    // Runs once, before its first frame; earlier when it comes from a record.
    void MainInitialization();
    void WakeUp();
    void Sleep();
    void DestroyDrawnObject(DeathReasonID reason);
    // Without telling anybody.
    void DestroyDrawnObject_Immediate(DeathReasonID reason = DeathReasonID::None);
    DeathReasonID DeathReason() const { return deathReason; }
    // It shrinks, after a while perhaps, and then is gone; without any time in the next frame. Nobody can do anything
    // with it from now on. False when it is in the middle of something that it can't leave.
    bool TrySetToSetToDying(DeathReasonID reason, float timeToShrinkAndDie = 0.5f, float wait = 0);

    void Awake() override;
    void Start() override;
    void OnDestroy() override;

    // ---- Nothing uses these yet
    std::string OnTapAudioOverride; // how a tap on it sounds; set with its look
    // What it is sold for, in coins, and whether it may be sold now.
    int GetSellValue() const;
    void SetDynamicSellValue(int coinAmount) { dynamicSellValue = coinAmount; }
    bool IsInASellableState() const;
    bool CreatedByMatch() const { return createdByMatch; }
    inline static PerRun<Signal<DrawnObject&>> OnMergeStart; // each that goes into a merge

private:
    friend class AwakeObjects;

    // Parts. While they are asked, others may come and go.
    template <class Ask> bool AnyPart(Ask ask) const {
        for (const auto& [place, part] : parts)
            if (part && !part->Destroyed() && ask(*part)) return true;
        return false;
    }
    template <class Do> void EachPart(Do call) const {
        AnyPart([&](ObjectPart& part) {
            call(part);
            return false;
        });
    }
    template <class... About> void TellParts(void (ObjectPart::*event)(About...), About... about) const {
        EachPart([&](ObjectPart& part) { Guarded(part.name, [&] { (part.*event)(about...); }); });
    }
    ObjectPart& AddPart(const ObjectParts::Entry& entry);
    bool IsGone() const { return state == MatchStateID::Death; }
    void Leave(DeathReasonID reason);
    // Its part of a frame while it is awake, and whether it has to stay so.
    void UpdateObject();
    bool HasActiveTimers() const;

    // Lists
    void TakeNewGuid();
    void EnterGuid();
    void Register();
    void Deregister();
    static std::vector<Ref<ObjectPart>>& PartsAt(int place);

    static Ref<DrawnObject> CreateWithoutParts(const std::string& prefabName);
    void AddLook();
    void InitFromSaveData(SaveData_DrawnObject record);
    SaveData_DrawnObject LastRecord() const;
    WorldPoint PlaceToSave() const;
    bool PlaceAfterLoading();
    void UpdateSorting();
    std::string WhyNotReplaceWith(const std::string& name) const;
    static constexpr float GrowthWait = 0.45f; // until what stood there before has gone
    void GrowIn(float wait = GrowthWait, float seconds = 0.5f, Ease ease = OutQuad);

    // Dragging
    bool TryOccupyTargetCell();
    bool TryOverlapOccupyTargetCell();
    bool TryOccupyTargetMetaCellByPushingOccupants();
    void InvalidPlacementDrop();
    Ref<ObjectPart> TryFeedingTargetCell() const {
        return FindEater(targetMetaCell ? targetMetaCell.GetOccupants() : std::vector<Ref<DrawnObject>>());
    }
    bool SwapMetaCellsWith(DrawnObject& other);
    void ShowWhetherTargetIsRight();
    void RemoveHighlight();

    // Moving
    void Update_SwoopToCell();
    void SwoopToCell_ForceComplete();
    bool SwoopToCell_IsCloseEnoughToForceComplete() const;
    void Start_JumpToCell();
    void JumpToCell_ForceComplete();
    void Update_SwoopToOffGridLocation();
    void TakeTargetOnArrival();
    void ComeToRest();

    // Partners
    void CheckForMatchPartners_CellBased();
    void CheckForMatchPartners_OffGrid();
    void FindOffGridPartners();
    void AddVisualsToPotentialMatchPartners();
    void LeaveMatch();
    bool IsWildcard() const;
    std::vector<Ref<DrawnObject>> FindBoostTargets() const;
    void TakeKindOfTarget();
    void TakeKindOfPartners();
    void ClearBoostMatchsLight();

    // Merging
    void SetToMatchingState(DrawnObject& leader);
    void Update_Matching();
    void Update_Matching_CheckForFinaleReadiness();
    void Update_Matching_MatchSlaveUpdate();
    void BeDrawnIn(float distance);
    void TryChainReactionMatch();

    inline static PerRun<std::set<std::string>> mergedByFive; // chains
    static constexpr float InFrontOfAll = -1000;

    std::uint64_t guid = 0;
    const MatchObjectDefinition* definition = nullptr;
    const MatchObjectDefinition* originalDefinition = nullptr;
    std::string unknownName; // of what a parcel stands for
    MatchStateID state = MatchStateID::Idle;
    DeathReasonID deathReason = DeathReasonID::None;
    bool selected = false, awake = false, listedAsAwake = false, initialized = false, registered = false;
    bool loadedFromSave = false;
    float dynamicStrength = 0; // 0: as its kind says
    std::optional<int> dynamicSellValue;
    std::map<int, Ref<ObjectPart>> parts; // in the order in which they were entered
    // What stands in its record and no part knows: it is saved again as it came. A parcel keeps the whole record of the
    // thing that it stands for.
    std::shared_ptr<const SaveData_DrawnObject> unknownRecord;

    MetaCell metaCell, targetMetaCell, autoSortAnchorCellTarget;
    Ref<DragMarks> marks;
    int swoopAccelerate = 30;
    Ref<Sequence> jump;
    bool hasTrail = false; // of its jump
    WorldPoint offGridSwoopTarget;
    float offGridSwoopRatio = 1;
    bool userDirectedOnGridSwoop = false, userDirectedOffGridSwoop = false;

    std::vector<Ref<DrawnObject>> matchPartners, boostPartners;
    std::string comingOutput;
    Ref<DrawnObject> matchTarget; // who claimed it, then the leader of the merge, which is its own
    int mergeInputs = 0;
    bool readyToBeDestroyedOnMatchComplete = false, createdByMatch = false, leftoverFromMatch = false;
};
