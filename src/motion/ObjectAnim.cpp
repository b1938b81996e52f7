/*
 * Starts and stops named tweens on the nested objects of an ObjectBody. Shakes go to its
 * LocalPositionAnimTarget, so the root, where the thing stands, keeps its place. A tween's name is
 * what later stops it or shows that it still runs, so a name has to be the same wherever it is
 * used. Motions that last come in pairs, and the stopping half also eases the body back to rest.
 */
#include "motion/ObjectAnim.h"
#include "engine/Random.h"
#include "motion/Pulse.h"

namespace {
// Unless its size is in motion already.
void PunchWhenCalm(ObjectBody& body, std::string name, float seconds, Vec2 growth, bool reset = true) {
    // A punch that comes while the size is in motion is dropped, not put off until later.
    if (!Tween::ObjectHasScaleAnimPlaying(body)) Tween::PunchScale(body, std::move(name), seconds, growth, reset);
}
// The way with its length made 1: (3, 4) gives (0.6, 0.8). Two points that all but coincide give
// no way at all, instead of a division by zero.
Vec2 Direction(Vec2 way) {
    const float length = way.Length();
    return length > 1e-5f ? way * (1 / length) : Vec2{};
}
// Both parts are zero or more, so a shake made from this never starts to the left or downwards.
Vec2 Some(float x, float y) {
    return {Random::Looks().Range(0.f, x), Random::Looks().Range(0.f, y)};
}
} // namespace

void ObjectAnim::PlayPotentialMatch(ObjectBody& partner, WorldPoint mergeAt) {
    Tween::StopBaseAnims(partner);
    partner.RestoreLocalRotation();
    // The lean is 0.75 long however far off the merge is: with the partner at (0, 0) and the merge
    // at (3, 4) it is (0.45, 0.6).
    Tween::MoveBy(partner, "PotentialMatch_ObjectAnim", 0.35f, Direction(mergeAt - partner.Position2D()) * 0.75f,
                  Tween::Loop::PingPong, 0);
    Component_LightFlash::Set(partner, true, 0.35f);
}
void ObjectAnim::StopPotentialMatch(ObjectBody& partner) {
    // The lean is stopped by name on both inner objects before the easing back starts, or the two
    // would pull at the same place. The base motions come back last, since PlayPotentialMatch
    // stopped them.
    ObjectTweens::Stop(partner.GetObject(), "PotentialMatch_ObjectAnim");
    ObjectTweens::Stop(partner.LocalPositionAnimTarget(), "PotentialMatch_ObjectAnim");
    Tween::EaseBackToOriginalPosition(partner);
    Tween::EaseBackToOriginalScale(partner);
    Tween::EnableBaseAnims(partner);
    Component_LightFlash::Set(partner, false);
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
// Without the guard of PunchWhenCalm, so this one plays even while the size is in motion, and it
// asks for no reset first.
void ObjectAnim::PlayLanded(ObjectBody& body) {
    Tween::PunchScale(body, "Landed", 0.45f, {0.1f, -0.16f}, false);
}
void ObjectAnim::PlayTapBehaviorJitter(ObjectBody& body) {
    Tween::PunchPosition(body.LocalPositionAnimTarget(), "ObjectOnTapBehaviorSuccess", 0.3f, Some(0.6f, 0.2f));
}
void ObjectAnim::PlayCellAppears(ObjectBody& occupant) {
    Tween::PunchPosition(occupant.LocalPositionAnimTarget(), "CellAppear_EntityOccupant", 1.5f, {0, 0.3f});
}

// ---- Nothing uses these yet

void ObjectAnim::PlaySpawnedSomething(ObjectBody& body) {
    Tween::PunchScale(body, "SpawnedSomething", 1.5f, {0.5f, 0});
}
void ObjectAnim::PlayDieFromTimeout(ObjectBody& body) {
    // The root shrinks, and with it all that is nested inside. Nothing is destroyed here.
    Tween::ScaleTo(body.Root(), "DieFromTimeout", 0.6f, {0.001f, 0.001f});
}
void ObjectAnim::PlayDropFromCarry(ObjectBody& body, WorldPoint to, std::function<void()> onEnd) {
    // Two tweens run side by side: the flight ends after 0.5 seconds, while the growth waits 0.75
    // and takes 0.25 more. The callback goes with the flight, so it doesn't wait for the full
    // size.
    Tween::MoveTo_Root(body, "DropFromCarry", 0.5f, to, std::move(onEnd));
    PlayDropFromCarry_ScaleUpOnly(body);
}
void ObjectAnim::PlayDropFromCarry_ScaleUpOnly(ObjectBody& body) {
    if (!Tween::ObjectHasScaleAnimPlaying(body))
        return ObjectTweens::Start(body.GetObject(), {.kind = NamedTween::Kind::ScaleTo,
                                                      .name = "EaseScaleHome",
                                                      .seconds = 0.25f,
                                                      .amount = body.RestingScale(),
                                                      .delay = 0.75f});
    // Some size motion is under way: the appearing punch is ended by name, and the way back to
    // full size starts without the delay.
    ObjectTweens::Stop(body.GetObject(), "NewObjectAppear_Scale_ObjectAnim");
    Tween::EaseBackToOriginalScale(body);
}
void ObjectAnim::PlayNewEnemyAppear(ObjectBody& body) {
    if (Tween::ObjectHasScaleAnimPlaying(body)) return;
    // Set before the tween starts, so that it grows from no height at all. It is the root that is
    // scaled, which leaves the innermost object's resting scale alone.
    body.Root().SetScale({0.7f, 0});
    Tween::ScaleTo_Root(body, "NewEnemyAppear_Scale_ObjectAnim", 0.6f, {1, 1});
}
void ObjectAnim::PlayNewUIIconObjectAppear(Object& icon) {
    if (!Tween::ObjectHasScaleAnimPlaying(icon))
        Tween::PunchScale(icon, "NewUIIconObjectAppear_Scale_ObjectAnim", 1.5f, {0.05f, 0.05f});
}
void ObjectAnim::PlayGreenArrowAppear(Object& arrow) {
    Tween::ScaleTo(arrow, "GreenArrowAppear", 0.25f, {});
}
void ObjectAnim::Flinch(ObjectBody& target, Tween::Loop loop) {
    Object& moved = target.LocalPositionAnimTarget();
    // Aiming and being hit share one name. A hit is therefore left out while either still shakes
    // the target, but a loop is started regardless.
    if (loop == Tween::Loop::None && ObjectTweens::Count(moved, "ObjectTargettedByEnemy") > 0) return;
    Tween::PunchPosition(moved, "ObjectTargettedByEnemy", 0.3f, Some(0.3f, 0.2f), loop);
}
void ObjectAnim::Stop_ObjectTargettedByEnemy(ObjectBody& target) {
    ObjectTweens::Stop(target.LocalPositionAnimTarget(), "ObjectTargettedByEnemy");
    Tween::EaseBackToOriginalPosition(target);
}
void ObjectAnim::PlayBeingFiredProjectile(ObjectBody& being, WorldPoint firedFrom) {
    Object& moved = being.LocalPositionAnimTarget();
    if (ObjectTweens::Count(moved, "BeingFiredProjectile") > 0) return;
    // Away from the point of firing, by 0.2 to 0.4. The hop of the moment counts in the direction;
    // if both points coincide, the push is zero.
    Tween::PunchPosition(moved, "BeingFiredProjectile", 1.5f,
                         Direction(being.DrawnObjectPosition2D() - firedFrom) * Random::Looks().Range(0.2f, 0.4f));
}
void ObjectAnim::PlayFadeTo(Object& object) {
    ObjectTweens::Start(object, {NamedTween::Kind::FadeTo, "Fade", 0.3f, {0.5f, 0}, Tween::Loop::PingPong});
}
void ObjectAnim::PlayPushed(ObjectBody& body, std::optional<Columns> own, std::optional<Columns> pushZone) {
    constexpr Vec2 right{0.36f, 0.08f}; // three tenths of a column
    // With own columns 2 to 3 and a zone of 1 to 3, both reach 3 and differ, so it goes right.
    // Equal columns, or either one not given, send it left.
    const bool isRight = own && pushZone && *own != *pushZone && own->Right() >= pushZone->Right();
    // The way left is the exact opposite, so it also goes down by 0.08 where the way right goes
    // up.
    Tween::MoveBy(body, "Push", 0.3f, isRight ? right : right * -1);
}
