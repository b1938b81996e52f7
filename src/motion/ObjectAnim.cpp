#include "motion/ObjectAnim.h"
#include "engine/Random.h"

namespace {
// Unless its size is in motion already.
void PunchWhenCalm(ObjectBody& body, std::string name, float seconds, Vec2 growth, bool reset = true) {
    if (!Tween::ObjectHasScaleAnimPlaying(body)) Tween::PunchScale(body, std::move(name), seconds, growth, reset);
}
} // namespace

void ObjectAnim::PlayPotentialMatch(ObjectBody& partner, WorldPoint mergeAt) {
    const Vec2 way = mergeAt - partner.Position2D();
    const float length = way.Length();
    partner.RestoreLocalRotation();
    Tween::MoveBy(partner, "PotentialMatch_ObjectAnim", 0.35f, length > 1e-5f ? way * (0.75f / length) : Vec2{},
                  Tween::Loop::PingPong, 0);
    partner.SetShining(true);
}
void ObjectAnim::StopPotentialMatch(ObjectBody& partner) {
    ObjectTweens::Stop(partner.GetObject(), "PotentialMatch_ObjectAnim");
    ObjectTweens::Stop(partner.LocalPositionAnimTarget(), "PotentialMatch_ObjectAnim");
    Tween::EaseBackToOriginalPosition(partner);
    Tween::EaseBackToOriginalScale(partner);
    partner.SetShining(false);
}
void ObjectAnim::PlayPotentialMatch_OnOwner(ObjectBody& owner) {
    owner.SetShining(true);
}
void ObjectAnim::StopPotentialMatch_OnOwner(ObjectBody& owner) {
    owner.SetShining(false);
}

void ObjectAnim::PlayNewObjectAppear(ObjectBody& body, bool resetToRestingScaleFirst) {
    PunchWhenCalm(body, "NewObjectAppear_Scale_ObjectAnim", 0.5f, {0.5f, 0.5f}, resetToRestingScaleFirst);
}
void ObjectAnim::PlayProgressionAppear(ObjectBody& body, float seconds) {
    PunchWhenCalm(body, "DupeAppear_Scale_ObjectAnim", seconds, {0.5f, 0.5f});
}
void ObjectAnim::PlaySpawnedSomething(ObjectBody& body) {
    Tween::PunchScale(body, "SpawnedSomething", 1.5f, {0.5f, 0});
}
void ObjectAnim::PlayGrabbed(ObjectBody& body) {
    PunchWhenCalm(body, "Grabbed_ObjectAnim", 1.5f, {-0.15f, 0.2f});
}
void ObjectAnim::PlayHitBoundary(ObjectBody& body) {
    PunchWhenCalm(body, "HitABoundary_ObjectAnim", 1.5f, {0.5f, 0.5f});
}
void ObjectAnim::PlayDieFromTimeout(ObjectBody& body) {
    Tween::ScaleTo(body.Root(), "DieFromTimeout", 0.6f, {0.001f, 0.001f});
}
void ObjectAnim::PlayTapBehaviorJitter(ObjectBody& body) {
    Random& chance = Random::Looks();
    Tween::PunchPosition(body.LocalPositionAnimTarget(), "ObjectOnTapBehaviorSuccess", 0.3f,
                         {chance.Range(0.f, 0.6f), chance.Range(0.f, 0.2f)});
}
void ObjectAnim::PlayFadeTo(Object& object) {
    ObjectTweens::Start(object, {NamedTween::Kind::FadeTo, "Fade", 0.3f, {0.5f, 0}, Tween::Loop::PingPong});
}

void ObjectAnim::PlayPushed(ObjectBody& body, bool right) {
    // Three tenths of a column to either side.
    Tween::MoveBy(body, "Push", 0.3f, right ? Vec2{0.36f, 0.08f} : Vec2{-0.36f, -0.08f});
}
void ObjectAnim::PlayCellAppears(ObjectBody& occupant) {
    Tween::PunchPosition(occupant.LocalPositionAnimTarget(), "CellAppear_EntityOccupant", 1.5f, {0, 0.3f});
}
