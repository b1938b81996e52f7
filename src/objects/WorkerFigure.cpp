/*
 * Shows a small worker beside a thing while a timed job runs on it. The signals of TimedJob drive
 * it: a begun job calls Come, which hangs a child object with picture and figure on the thing, and
 * an ended one calls Go. The child itself is the only record of him, and Of finds it again.
 */
#include "objects/WorkerFigure.h"
#include "board/DrawnObject.h"
#include "definitions/MatchObjectDefinition.h"
#include "engine/Sequence.h"
#include "motion/Effects.h"
#include "motion/Tween.h"
#include "objects/TimedJob.h"
#include "ui/AudioManager.h"

namespace {
// Multiplied by the width of the thing: at two tiles he stands at 1.24 and 0.06.
constexpr Vec2 Beside{0.62f, 0.03f}; // of a cell
constexpr float Size = 1.7f;
} // namespace

void WorkerFigure::Install() {
    TimedJob::OnBegun->Connect([](TimedJob& job) {
        // Asking Of first keeps a second figure away when one stands there already.
        if (job.kind.showsWorker && job.HasWorker() && !Of(*job.Thing())) Come(*job.Thing());
    });
    TimedJob::OnEnded->Connect([](TimedJob& job) {
        if (job.kind.showsWorker) Go(*job.Thing());
    });
}
Ref<WorkerFigure> WorkerFigure::Of(const DrawnObject& thing) {
    return thing.LocalPositionAnimTarget().GetInChildren<WorkerFigure>();
}

void WorkerFigure::Come(const DrawnObject& thing) {
    Object& object = thing.LocalPositionAnimTarget().AddChild("Worker");
    object.SetPosition(Vec3(Beside * float(thing.OriginalDefinition()->WidthInTiles), -0.01f));
    Picture& picture = object.Add<Picture>();
    picture.name = "Worker";
    picture.size = Size;
    picture.offset = {0, 0.3f * Size};
    picture.shadow = true;
    object.Add<WorkerFigure>();
}
void WorkerFigure::Go(const DrawnObject& thing) {
    const Ref<WorkerFigure> figure = Of(thing);
    if (!figure) return;
    Object& object = figure->GetObject();
    Effects::Play(ParticleSystemConfig::WorkerDisappear, WorldPoint(object.World().position.XY()));
    // The figure goes first, while its object stays for the 0.2 seconds in which the picture
    // shrinks, and is destroyed at the end of that.
    Scene::Instance().Destroy(*figure);
    Tweens::New(object).Append(object, 0.2f, ScaleTo({})).OnEnd([&object] { Scene::Instance().Destroy(object); });
}

void WorkerFigure::Start() {
    Effects::Play(ParticleSystemConfig::WorkerAppear, WorldPoint(GetObject().World().position.XY()));
    StartRoutine(Work());
}
// He grows for 0.35 seconds, swings from 0.7 on, and is heard once at 1.2; then the effect repeats
// every second. The loop has no end of its own. The place is read once, so sound and effects stay
// there even if the thing moves.
Routine WorkerFigure::Work() {
    const WorldPoint here(GetObject().World().position.XY());
    GetObject().SetScale(0);
    Tween::ScaleTo(GetObject(), "appear", 0.35f, {1, 1});
    co_await Seconds{0.7f};
    Tween::RotateBy(GetObject(), "work", 0.25f, -14, Tween::Loop::PingPong);
    co_await Seconds{0.5f};
    AudioManager::Play(AudioPlayID::Working, here);
    for (;;) {
        Effects::Play(ParticleSystemConfig::WorkerDoingRelease, here, 0.6f);
        co_await Seconds{1};
    }
}
