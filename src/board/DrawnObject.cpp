/*
 * Tells what a thing on the board is, where it stands and how it looks, and carries it from its
 * start to its removal. MainInitialization gives it a number and a place, enters it in the lists
 * and only then raises the signals. SetMatchState wakes it, and UpdateObject then lets its parts
 * act and hands the frame to the glide, the merge or the sorting that its state asks for, until it
 * can sleep again. Both ways of destroying it end in Leave, which lets go of its cells, partners
 * and lists before its scene object goes. Death is final: SetMatchState ignores whatever comes
 * after it.
 */
#include "board/DrawnObject.h"
#include "board/AwakeObjects.h"
#include "board/Board.h"
#include "board/Cell.h"
#include "board/LootOrb.h"
#include "board/MasterObjectMover.h"
#include "definitions/CategoryID.h"
#include "definitions/Extensions.h"
#include "definitions/MatchObjectDefinition.h"
#include "engine/Time.h"
#include "foundation/Game.h"
#include "motion/Effects.h"
#include "motion/Tween.h"

namespace {
// It merges, goes, or is a picture alone: nothing else can be done with it.
bool IsSpokenFor(MatchStateID state) {
    using enum MatchStateID;
    return state == ReservedForMatch || state == Matching || state == Dying || state == Death || state == Icon;
}
} // namespace

// ---- What it is

std::string DrawnObject::GetPrefabName() const {
    // The original definition, not the current one: a wildcard that has taken on another kind
    // still gives its own name.
    return IsTemporary() ? unknownName : originalDefinition->PrefabName;
}
std::string DrawnObject::ToString() const {
    return GetPrefabName() + " [" + std::to_string(guid) + "]";
}
bool DrawnObject::RequiresCellPlacement() const {
    return originalDefinition->RequiresCellPlacement;
}
bool DrawnObject::InFog() const {
    // Only the anchor cell is asked. Without cells it counts as not in fog.
    const Ref<Cell> anchor = metaCell.Anchor();
    return anchor && anchor->Fogged();
}
bool DrawnObject::Isolated() const {
    return metaCell.HasAnyIsolated();
}
bool DrawnObject::Dead() const {
    // What stands on cells is judged by those cells, and so are icons and things without a board.
    // Whatever lies freely is judged by the one cell below its position, and outside the board it
    // isn't dead.
    if (RequiresCellPlacement() || IsIcon() || !Board::Current()) return metaCell.HasAnyDeadCells();
    const Ref<Cell> below = Board::Current()->GetCell(Position2D());
    return below && below->Dead();
}
bool DrawnObject::IsSwapPosition() const {
    return definition && definition->AreaInTiles() == 1;
}
bool DrawnObject::CanRemove() const {
    return definition && definition->CanRemove && !Dead() && !Isolated();
}
bool DrawnObject::CanDrag() const {
    return definition && definition->Draggable && RequiresCellPlacement() && !IsIcon() && metaCell && !InFog() &&
           !Isolated();
}
bool DrawnObject::IsInLandToPlay() const {
    return definition && state != MatchStateID::FlyingToUI && state != MatchStateID::Dying &&
           state != MatchStateID::Death && !IsIcon() && RequiresCellPlacement() && metaCell && !InFog() && !Isolated();
}

bool DrawnObject::IsCategoryProduct() const {
    return definition &&
           (definition->HasCategory(CategoryID::product) || definition->HasCategory(CategoryID::zooproduct));
}

float DrawnObject::Strength() const {
    // Zero or less means that no value of its own was set, so the kind decides.
    return dynamicStrength > 0 ? dynamicStrength : originalDefinition->Strength;
}
void DrawnObject::SetStrength(float to) {
    if (originalDefinition->UsesDynamicStrength)
        dynamicStrength = to;
    else
        Log::Error("Trying to set dynamic Strength value on an object that doesn't use dynamic strength: " +
                   ToString());
}
int DrawnObject::GetSellValue() const {
    // Unlike the strength, a value of 0 set here counts: only an unset one falls back to the kind.
    return dynamicSellValue.value_or(originalDefinition->GetSellValue(Game::InAnEventArea()));
}
bool DrawnObject::IsInASellableState() const {
    return !IsSpokenFor(state) && !Game::InAnEventArea_Type2_ScorePuzzle() && Root().ActiveInScene();
}
bool DrawnObject::IsNail() const {
    return AnyPart([](const ObjectPart& part) { return part.IsNail(); });
}

// ---- Where it is drawn

void DrawnObject::SetRootPosition(WorldPoint to) {
    // A position that isn't finite is dropped and the thing stays where it was. The depth is kept,
    // as UpdateZ alone decides on it.
    if (!std::isfinite(to.x) || !std::isfinite(to.y)) return;
    Root().SetPosition(Vec3(to, Root().Local().position.z));
}
float DrawnObject::GetProperZDepth() const {
    // A greater depth lies further back: with a ZPush of 0.5 a thing at y 3 gets 3.5 and is behind
    // one that has 3.
    return definition ? Position2D().y + definition->ZPush : 0;
}
// What stands higher up on the board is behind. What was in the hand stays in front of all until it has landed.
void DrawnObject::UpdateZ(bool forceUpdate) {
    const bool isFalling = state == MatchStateID::SwoopingToCell && Root().Local().position.z == InFrontOfAll;
    // An idle thing doesn't move, so its depth is only worked out again when forced. A glide that
    // didn't begin in the hand is sorted on its way.
    if (selected || isFalling || (!forceUpdate && Idle())) return;
    Vec3 place = Root().Local().position;
    place.z = GetProperZDepth();
    if (place != Root().Local().position) Root().SetPosition(place);
}

void DrawnObject::RefreshLook() {
    const Ref<Picture> picture = GetPicture();
    if (!picture) return;
    const bool grey =
        Dead() || std::ranges::any_of(metaCell.Cells(), [](const auto& cell) { return cell->LooksGrey(); });
    // The homes of animals have their colours everywhere: so they are seen from afar.
    picture->tint.grey = grey && !Extensions::IsHabitat(definition) ? 0.85f : 0;
    picture->tint.light = 0;
    // An entry for the average death level replaces the grey from above, for habitats too. A
    // saturation of 0.25 gives a grey of 0.75, and a brightness of 0.75 gives a light of -0.25.
    if (const auto dead = Cell::DeadLevels->find(metaCell.GetAverageDeathLevel()); dead != Cell::DeadLevels->end()) {
        picture->tint.grey = 1 - dead->second.saturation;
        picture->tint.light = dead->second.brightness - 1;
    }
    EachPart([&](const ObjectPart& part) { part.Tinge(picture->tint); });
    picture->SetEnabled(grey || !InFog()); // under fog that hides the land too
}
void DrawnObject::LandChanged() {
    RefreshLook();
    WakeUp();
    if (registered && OnLivingLand()) OnBecomeAlive->Raise(*this);
}

// ---- Life

void DrawnObject::Awake() {
    ObjectBody::Awake();
    WakeUp();
}
void DrawnObject::Start() {
    MainInitialization();
}
void DrawnObject::MainInitialization() {
    // Set before anything else is done, so a second call, or one from within, returns at once.
    if (std::exchange(initialized, true)) return;
    if (!loadedFromSave) TakeNewGuid();
    if (IsGone()) return;
    Root().SetName((IsIcon() ? "ICON: " : "") + (definition ? definition->EnglishName() : unknownName) + " [" +
                   std::to_string(guid) + "]");
    if (IsIcon()) return;
    if (!Board::Current()) return;
    // Without any free place it ends here: it is never registered and no signal tells of it.
    if (loadedFromSave && RequiresCellPlacement() && !metaCell && !PlaceAfterLoading()) return;
    // Has to come before OnObjectSpawn, whose listeners may look for it in the lists.
    Register();
    if (!RequiresCellPlacement()) RefreshLook(); // others have done so on their cells
    OnObjectSpawn->Raise(*this);
    // A listener may have destroyed it just now.
    if (IsGone()) return;
    if (IsTemporary())
        Tween::ScaleTo_Root(*this, "Temporary", 0.75f, RestingScale() * 1.15f, Tween::Loop::PingPong);
    else if (!loadedFromSave && !createdDuringFreshMapLoad && OnLivingLand())
        OnCreated->Raise(*this);
}

// Takes the place on which it was saved. Where another stands meanwhile, or where it only hung on the finger over fog,
// it takes the nearest that is free. A parcel stands in its own place or nowhere.
bool DrawnObject::PlaceAfterLoading() {
    const Board& board = *Board::Current();
    const int w = definition->WidthInTiles, h = definition->HeightInTiles;
    MetaCell place = board.GetMetaCell_CenteredOn(Position2D(), w, h);
    if (!place || place.Occupied() || place.Anchor()->Fogged())
        place = IsTemporary() ? MetaCell() : board.GetEmptyMetaCellNear(Position2D(), w, h);
    if (!place) return false;
    SetRootPosition(place.Center());
    OccupyMetaCell(place);
    return true;
}

void DrawnObject::SetMatchState(MatchStateID to) {
    if (IsGone()) return;
    state = to;
    WakeUp();
    // The jump starts within this call. UpdateObject has no case for it and merely keeps the thing
    // awake meanwhile.
    if (to == MatchStateID::JumpToCell) Start_JumpToCell();
}
void DrawnObject::WakeUp() {
    awake = true;
    // Sleep leaves this flag alone, so a thing that wakes again while it is still listed isn't
    // added twice.
    if (!std::exchange(listedAsAwake, true)) AwakeObjects::Add(*this);
}
void DrawnObject::Sleep() {
    if (!IsIcon()) UpdateZ(true);
    awake = false;
}

// Its parts come first: what one of them begins keeps it awake.
void DrawnObject::UpdateObject() {
    awake = false; // what a part begins now wakes it for the next frame
    if (!IsIcon()) TellParts(&ObjectPart::UpdateObject);
    // Keeps whether a part woke it, then marks it awake again unless a part has destroyed it. From
    // here on only Sleep ends that, so states without a case below stay awake.
    const bool isWoken = std::exchange(awake, !IsGone());
    switch (state) {
    case MatchStateID::Idle:
        UpdateZ(true);
        TryChainReactionMatch();
        // Idle is asked again because the line before may have begun a merge.
        if (Idle() && !isWoken && !HasActiveTimers()) Sleep();
        break;
    case MatchStateID::PostSwoopStillSelected:
    case MatchStateID::Icon:
        if (!HasActiveTimers()) Sleep();
        break;
    case MatchStateID::SwoopingToCell:
        return Update_SwoopToCell();
    case MatchStateID::SwoopingToOffGridLocation:
        return Update_SwoopToOffGridLocation();
    case MatchStateID::Matching:
        return Update_Matching();
    case MatchStateID::Sorting:
        return UpdateSorting();
    default:
        break;
    }
}

bool DrawnObject::HasActiveTimers() const {
    return !IsIcon() && AnyPart([](const ObjectPart& part) { return part.KeepsAwake(); });
}

void DrawnObject::SetToAutoSortState(const MetaCell& anchorCellTarget) {
    autoSortAnchorCellTarget = anchorCellTarget;
    SetMatchState(MatchStateID::Sorting);
}
void DrawnObject::UpdateSorting() {
    const Ref<Cell> goal = targetMetaCell.Anchor();
    // The way leads to the target cell. The cell given to SetToAutoSortState only has to be there.
    if (!autoSortAnchorCellTarget || !goal) return SetMatchState(MatchStateID::Idle);
    const Vec2 way = goal->Center() - Position2D();
    // It covers a share of what is left in each frame, so it slows down towards the goal. With a
    // frame of 0.1 seconds the share is 0.2, and a way of 1 leaves 0.8. The limit of 1 keeps a
    // frame longer than half a second from overshooting.
    const float share = std::min(1.f, 2 * Time::Delta());
    // Shares alone would never quite arrive, so it snaps to the middle once less than 0.02 would
    // remain.
    if (way.Length() * (1 - share) < 0.02f) {
        SetRootPosition(goal->Center());
        return SetMatchState(MatchStateID::Idle);
    }
    SetRootPosition(Position2D() + way * share);
}

bool DrawnObject::TrySetToSetToDying(DeathReasonID reason, float timeToShrinkAndDie, float wait) {
    // Dying is itself among the states that refuse, so a second call can't start another
    // countdown.
    if (IsSpokenFor(state) || state == MatchStateID::Keyhole) return false;
    deathReason = reason;
    SetMatchState(MatchStateID::Dying);
    const auto shrink = [this, timeToShrinkAndDie] {
        Tween::ScaleTo(Root(), "DieFromTimeout", timeToShrinkAndDie, {0.001f, 0.001f});
        // Counted from the start of the shrinking: with a wait of 2 and the usual 0.5 it is
        // destroyed after 2.5 seconds.
        Tweens::After(*this, timeToShrinkAndDie, [this] { DestroyDrawnObject(deathReason); });
    };
    if (wait > 0)
        Tweens::After(*this, wait, shrink);
    else
        shrink();
    return true;
}

void DrawnObject::DestroyDrawnObject(DeathReasonID reason) {
    if (IsGone()) return;
    // Must be read before the state changes, as being an icon is a state too. What was never
    // initialised goes without signal or effect.
    const bool isKnown = initialized && !IsIcon();
    state = MatchStateID::Death;
    deathReason = reason;
    // Listeners still find it with its cells and parts, since Leave comes later. The state is
    // Death already, so one that destroys it again does nothing.
    if (isKnown) OnObjectDestroy->Raise(*this);
    if (isKnown && !originalDefinition->DieVFXPrefabName.empty())
        Effects::Play(originalDefinition->DieVFXPrefabName, Position2D());
    Leave(reason);
}
void DrawnObject::DestroyDrawnObject_Immediate(DeathReasonID reason) {
    if (!IsGone()) Leave(reason);
}
void DrawnObject::Leave(DeathReasonID reason) {
    state = MatchStateID::Death;
    deathReason = reason;
    // With the state at Death, nothing that the mover, the cells or the parts call from here on
    // can give it another one.
    MasterObjectMover::Instance().DeselectIfActiveObject(*this, true);
    awake = selected = false;
    LeaveMatch();
    VacateMetaCell();
    RemoveHighlight();
    Deregister();
    // The parts hear of it after it has given up its cells and its place in the lists.
    TellParts(&ObjectPart::Removed);
    if (!spawnReplaceEffect) return Scene::Instance().Destroy(Root());
    // It has left the board by now and only its picture lingers: a quarter of a second unchanged,
    // another to shrink to nothing, then the root is destroyed.
    Tweens::New().Wait(0.25f).Append(GetObject(), 0.25f, ScaleTo({})).Append(Root(), 0, [](Object& root, float) {
        Scene::Instance().Destroy(root);
    });
}
void DrawnObject::OnDestroy() {
    // The level ends, or somebody ended the scene object itself.
    if (!IsGone()) Deregister();
}
