/*
 * Keeps what the nested objects were like at rest, so that the Restore methods can put them back
 * after any motion. Awake takes these values and must have run before the rest is used. Shining
 * and filling change the picture's tint, and do nothing without a picture.
 */
#include "motion/ObjectBody.h"
#include "engine/ObjectTweens.h"
#include "motion/SkeletonAnimator.h"

Object& ObjectBody::MakeNest(const std::string& name, Object* parent) {
    return Scene::Instance().Create(name, parent).AddChild("PosAnimTarget").AddChild(name);
}

// Belongs on the innermost object of a nest: parent and grandparent are followed unchecked.
// Whatever place, scale and angle are set by now count as rest.
void ObjectBody::Awake() {
    animTarget = GetObject().Parent();
    root = animTarget->Parent();
    restingPosition = animTarget->Local().position;
    restingScale = GetObject().Local().scale;
    restingAngle = GetObject().Local().angle;
}

void ObjectBody::RestoreLocalPositionScaleRotation() {
    // Tweens end first, or their next step would overwrite the values set below.
    ObjectTweens::Stop(GetObject());
    ObjectTweens::Stop(*animTarget);
    GetObject().SetScale(restingScale);
    GetObject().SetAngle(restingAngle);
    animTarget->SetPosition(restingPosition);
}
void ObjectBody::RestoreLocalRotation() {
    ObjectTweens::StopKind(GetObject(), NamedTween::Kind::RotateTo);
    ObjectTweens::StopKind(GetObject(), NamedTween::Kind::RotateBy);
    GetObject().SetAngle(restingAngle);
}
void ObjectBody::RestoreLocalScale() {
    for (auto kind : {NamedTween::Kind::PunchScale, NamedTween::Kind::ScaleTo, NamedTween::Kind::ScaleBy})
        ObjectTweens::StopKind(GetObject(), kind);
    GetObject().SetScale(restingScale);
}

bool ObjectBody::AtOriginalLocalTransform() const {
    const Place& own = GetObject().Local();
    return (animTarget->Local().position - restingPosition).XY().Length() < 1e-5f && own.angle == restingAngle &&
           (own.scale - restingScale).Length() < 1e-5f;
}

void ObjectBody::SetShining(bool on) {
    if (picture) picture->tint.look = on ? Tint::Look::Glow : Tint::Look::Plain;
}
void ObjectBody::Fill(Colour colour, float share, float alpha) {
    if (!picture) return;
    picture->tint.colour = colour;
    picture->tint.amount = share;
    GetObject().SetAlpha(alpha);
    if (const auto animator = GetObject().Get<Component_SkeletonAnimator>())
        animator->SetNotChange(share > 0 || alpha < 1);
    // The exchange stores the new state and yields the old, so the event comes only when a fill
    // ends: clearing twice calls it once.
    if (std::exchange(isFilled, share > 0 || alpha < 1) && !isFilled && Event_OnRevived) Event_OnRevived();
}
