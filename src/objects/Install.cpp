#include "objects/Install.h"
#include "objects/LootBundle.h"
#include "objects/Obstacle.h"
#include "objects/OnTapBehavior.h"
#include "objects/TimedJob.h"
#include "objects/UIPanel_JumpTimePopup.h"
#include "objects/Worker.h"
#include "objects/WorkerObject.h"
#include "ui/Templates.h"

namespace {
void InstallJobs() {
    ObjectParts::Enter<WorkerObject>("WorkerObject", WorkerObject::IsOf);
    TimedJob::Install();
    Worker::Install();
    Templates::Add<UIPanel_JumpTimePopup>();
}
} // namespace

// What a thing carries is taken before anything else that a tap would do.
void InstallObjects() {
    ObjectParts::Enter<LootBundle>("LootBundle", {}, LootBundle::IsIn);
    ObjectParts::Enter<Obstacle>("Obstacle", Obstacle::IsOf);
    ObjectParts::Enter<Component_OnTapBehavior>("Component_OnTapBehavior", Component_OnTapBehavior::IsOf);
    InstallJobs();
}
