// How things get from place to place: they glide, the faster the farther, or jump.
#include "board/DrawnObject.h"
#include "engine/Time.h"
#include "foundation/Game.h"
#include "motion/Effects.h"
#include "motion/ObjectAnim.h"

// Brings a thing to its place by one of three movements: a glide to a cell, a jump to a cell, or a
// glide to a free point off the grid. The match state says which one runs, and both switches here
// start only from Idle or PostSwoopStillSelected, so a thing claimed for a merge isn't pulled out
// of it. Glides and jumps to a cell meet in TakeTargetOnArrival, unless the thing is still
// selected or, after a glide, is fed to what stands there.
void DrawnObject::TrySwitchToSwooping() {
    if (state == MatchStateID::Idle || state == MatchStateID::PostSwoopStillSelected)
        SetMatchState(MatchStateID::SwoopingToCell);
}
void DrawnObject::TrySwitchToJumping() {
    if (state == MatchStateID::Idle || state == MatchStateID::PostSwoopStillSelected)
        SetMatchState(MatchStateID::JumpToCell);
}

void DrawnObject::Update_SwoopToCell() {
    if (!targetMetaCell) return ObjectAnim::PlayHitBoundary(*this);
    const Vec2 way = targetMetaCell.Center() - Position2D();
    const float distance = way.Length();
    if (distance > 1) swoopAccelerate += 2;
    // A share of the remaining way, so it slows as it nears. Without a trail, at 70 and a frame of
    // 1/60 s, that is 0.225 * 70 / 60, about 0.26, and it snaps home within about 0.14. A long
    // frame can't overshoot, since a step as long as the way also counts as arrival.
    const Vec2 step = way * ((hasTrail ? 0.125f : 0.225f) * Time::Delta() * float(swoopAccelerate));
    if (step.Length() + 0.1f >= distance) {
        swoopAccelerate = 70;
        return SwoopToCell_ForceComplete();
    }
    SetRootPosition(Position2D() + step);
}
bool DrawnObject::SwoopToCell_IsCloseEnoughToForceComplete() const {
    return targetMetaCell && (targetMetaCell.Center() - Position2D()).Length() < 0.15f;
}
void DrawnObject::SwoopToCell_ForceComplete() {
    if (!targetMetaCell) return;
    const WorldPoint arrival = targetMetaCell.Center();
    SetRootPosition(arrival);
    userDirectedOnGridSwoop = false;
    // Still held, it only waits over the cell and takes nothing yet.
    if (selected) return SetMatchState(MatchStateID::PostSwoopStillSelected);
    if (const Ref<ObjectPart> eater = TryFeedingTargetCell()) return eater->BeFedWith(*this);
    TakeTargetOnArrival();
}

// The end of every movement to a cell.
void DrawnObject::TakeTargetOnArrival() {
    // Of some things there is only one, and another merge may have been quicker.
    if (EnoughMatchPartners() && MetaCell::IsUniqueExistedToStopFindMatches(*definition, {})) ClearMatchPartners();
    // Sharing a taken cell is allowed only with enough partners, as the merge will clear it.
    // Otherwise the occupants are pushed away, and failing that the drop is invalid.
    if (TryOccupyTargetCell() || (EnoughMatchPartners() && TryOverlapOccupyTargetCell())) return ComeToRest();
    if (!TryOccupyTargetMetaCellByPushingOccupants()) InvalidPlacementDrop();
}
void DrawnObject::ComeToRest() {
    hasTrail = false;
    // Before Idle and OnPlaced, so that listeners already see a wildcard's new kind.
    TakeKindOfTarget();
    SetMatchState(MatchStateID::Idle);
    OnPlaced->Raise(*this);
    TellParts(&ObjectPart::Placed);
    TryActivateMatch();
    // The match may have changed the state; then no landing is shown.
    if (Idle()) ObjectAnim::PlayLanded(*this);
}

void DrawnObject::Start_JumpToCell() {
    if (!targetMetaCell) return SetMatchState(MatchStateID::Idle);
    const bool event = Game::InAnEventArea() || Game::InAnNpcEventArea();
    Effects::Play(event ? ParticleSystemConfig::DropTrail_Event : "Trail", Position2D(), 1, &Root());
    hasTrail = true;
    const float height = (targetMetaCell.Center() - Position2D()).Length() / 10;
    auto step = [this, height](Object&, float t) {
        if (state != MatchStateID::JumpToCell || !targetMetaCell) return;
        const Vec2 way = targetMetaCell.Center() - Position2D();
        // The way is measured anew at each call, so a target that changes is followed. At t = 1
        // the step covers all that is left and the lift 4 * (t - t * t) is 0, so it ends on the
        // centre.
        SetRootPosition(Position2D() + way * t + Vec2{0, 4 * height * (t - t * t)});
    };
    if (jump) jump->Kill();
    jump = Tweens::New(*this).Append(GetObject(), 0.45f, step).OnEnd([this] { JumpToCell_ForceComplete(); });
}
void DrawnObject::JumpToCell_ForceComplete() {
    hasTrail = false;
    if (state != MatchStateID::JumpToCell || !targetMetaCell) return;
    SetRootPosition(targetMetaCell.Center());
    if (!selected) return TakeTargetOnArrival();
    TryOccupyTargetCell();
    SetMatchState(MatchStateID::PostSwoopStillSelected);
}

void DrawnObject::SwoopOffGridTo(WorldPoint to, bool userDirected, float ratio) {
    offGridSwoopTarget = to;
    userDirectedOffGridSwoop = userDirected;
    offGridSwoopRatio = ratio;
    SetMatchState(MatchStateID::SwoopingToOffGridLocation);
}
void DrawnObject::Update_SwoopToOffGridLocation() {
    const Vec2 way = offGridSwoopTarget - Position2D();
    const Vec2 step = way * (offGridSwoopRatio * Time::Delta() * 60 * 0.125f);
    if (step.Length() + 0.01f < way.Length()) return SetRootPosition(Position2D() + step);
    SetRootPosition(offGridSwoopTarget);
    SetMatchState(MatchStateID::Idle);
    // The flag is used up here, so only a move the user directed looks for partners, and only
    // once.
    if (!std::exchange(userDirectedOffGridSwoop, false)) return;
    CheckForMatchPartners_OffGrid();
    TryActivateMatch();
}
