// What the hand does with a thing: selecting, dragging, dropping; and what gives way to it.
#include "board/Board.h"
#include "board/CameraManager.h"
#include "board/Cell.h"
#include "board/CollectVFX.h"
#include "board/DragMarks.h"
#include "board/DrawnObject.h"
#include "board/Drops.h"
#include "board/LootOrb.h"
#include "board/MasterObjectMover.h"
#include "definitions/CategoryID.h"
#include "definitions/MatchObjectDefinition.h"
#include "foundation/Game.h"
#include "foundation/Terms.h"
#include "motion/ObjectAnim.h"
#include "motion/Pulse.h"
#include "ui/AudioManager.h"
#include "ui/GuideGate.h"
#include "ui/Toast.h"

namespace {
// The nearest one, best in line with what it is beside.
MetaCell FreePlaceNear(const MetaCell& around, const DrawnObject& object, PlaceSearch search = {}) {
    // The search is a copy, so the caller's own settings stay as they were; whatever adjacency it
    // asked for is replaced. The object must have a definition, since its size is read from there.
    search.adjacency = CellAdjacencySearchTypeID::PreferAdjacent;
    return Board::Current()->GetEmptyMetaCellNear(around, object.Definition()->WidthInTiles,
                                                  object.Definition()->HeightInTiles, search);
}
} // namespace

// ---- Selecting

bool DrawnObject::IsInASelectableState() const {
    // A missing definition doesn't forbid selecting, but it does forbid dragging. Automatic
    // sorting or matching blocks all things at once, not just those that take part.
    if (IsGone() || (definition && !definition->Selectable) || InFog() || *autoSorting || *autoMatching ||
        spawnReplaceEffect || Dead())
        return false;
    switch (state) {
    case MatchStateID::ReservedForMatch:
    case MatchStateID::Matching:
    case MatchStateID::FlyingToUI:
    case MatchStateID::Dying:
    case MatchStateID::Death:
    case MatchStateID::Icon:
        return false;
    default:
        // In the other states the parts have a veto: one that refuses is enough.
        return !AnyPart([](const ObjectPart& part) { return !part.MaySelect(); });
    }
}
bool DrawnObject::IsInADraggableState() const {
    const Ref<Cell> anchor = metaCell.Anchor();
    // Something without a cell has no anchor and can't be held by a sticky one.
    return definition && definition->Draggable && !Isolated() && !(anchor && anchor->isSticky) &&
           IsInASelectableState();
}
void DrawnObject::Select() {
    CameraManager::Instance().ClearFollowTarget();
    // Set before the early return, so an isolated thing counts as selected too, but neither wakes
    // nor makes a sound.
    selected = true;
    if (!definition || Isolated()) return;
    WakeUp();
    AudioManager::Play(AudioPlayID::SelectObject1, Position2D(), 0.4f);
}

// ---- Tapping

bool DrawnObject::InTappableState() const {
    return state != MatchStateID::FlyingToUI && state != MatchStateID::Dying && state != MatchStateID::Death &&
           !IsIcon();
}
// The checks run from the thing's own state to the rules of the guide, and the first that refuses
// ends the tap. The grab motion comes before them, so even a tap that is then refused gets a
// visible answer.
void DrawnObject::Tapped() {
    if (!definition || definition->IsCantRemove() || !InTappableState()) return;
    // Homes are land more than things, and what is ready to be taken moves already.
    const Ref<Component_CollectVFX> ready = GetObject().Get<Component_CollectVFX>();
    if (!definition->PrefabName.starts_with("HB_") && !(ready && ready->IsReady())) {
        Tween::StopTweensOn(*this);
        ObjectAnim::PlayGrabbed(*this);
    }
    // An isolated thing reports a separate event; OnTapped and the parts don't hear of the tap.
    if (Isolated()) return OnTappedInVain->Raise(*this);
    if (!GuideGate::MaySelect(*this)) return;
    if (definition->HasCategory(CategoryID::product) && !GuideGate::IsTutoring() &&
        GuideGate::IsLegal_Local(SoftGuideType::lockOrder))
        return Toast::ShowScreenFlyTip(Say("common.message.forbidden"));
    OnTapped->Raise(*this);
    // Asked a second time because a listener of OnTapped may have sent the thing away or destroyed
    // it, and then its parts must not react.
    if (InTappableState()) TriggerTapBehavior();
}
void DrawnObject::TriggerTapBehavior() {
    if (AnyPart([](ObjectPart& part) { return part.Tapped(); })) WakeUp();
}

// ---- Dragging

void DrawnObject::StartingDrag() {
    Root().SetPosition(Vec3(Position2D(), InFrontOfAll));
    // The marks also tell that a drag is under way: RemoveHighlight does nothing without them.
    // What is started from here on is undone there, so a new drag effect needs its counterpart in
    // that method.
    marks = DragMarks::Show(*this);
    Tween::MoveTo(*this, "Lift", 0.12f, RestingPosition().XY() + Vec2{0, 0.5f});
    Tween::ScaleTo(*this, "Lift", 0.12f, RestingScale() * 1.15f);
    if (definition->Matchable() || IsWildcard()) Component_LightFlash::Pulse(*this, true, 0.35f, 0.25f);
    // Kept as a member, because the same targets must lose their light when the drag ends, even if
    // a fresh search would find others.
    boostPartners = FindBoostTargets();
    for (const auto& target : boostPartners) Component_LightFlash::Set(*target, true);
    TellParts(&ObjectPart::Dragged, true);
}
bool DrawnObject::Dragging_CanBeMovedMOM() const {
    return state == MatchStateID::Idle || state == MatchStateID::SwoopingToCell ||
           state == MatchStateID::PostSwoopStillSelected;
}
void DrawnObject::OnDrag(Vec2) {
    // Things with a cell look for partners when their target changes, in
    // UpdateDragOrClickTargetCell. Those without one have no such moment, so they look on each
    // move.
    if (!RequiresCellPlacement()) CheckForMatchPartners_OffGrid();
    ShowWhetherTargetIsRight();
}
void DrawnObject::ShowWhetherTargetIsRight() {
    if (!marks || !targetMetaCell) return;
    // In a lesson it may hang over a place that it can't have, while its target stays where it was allowed.
    const Ref<Cell> below =
        GuideGate::IsTutoring() ? Board::Current()->GetForceMetaCell(Position2D(), *this).Anchor() : nullptr;
    // The lesson must allow the cell below, and on top of that one use of the target must be
    // possible: a merge, a swap or a feeding.
    const bool right = (!below || GuideGate::MayDrop(*below)) &&
                       (EnoughMatchPartners() || targetMetaCell.IsDragSwapCell(*this) || TryFeedingTargetCell());
    marks->ShowWhetherTargetIsRight(right);
}

// Sets where the thing is heading and finds its merge partners there. With occupyAtOnce it also
// takes the cells now, as pushing and swapping need; without it the cells are left for the drop.
void DrawnObject::UpdateDragOrClickTargetCell(const MetaCell& to, bool occupyAtOnce) {
    if (!to) {
        ClearMatchPartners();
        // No cell under the hand: outside a lesson the last target stays and the thing glides to
        // it. In a lesson, or if it needs no cell, the target falls back to its own place.
        if (RequiresCellPlacement() && !GuideGate::IsTutoring())
            SetMatchState(MatchStateID::SwoopingToCell);
        else
            targetMetaCell = metaCell;
        return;
    }
    // If VacateMetaCell has just emptied the target this is skipped, and TryOccupyTargetCell
    // further down takes the place instead.
    if (targetMetaCell && occupyAtOnce) OccupyMetaCell(to);
    // While the hand stays over the same target the partners found before still hold, so they are
    // neither cleared nor searched again.
    if (targetMetaCell && !occupyAtOnce && to == targetMetaCell) return;
    targetMetaCell = to;
    TakeKindOfTarget();
    ClearMatchPartners();
    SetMatchState(MatchStateID::SwoopingToCell);
    // A free place, one where it may lie over an equal thing, and one whose occupants can be
    // pushed out all lead to the partner search. For any other place the partners stay empty, so
    // no merge is announced.
    if (to.CanBeOccupiedBy(*this)) {
        if (occupyAtOnce) TryOccupyTargetCell();
    } else if (!to.CanBeOverlapOccupiedBy(*this) && !to.OccupantsCanBePushedOutAndOccupiedBy(*this))
        return;
    CheckForMatchPartners();
}

// ---- Dropping

void DrawnObject::PlayerDroppedFromDrag() {
    AudioManager::Play(AudioPlayID::ObjectRelease, Position2D());
    // A thing without a cell stays where it was let go, unless that is outside the wide bounds;
    // then it is brought back to a free place.
    if (!RequiresCellPlacement()) {
        if (!Board::Current()->InWideBounds_WorldSpace(Position2D())) Drops::SwoopDropToFreeMetaCell(*this);
    } else if (targetMetaCell)
        SetMatchState(MatchStateID::SwoopingToCell);
}

void DrawnObject::PlayerDroppedFromDrag_ByZooPack() {
    AudioManager::Play(AudioPlayID::ObjectRelease, Position2D());
    DestroyDrawnObject(DeathReasonID::ZooPack);
}

// Settles where the thing ends up, in a fixed order: release it from the mover, end the highlight,
// feed it to an eater, apply the lesson's limits, then take the target or rest. Each step that
// decides its fate returns, so the later ones can't place it again.
void DrawnObject::Deselect() {
    MasterObjectMover::Instance().DeselectIfActiveObject(*this, true);
    selected = false;
    RemoveHighlight();
    if (IsGone() || state == MatchStateID::FlyingToUI || state == MatchStateID::Dying) return;
    UpdateZ(true);
    // Before any cell is taken, since an eater stands in the target cell and the food would
    // otherwise try to push it out.
    if (const Ref<ObjectPart> eater = TryFeedingTargetCell()) return eater->BeFedWith(*this);

    // A place that the lesson forbids is exchanged for its own, so the drop turns into a return
    // home.
    if (const Ref<Cell> anchor = targetMetaCell.Anchor(); anchor && !GuideGate::MayDrop(*anchor))
        targetMetaCell = metaCell;
    // A new place is tried from the mildest way to the harshest: take it free, lie over equal
    // things for a merge, push the occupants out, and at last give up through
    // InvalidPlacementDrop.
    if (targetMetaCell && targetMetaCell != metaCell) {
        TrySwitchToSwooping(); // one that was there already arrives once more, now for good
        if (TryOccupyTargetCell()) return;
        if (targetMetaCell.CanBeOverlapOccupiedBy(*this)) {
            // Onto too few equal things: the arrival pushes them aside.
            if (EnoughMatchPartners()) OccupyMetaCell(targetMetaCell, true);
        } else if (!TryOccupyTargetMetaCellByPushingOccupants())
            InvalidPlacementDrop();
        return;
    }
    // A glide or a jump completes the drop by itself.
    if (state == MatchStateID::SwoopingToCell || state == MatchStateID::SwoopingToOffGridLocation ||
        state == MatchStateID::JumpToCell || state == MatchStateID::Sorting)
        return;
    // Other targets were dealt with above, so they can differ here only when the target is empty
    // while the thing still has cells.
    if (targetMetaCell != metaCell) return;
    if (metaCell.IsOverlapObject(*this))
        TakeTargetOnArrival();
    else
        ComeToRest();
}

void DrawnObject::RemoveHighlight() {
    // Without marks there was no drag, so there is nothing to undo and a plain tap may pass
    // through here.
    if (!marks) return;
    Scene::Instance().Destroy(marks->GetObject());
    marks = nullptr;
    Component_LightFlash::Pulse(*this, false);
    ClearBoostMatchsLight();
    FillClear();
    Tween::EaseBackToOriginalPosition(*this);
    Tween::EaseBackToOriginalScale(*this);
    TellParts(&ObjectPart::Dragged, false);
}

// ---- Taking places

void DrawnObject::OccupyMetaCell(const MetaCell& place, bool overlap) {
    if (!RequiresCellPlacement())
        return Log::Error("Trying to make object " + ToString() +
                          " occupy a cell when it isn't a cell-placeable item.");
    if (!place) return Log::Error("In OccupyMetaCell newMetaCell was null.");
    // Set even if the thing already stands there, so that an older target doesn't pull it away
    // afterwards.
    targetMetaCell = place;
    if (place.IsFullyOccupiedBy(*this, true)) return;
    // The old cells must be left while metaCell still names them; the next line overwrites it.
    VacateMetaCell();
    metaCell = targetMetaCell = place;
    if (overlap)
        place.SetOverlapOccupant(*this);
    else
        place.SetOccupant(*this);
}
void DrawnObject::VacateMetaCell() {
    if (!metaCell) return;
    // Only a target that is the place being left is dropped. One that points elsewhere survives,
    // so a thing can leave its cells on the way to a new place.
    if (targetMetaCell == metaCell) targetMetaCell = {};
    // The member is emptied before the cells are told, so whoever looks at the thing during Vacate
    // already sees it without a place.
    const MetaCell left = std::exchange(metaCell, {});
    left.Vacate(*this);
}
bool DrawnObject::TryOccupyTargetCell() {
    if (!targetMetaCell || !targetMetaCell.CanBeOccupiedBy(*this)) return false;
    // A copy is needed: OccupyMetaCell takes a reference, and VacateMetaCell may clear
    // targetMetaCell in the middle of it, which would leave an empty place to occupy.
    OccupyMetaCell(MetaCell(targetMetaCell));
    return true;
}
bool DrawnObject::TryOverlapOccupyTargetCell() {
    if (!targetMetaCell || !targetMetaCell.CanBeOverlapOccupiedBy(*this)) return false;
    OccupyMetaCell(MetaCell(targetMetaCell), true);
    return true;
}

// Tells whether this thing may give way to the other. The other only lends its definition for the
// comparison of sizes; its state isn't looked at.
bool DrawnObject::IsDragSwap(const DrawnObject& other) const {
    return definition && other.definition && definition->Draggable && !Dead() && !InFog() && !Isolated() &&
           !spawnReplaceEffect && definition->IsRepaceSize(*other.definition);
}

// Pushing goes in three rounds. Say a 2 by 2 thing lands on four small ones: all four leave their
// cells, the large one takes them, and only then does each small one look for room. If they looked
// earlier, they could be given the very cells they must clear.
bool DrawnObject::TryOccupyTargetMetaCellByPushingOccupants() {
    const MetaCell place = targetMetaCell;
    if (!place || !place.OccupantsCanBePushedOutAndOccupiedBy(*this)) return false;
    auto pushed = place.GetOccupants();
    // A large thing moved by one cell overlaps its old place and so can be among the occupants; it
    // must not push itself.
    std::erase(pushed, Ref<DrawnObject>(*this));
    for (const auto& other : pushed) other->VacateMetaCell();
    UpdateDragOrClickTargetCell(place, true);
    for (const auto& other : pushed) other->ForcePushHomelessObjectToNewLocationOrOrb(place, this);
    return true;
}

void DrawnObject::ForcePushHomelessObjectToNewLocationOrOrb(const MetaCell& nearCell, const DrawnObject* pushedBy) {
    VacateMetaCell();
    const MetaCell place = FreePlaceNear(nearCell, *this);
    // With no free place the thing lives on as a loot orb, made from it before it is destroyed.
    if (!place) {
        LootOrb::CreateFromInstance(*this);
        return DestroyDrawnObject(DeathReasonID::None);
    }
    UpdateDragOrClickTargetCell(place, true);
    // What a 2 by 2 thing pushes away jumps instead of gliding, provided it really got its new
    // place and is still on its way there.
    const bool byLargeOne = pushedBy && pushedBy->definition && pushedBy->definition->WidthInTiles == 2 &&
                            pushedBy->definition->HeightInTiles == 2;
    if (byLargeOne && metaCell == place && state == MatchStateID::SwoopingToCell)
        SetMatchState(MatchStateID::JumpToCell);
}

// The drop can't be done: beside the thing that is in the way, if that is nearer than home. What hangs over the edge of
// the land goes home, whatever it passed until there.
void DrawnObject::InvalidPlacementDrop() {
    const bool puzzle = Game::InAnEventArea_Type2_ScorePuzzle();
    // Off the land this stays null, which skips the search beside the occupant and sends the thing
    // home.
    const Ref<Cell> under = targetMetaCell.IsLand() ? Board::Current()->GetCell(targetMetaCell.Center()) : nullptr;
    if (under && !under->Fogged() && under->Occupant()) {
        const MetaCell& taken = under->Occupant()->metaCell;
        // Usually the search reaches 2 cells around the occupant and may use sticky cells. In the
        // score puzzle the radius is -1, sticky cells are left out, and whatever is found is
        // accepted without comparing it with home.
        const MetaCell beside = FreePlaceNear(
            taken, *this, {.radius = puzzle ? -1 : 2, .allowOverlapOfCenter = false, .allowStickyCells = !puzzle});
        if (beside && (puzzle || beside.IsCloserToInCellRingCount(metaCell, taken))) {
            targetMetaCell = beside;
            return SetMatchState(MatchStateID::SwoopingToCell);
        }
    }
    AudioManager::Play(AudioPlayID::InvalidPlacement, Position2D());
    if (!metaCell) return Drops::SwoopDropToFreeMetaCell(*this);
    // Held over another one it has no place of its own any more.
    if (metaCell.IsOverlapObject(*this)) return ForcePushHomelessObjectToNewLocationOrOrb(MetaCell(metaCell), nullptr);
    // It still holds its own cells, so gliding back needs no new occupation.
    targetMetaCell = metaCell;
    SetMatchState(MatchStateID::SwoopingToCell);
}

// Gives the first part that accepts this thing as food, taken out of the predicate through eater.
// The result is empty if nobody does or if this thing has no definition.
Ref<ObjectPart> DrawnObject::FindEater(const std::vector<Ref<DrawnObject>>& among) const {
    Ref<ObjectPart> eater;
    if (!definition) return eater;
    for (const auto& other : among)
        if (other != this && other->AnyPart([&](ObjectPart& part) {
                if (!part.CanBeFedWith(*this)) return false;
                eater = part;
                return true;
            }))
            break;
    return eater;
}

// ---- Swapping by two taps

bool DrawnObject::TrySwapObjectWith_OrMatchOverlap(DrawnObject& other) {
    if (&other == this) {
        Log::Error("Trying to Swap An Object with Itself in TrySwapObjectWith_OrMatchOverlap(): " + ToString());
        return false;
    }
    if (!CanDrag() || !other.CanDrag()) return false;
    // Two of a kind are tried as a merge first. With enough partners only the target is set and no
    // cells are taken, so they stay together; with too few, the partners are cleared and the two
    // change places.
    if (definition == other.definition && other.metaCell.CanBeOverlapOccupiedBy(*this)) {
        other.metaCell.FindAvailableMatchesFor_Recursive(*definition, matchPartners, *this);
        if (EnoughMatchPartners()) {
            UpdateDragOrClickTargetCell(other.metaCell);
            return true;
        }
        ClearMatchPartners();
    }
    return SwapMetaCellsWith(other);
}
bool DrawnObject::SwapMetaCellsWith(DrawnObject& other) {
    // Copies, because both members are emptied by the next two calls and are needed again if the
    // swap fails.
    const MetaCell mine = metaCell, theirs = other.metaCell;
    VacateMetaCell();
    other.VacateMetaCell();
    // Searched with both gone from the board, so cells they held count as free. If this one
    // doesn't fit there, both return to their old cells and the swap reports false.
    const MetaCell there = FreePlaceNear(theirs, *this, {.radius = 0});
    if (!there) {
        OccupyMetaCell(mine);
        other.OccupyMetaCell(theirs);
        return false;
    }
    UpdateDragOrClickTargetCell(there, true);
    // The other one only has to land near the old place. If there is no room it becomes an orb,
    // and the swap still counts as done.
    other.ForcePushHomelessObjectToNewLocationOrOrb(mine, nullptr);
    return true;
}
