/*
 * Keeps the state of one square of the board and decides what may stand on it. Death, fog,
 * isolation and an unopened keyhole are asked about first; a cell then holds one occupant and,
 * over it, one overlap occupant. Callers are expected to ask the CanBe methods before they set
 * anybody, as the setters check only whether the place is taken. Changes of land mark the board's
 * ground as changed and tell the things concerned, while healing by sparks is handed to a
 * Component_FilledWithDeath that works on over the following frames.
 */
#include "board/Cell.h"
#include "board/Board.h"
#include "board/Component_FilledWithDeath.h"
#include "board/DrawnObject.h"
#include "definitions/MatchObjectDefinition.h"
#include "motion/Effects.h"

std::string Cell::UniqueCellID() const {
    return "Cell[" + std::to_string(x) + "," + std::to_string(y) + "]";
}
std::string Cell::ToString() const {
    return "Cell: [" + std::to_string(x) + ", " + std::to_string(y) + "] (" +
           (occupant ? occupant->ToString() : std::string("empty")) + ")";
}
WorldPoint Cell::Center() const {
    // Grid coordinates name a cell's corner, so half a cell is added each way: cell 24,6 has its
    // middle at 24.5,6.5.
    return Board::MapGridToWorld({float(x) + 0.5f, float(y) + 0.5f});
}

Ref<Cell> Cell::Left() const {
    return board.ClearCell(x - 1, y);
}
Ref<Cell> Cell::Right() const {
    return board.ClearCell(x + 1, y);
}
Ref<Cell> Cell::Up() const {
    return board.ClearCell(x, y + 1);
}
Ref<Cell> Cell::Down() const {
    return board.ClearCell(x, y - 1);
}

FogGroupID Cell::FogGroup() const {
    return board.Fog().GetFogGroupId(x, y);
}
bool Cell::IsNail() const {
    return occupant && occupant->IsNail();
}
bool Cell::IsCantRemove() const {
    return occupant && occupant->Definition() && occupant->Definition()->IsCantRemove();
}

Ref<Cell> Cell::GetNearNailCell() const {
    // Neighbours come as left, right, up, down, and the first that fits is returned. An empty Ref
    // means that none does.
    for (const Ref<Cell>& next : Neighbours())
        if (next && !next->Isolated() && next->IsNail()) return next;
    return {};
}
std::vector<Ref<DrawnObject>> Cell::GetOffGridObjectsAboveMe() const {
    // Works on its own copy of the list, so erasing from it leaves the register of things alone.
    std::vector<Ref<DrawnObject>> above = DrawnObject::GetAllDrawnObjects();
    std::erase_if(above, [&](const Ref<DrawnObject>& object) {
        return object->RequiresCellPlacement() || board.GetCell(object->Position2D()) != this;
    });
    return above;
}

// ---- Dead land

Colour DeadLevel::Dim(Colour living) const {
    // Grey is the weighted brightness of the living colour. Saturation 0 gives that grey, 1 the
    // colour itself, and brightness scales the result. With red 0.5, green 0.8 and blue 0.2 the
    // grey is 0.644; at saturation 0.5 and brightness 0.92 red becomes about 0.526. Alpha stays.
    const float grey = 0.3f * living.r + 0.59f * living.g + 0.11f * living.b;
    const auto part = [&](float own) { return brightness * std::lerp(grey, own, saturation); };
    return {part(living.r), part(living.g), part(living.b), living.a};
}
void Cell::Die(const DeadLand& land) {
    // A level must have been entered in DeadLevels first; otherwise the cell stays as it was and
    // the error is logged.
    if (!DeadLevels->contains(land.level))
        return Log::Error("DeadLevels dictionary doesn't yet have any notion of a dead level value of " +
                          std::to_string(land.level));
    death = land;
    ShowDeath();
}
void Cell::ShowDeath() {
    board.groundChanged = true;
    if (occupant) occupant->LandChanged();
}
void Cell::Die(int level) {
    const auto known = DeadLevels->find(level);
    // An unknown level gets empty values here, and the other Die then turns it down by its level.
    const DeadLevel full = known == DeadLevels->end() ? DeadLevel() : known->second;
    Die({level, full.HP, full.HP, full.RevivalScore});
}
void Cell::HitByLifeParticle(int strength, int itemLevel) {
    if (!death) return;
    // One component serves all hits while it lasts. It has to be made before the hit is passed on,
    // because it starts its display from the HP that the land has at that moment.
    if (!healing || healing->Destroyed())
        healing = board.GetObject().AddChild("Healing").Add<Component_FilledWithDeath>(*this);
    healing->HitByLifeParticle(strength, itemLevel);
}
bool Cell::TryInfiniteHeal() {
    constexpr int strongest = 8;
    const bool wasDead = Dead();
    // A strength equal to the remaining HP brings it to exactly 0, so nothing is left over for
    // sparks. HP already below 0 counts as 0. The land is still dead on return; the component
    // revives it later.
    if (wasDead) HitByLifeParticle(std::max(0, death->HP), strongest);
    return wasDead;
}
bool Cell::TryInfiniteHealNeighbors() {
    bool any = false;
    // The |= doesn't stop at the first success, so the other neighbours are healed too.
    for (const Ref<Cell>& next : Neighbours()) any |= next && next->TryInfiniteHeal();
    return any;
}
bool Cell::HasAnyLivingNeighbors() const {
    return std::ranges::any_of(Neighbours(), [](const Ref<Cell>& next) { return next && !next->Dead(); });
}
bool Cell::HasAnyEmptyAdjacentLivingCells() const {
    return std::ranges::any_of(Neighbours(), [](const Ref<Cell>& next) { return next && next->EmptyAndAlive(); });
}
bool Cell::CellAroundIsFood() const {
    return std::ranges::any_of(Neighbours(), [](const Ref<Cell>& next) {
        return next && next->Occupied() && next->Occupant()->GetPrefabName().starts_with("RC_");
    });
}
bool Cell::TryInstantHeal(float pointsMultiplier) {
    if (!death) return false;
    // The points must be worked out before death is reset. Fractions are cut off: 3 points times
    // 1.5 pay 4.
    const int points = int(pointsMultiplier * float(death->revivalPoints));
    death.reset();
    board.groundChanged = true;
    Effects::Play("ParticleRoot_TileRestored", Center());
    Board::OnLandRevived->Raise(*this, points);
    // By now the cell counts as living, so whoever is told and asks it gets the new state.
    if (occupant) occupant->LandChanged();
    for (const Ref<DrawnObject>& above : GetOffGridObjectsAboveMe()) above->LandChanged();
    return true;
}

// ---- Who stands here

bool Cell::FitsKeyhole(const DrawnObject& object) const {
    return keyhole && object.GetPrefabName() == keyhole->key;
}
void Cell::Unlock() {
    if (keyhole) keyhole->unlocked = true;
    SetKeyPending(false);
}
void Cell::SetKeyPending(bool to) {
    // Does nothing unless the state changes, so the effect and the event come once per change
    // however often this is called.
    if (std::exchange(keyPending, to) == to) return;
    if (to) Effects::Play("ParticleRoot_KeyholePendingMatch", Center());
    Board::OnKeyPending->Raise(*this, to);
}
bool Cell::CanBeOccupiedBy(const DrawnObject& object) const {
    // An object that stands here already may occupy the cell again, which lets it be put back in
    // its own place.
    return Admits(object) && (!occupant || occupant == &object);
}
bool Cell::CanBeOverlapOccupiedBy(const DrawnObject& object) const {
    if (!Admits(object)) return false;
    // Something can be held over an occupant only if both share a definition and the occupant has
    // no spawnReplaceEffect.
    if (occupant && (occupant->Definition() != object.Definition() || occupant->spawnReplaceEffect)) return false;
    return !overlapOccupant || overlapOccupant == &object;
}
bool Cell::OccupantsCanBePushedOutAndOccupiedBy(const DrawnObject& pusher) const {
    // Stricter than Admits: a locked cell refuses even its own key here.
    if (Blocked() || IsLocked()) return false;
    return !occupant || occupant == &pusher || (occupant->IsInADraggableState() && occupant->IsSwapPosition());
}
bool Cell::IsDragSwapCell(const DrawnObject& dragged) const {
    return !Blocked() && (!occupant || occupant->IsDragSwap(dragged));
}

bool Cell::SetOccupant(DrawnObject& object) {
    // Refuses even the object that is already here. Whether the land admits it isn't checked.
    if (occupant) return false;
    occupant = object;
    // The key doesn't open the lock by standing here; it only marks the cell as pending until
    // Unlock is called or the cell is cleared.
    if (IsLocked() && FitsKeyhole(object)) SetKeyPending(true);
    return true;
}
bool Cell::SetOverlapOccupant(DrawnObject& object) {
    if (overlapOccupant) {
        Log::Error("Trying to set the Overlap Occupant of a cell that's already got one.\nExisting Overlap Occupant: " +
                   overlapOccupant->ToString() + "\nNew Overlap Occupant: " + object.ToString());
        return false;
    }
    overlapOccupant = object;
    return true;
}
void Cell::ClearOccupant() {
    // The occupant is taken out before the healing, so TryInstantHeal doesn't send LandChanged to
    // it as one who stands here. Land worth 8 points pays 24 this way. Healing comes first in the
    // condition and therefore happens even if nobody stood here; the event needs both.
    const Ref<DrawnObject> left = std::exchange(occupant, {});
    // Who is pulled off dead land brings it back to life, and that pays well.
    if (TryInstantHeal(k_pointMultiplierForHealingDeadTileByPullingObjectFromIt) && left)
        Board::OnPulledFromDeadLand->Raise(*left);
    SetKeyPending(false);
    // Comes after the occupant is gone, so the board works out its obstacles with this cell open.
    if (left && left->IsNail()) board.UpdateObstacleCells();
}
void Cell::ClearOverlapOccupant() {
    overlapOccupant = {};
    SetKeyPending(false);
}
