#include "motion/ObjectAnim.h"
#include "engine/Random.h"

namespace {
// Unless its size is in motion already.
void PunchWhenCalm(ObjectBody& body, std::string name, float seconds, Vec2 growth, bool reset = true) {
    if (!Tween::ObjectHasScaleAnimPlaying(body)) Tween::PunchScale(body, std::move(name), seconds, growth, reset);
}
Vec2 Direction(Vec2 way) {
    const float length = way.Length();
    return length > 1e-5f ? way * (1 / length) : Vec2{};
}
Vec2 Some(float x, float y) {
    return {Random::Looks().Range(0.f, x), Random::Looks().Range(0.f, y)};
}
} // namespace

void ObjectAnim::PlayPotentialMatch(ObjectBody& partner, WorldPoint mergeAt) {
    Tween::StopBaseAnims(partner);
    partner.RestoreLocalRotation();
    Tween::MoveBy(partner, "PotentialMatch_ObjectAnim", 0.35f, Direction(mergeAt - partner.Position2D()) * 0.75f,
                  Tween::Loop::PingPong, 0);
    partner.SetShining(true);
}
void ObjectAnim::StopPotentialMatch(ObjectBody& partner) {
    ObjectTweens::Stop(partner.GetObject(), "PotentialMatch_ObjectAnim");
    ObjectTweens::Stop(partner.LocalPositionAnimTarget(), "PotentialMatch_ObjectAnim");
    Tween::EaseBackToOriginalPosition(partner);
    Tween::EaseBackToOriginalScale(partner);
    Tween::EnableBaseAnims(partner);
    partner.SetShining(false);
}
void ObjectAnim::PlayPotentialMatch_OnOwner(ObjectBody& owner) {
    Tween::StopBaseAnims(owner);
    owner.SetShining(true);
}
void ObjectAnim::StopPotentialMatch_OnOwner(ObjectBody& owner) {
    Tween::EnableBaseAnims(owner);
    owner.SetShining(false);
}

void ObjectAnim::PlayNewObjectAppear(ObjectBody& body, bool resetToRestingScaleFirst) {
    PunchWhenCalm(body, "NewObjectAppear_Scale_ObjectAnim", 0.5f, {0.5f, 0.5f}, resetToRestingScaleFirst);
}
void ObjectAnim::PlayProgressionAppear(ObjectBody& body, float seconds) {
    PunchWhenCalm(body, "DupeAppear_Scale_ObjectAnim", seconds, {0.5f, 0.5f});
}
void ObjectAnim::PlayGrabbed(ObjectBody& body) {
    PunchWhenCalm(body, "Grabbed_ObjectAnim", 1.5f, {-0.15f, 0.2f});
}
void ObjectAnim::PlayHitBoundary(ObjectBody& body) {
    PunchWhenCalm(body, "HitABoundary_ObjectAnim", 1.5f, {0.5f, 0.5f});
}
void ObjectAnim::PlayLanded(ObjectBody& body) {
    Tween::PunchScale(body, "Landed", 0.45f, {0.1f, -0.16f}, false);
}
void ObjectAnim::PlayTapBehaviorJitter(ObjectBody& body) {
    Tween::PunchPosition(body.LocalPositionAnimTarget(), "ObjectOnTapBehaviorSuccess", 0.3f, Some(0.6f, 0.2f));
}
void ObjectAnim::PlayCellAppears(ObjectBody& occupant) {
    Tween::PunchPosition(occupant.LocalPositionAnimTarget(), "CellAppear_EntityOccupant", 1.5f, {0, 0.3f});
}
