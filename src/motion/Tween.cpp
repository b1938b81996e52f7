/*
 * Turns requests for short motions into NamedTween descriptions and hands them to ObjectTweens,
 * which runs them under their names. The overloads for an ObjectBody first choose the object to
 * move: the one for local position, the body's own object or its root. Two helper objects, made on
 * first use, serve the whole view: one carries the camera's shake as its local position, the other
 * is a dark cover that fades. The EaseBack methods lead a body back to its resting values.
 */
#include "motion/Tween.h"
#include "engine/Canvas.h"
#include "engine/Drawable.h"
#include "engine/Screen.h"
#include "motion/BaseAnimTween.h"

using Kind = NamedTween::Kind;

namespace {
// Carries the trembling of the view. It goes with the scene.
PerRun<Ref<Object>> shaken;
Object& Shaken() {
    // Made at the first shake; until then CameraShake reports no offset.
    if (!*shaken) *shaken = Scene::Instance().Create("CameraShake");
    return **shaken;
}

class CameraFade : public Drawable {
public:
    CameraFade() { layer = SortingLayer::Above; }
    void Draw(Canvas& canvas) override {
        const Vec2 size{float(canvas.Width()), float(canvas.Height())};
        // The fill covers the whole canvas in pixels, whatever the zoom, and takes its strength
        // from the object's alpha, so fading the object fades the cover.
        canvas.Fill(Bounds::Between({}, size), Rgb(0x10305C, GetObject().World().alpha));
    }
    // Centred on the view wherever that goes, so the cover's bounds lie within the picture
    // although the object itself never follows the camera.
    Bounds WorldBounds() const override { return {View::Instance().centre, {1, 1}}; }
};
PerRun<Ref<Object>> cameraFade;
Object& TryAddCameraFadeObject() {
    // FadeCameraIn destroys the cover at its end while this reference stays behind, so a destroyed
    // one has to be replaced as well as an absent one.
    if (!*cameraFade || (*cameraFade)->Destroyed()) {
        *cameraFade = Scene::Instance().Create("CameraFade");
        (*cameraFade)->Add<CameraFade>();
    }
    return **cameraFade;
}
} // namespace

void Tween::PunchScale(ObjectBody& body, std::string name, float seconds, Vec2 growth, bool reset, Loop loop) {
    // Without this a punch that breaks into another would start from a scale that is already
    // swollen.
    if (reset) body.RestoreLocalScale();
    const Vec2 rest = body.RestingScale();
    // The amount is in the object's own units: a body resting at 0.8 with a growth of 0.5 is
    // punched by 0.4.
    PunchScale(body.GetObject(), std::move(name), seconds, {rest.x * growth.x, rest.y * growth.y}, loop);
}
void Tween::PunchScale(Object& object, std::string name, float seconds, Vec2 amount, Loop loop) {
    ObjectTweens::Start(object, {Kind::PunchScale, std::move(name), seconds, amount, loop});
}
void Tween::PunchPosition(Object& object, std::string name, float seconds, Vec2 amount, Loop loop) {
    ObjectTweens::Start(object, {Kind::PunchPosition, std::move(name), seconds, amount, loop});
}
void Tween::ShakePosition(Object& object, std::string name, Vec2 amount, float seconds) {
    ObjectTweens::Start(object, {Kind::ShakePosition, std::move(name), seconds, amount});
}

void Tween::MoveTo(ObjectBody& body, std::string name, float seconds, Vec2 to) {
    MoveTo(body.LocalPositionAnimTarget(), std::move(name), true, seconds, to);
}
void Tween::MoveTo(Object& object, std::string name, bool isLocal, float seconds, Vec2 to, int ease, Loop loop) {
    // The order of the fields matters: after the ease comes a 0 that holds the place before
    // isLocal.
    ObjectTweens::Start(object, {Kind::MoveTo, std::move(name), seconds, to, loop, ease, 0, isLocal});
}
void Tween::MoveTo_Root(ObjectBody& body, std::string name, float seconds, Vec2 to, std::function<void()> onEnd) {
    // The root is moved here, not the object that the other MoveTo for a body animates, so the two
    // can carry different names and motions at once.
    ObjectTweens::Start(body.Root(), {Kind::MoveTo, std::move(name), seconds, to}, std::move(onEnd));
}
void Tween::MoveBy(ObjectBody& body, std::string name, float seconds, Vec2 by, Loop loop, int ease) {
    MoveBy(body.LocalPositionAnimTarget(), std::move(name), seconds, by, loop, ease);
}
void Tween::MoveBy(Object& object, std::string name, float seconds, Vec2 by, Loop loop, int ease) {
    ObjectTweens::Start(object, {Kind::MoveBy, std::move(name), seconds, by, loop, ease});
}

void Tween::ScaleTo(ObjectBody& body, std::string name, float seconds, Vec2 to, Loop loop) {
    ScaleTo(body.GetObject(), std::move(name), seconds, to, loop);
}
void Tween::ScaleTo(Object& object, std::string name, float seconds, Vec2 to, Loop loop, int ease) {
    ObjectTweens::Start(object, {Kind::ScaleTo, std::move(name), seconds, to, loop, ease});
}
void Tween::ScaleTo_Root(ObjectBody& body, std::string name, float seconds, Vec2 to, Loop loop) {
    ScaleTo(body.Root(), std::move(name), seconds, to, loop);
}

void Tween::RotateBy(Object& object, std::string name, float seconds, float degrees, Loop loop, int ease,
                     std::function<void()> onEnd) {
    // An angle needs one number only, so it travels in the x of the amount.
    ObjectTweens::Start(object, {Kind::RotateBy, std::move(name), seconds, {degrees, 0}, loop, ease}, std::move(onEnd));
}

void Tween::StopBaseAnims(ObjectBody& body) {
    // Bodies without an idle motion are passed over, so callers needn't ask first.
    if (const auto idle = body.GetObject().Get<Component_BaseAnimTween>()) idle->StopAnim();
}
void Tween::EnableBaseAnims(ObjectBody& body) {
    if (const auto idle = body.GetObject().Get<Component_BaseAnimTween>()) idle->StartAnim();
}
// Each sets out anew: one that is on its way already may have been led astray meanwhile.
void Tween::EaseBackToOriginalPosition(ObjectBody& body) {
    // The position is animated on another object than scale and rotation, so the stop must go to
    // the same object as the new motion.
    ObjectTweens::Stop(body.LocalPositionAnimTarget(), "EasePositionHome");
    MoveTo(body, "EasePositionHome", 0.2f, body.RestingPosition().XY());
}
void Tween::EaseBackToOriginalScale(ObjectBody& body) {
    ObjectTweens::Stop(body.GetObject(), "EaseScaleHome");
    ScaleTo(body, "EaseScaleHome", 0.2f, body.RestingScale());
}

void Tween::ShakeCamera(float amount, float seconds) {
    ShakePosition(Shaken(), "", {amount, amount}, seconds);
}
void Tween::ShakeCamera_VerticalImpact(float amount) {
    ShakePosition(Shaken(), "", {0, amount});
}
Vec2 Tween::CameraShake() {
    // Reads the offset without creating the object, so a scene that never shook gets zero.
    return *shaken ? (*shaken)->Local().position.XY() : Vec2{};
}

// ---- Nothing uses these yet

void Tween::ScaleBy(ObjectBody& body, std::string name, float seconds, float multiplier, Loop loop, int ease) {
    ObjectTweens::Start(body.GetObject(),
                        {Kind::ScaleBy, std::move(name), seconds, {multiplier, multiplier}, loop, ease});
}
void Tween::RotateTo(ObjectBody& body, std::string name, float seconds, float degrees, Loop loop, int ease) {
    ObjectTweens::Start(body.GetObject(), {Kind::RotateTo, std::move(name), seconds, {degrees, 0}, loop, ease});
}
void Tween::StopTweensOfTypeOn(ObjectBody& body, TweenTypeID type) {
    // Indexed by the number of the TweenTypeID, so both lists must keep the same order: Punch is 0
    // and finds PunchPosition, Rotate is 6 and finds RotateTo.
    static constexpr Kind kinds[] = {Kind::PunchPosition, Kind::PunchScale, Kind::MoveTo,   Kind::MoveBy,
                                     Kind::ScaleTo,       Kind::ScaleBy,    Kind::RotateTo, Kind::RotateBy};
    ObjectTweens::StopKind(body.GetObject(), kinds[int(type)]);
    // A body's motions are spread over two objects, so both are searched.
    ObjectTweens::StopKind(body.LocalPositionAnimTarget(), kinds[int(type)]);
    // Resting values come back only when no motion is left on either object; otherwise the restore
    // would disturb those still running.
    if (ObjectTweens::Count(body.GetObject()) + ObjectTweens::Count(body.LocalPositionAnimTarget()) == 0)
        body.RestoreLocalPositionScaleRotation();
}
void Tween::EaseBackToOriginalRotation(ObjectBody& body) {
    ObjectTweens::Stop(body.GetObject(), "EaseRotationHome");
    RotateTo(body, "EaseRotationHome", 0.2f, body.RestingAngle());
}
void Tween::EaseBackToOriginalEverything(ObjectBody& body) {
    // The three run side by side, each under a name of its own, so none stops another.
    EaseBackToOriginalPosition(body);
    EaseBackToOriginalScale(body);
    EaseBackToOriginalRotation(body);
}
void Tween::FadeCameraIn(float seconds) {
    Object& cover = TryAddCameraFadeObject();
    // An earlier fade would go on pulling at the alpha, and its end would destroy the cover in the
    // middle of this one.
    Tweens::Instance().KillOf(cover);
    cover.SetAlpha(1);
    Tweens::New(cover).Append(cover, seconds, ::FadeTo(0)).OnEnd([&cover] { Scene::Instance().Destroy(cover); });
}
void Tween::FadeCameraOut(float) {
    TryAddCameraFadeObject();
}
