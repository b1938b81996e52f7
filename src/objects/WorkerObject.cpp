/*
 * Gives a thing of the board a store of working seconds that jobs draw on. SetToWork takes a share
 * and hides him, and SetToIdle brings him back or, with less than one second left, ends him
 * through UseUp. A job has to call both, in this order, since isWorking bars him from further work
 * in between.
 */
#include "objects/WorkerObject.h"
#include "board/DrawnObject.h"
#include "definitions/MatchObjectDefinition.h"
#include "motion/Tween.h"
#include "objects/BuildSite.h"
#include "objects/Worker.h"
#include "persistence/ObjectRecord.h"

bool WorkerObject::IsOf(const MatchObjectDefinition& kind) {
    return kind.IsBoostWR();
}
int WorkerObject::WholeTime() const {
    return int(Thing().OriginalDefinition()->Delay);
}
bool WorkerObject::IsCanWorker() const {
    const DrawnObject& he = Thing();
    return !he.Dead() && !he.InFog() && !he.Isolated() && workingTimeLeft >= 1 && !isWorking;
}

void WorkerObject::Start() {
    if (!Thing().LoadedFromSave()) workingTimeLeft = WholeTime();
    // A share is taken off when the work begins, so a save made during his last job holds 0, and
    // he is used up here after loading.
    if (workingTimeLeft < 1) UseUp();
    Worker::OnChanged->Raise();
}

bool WorkerObject::Tapped() {
    if (IsCanWorker()) OnAsk->Raise(*this);
    return true;
}

void WorkerObject::Dragged(bool begins) {
    if (begins) ObjectTweens::Stop(Thing().Root(), "tobuild");
}

// With 300 seconds in him and 500 needed he gives 300, and 200 is returned. With 120 needed he
// keeps 180 and returns 0. A refusal changes nothing.
int WorkerObject::SetToWork(int secondsNeeded) {
    if (!IsCanWorker()) return -1;
    const int share = std::min(workingTimeLeft, secondsNeeded);
    workingTimeLeft -= share;
    isWorking = true;
    Thing().SetMatchState(MatchStateID::Idle);
    Tween::ScaleTo(Thing(), "toworking", 0.25f, {0.01f, 0.01f});
    Worker::OnChanged->Raise();
    return secondsNeeded - share;
}
void WorkerObject::SetToIdle() {
    // Cleared before the signals, so that listeners find him free. OnFree comes last, when he is
    // on his way home, and not at all for one who is used up.
    isWorking = false;
    Worker::OnChanged->Raise();
    if (workingTimeLeft < 1) return UseUp();
    Tween::EaseBackToOriginalScale(Thing());
    GoHome();
    OnFree->Raise(*this);
}
void WorkerObject::GoHome() {
    if (!Thing().GetMetaCell()) return;
    Thing().SetTargetMetaCell(Thing().GetMetaCell());
    Thing().TrySwitchToSwooping();
}
void WorkerObject::UseUp() {
    // What follows him and his place are read before he is destroyed.
    const std::string left = Thing().OriginalDefinition()->DelayFinishTo;
    const WorldPoint at = Thing().Position2D();
    Thing().DestroyDrawnObject(DeathReasonID::PurposeFulfilled);
    if (!left.empty()) DrawnObject::CreateAtPointAndSwoopToFreeCell(left, at);
}
// Whoever could use him, while he is dragged.
std::vector<Ref<DrawnObject>> WorkerObject::FindBoostTargets() const {
    std::vector<Ref<DrawnObject>> targets;
    for (const Ref<DrawnObject>& thing : DrawnObject::GetCellObjectList())
        if (const Ref<BuildSite> site = thing->Part<BuildSite>(); site && site->CanBeFedWith(Thing()))
            targets.push_back(thing);
    return targets;
}

void WorkerObject::FillRecord(SaveData_DrawnObject& record) const {
    record.kind = SaveData_WorkerObject{workingTimeLeft};
}
void WorkerObject::ApplyRecord(SaveData_DrawnObject& record) {
    const auto* mine = std::get_if<SaveData_WorkerObject>(&record.kind);
    if (!mine) return;
    // The store may have become smaller since the save: 900 saved of a whole of 600 gives 600.
    workingTimeLeft = std::clamp(mine->workingTimeLeft, 0, WholeTime());
    record.kind = {};
}
