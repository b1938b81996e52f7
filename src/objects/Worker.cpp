/*
 * Keeps the list of workers and lends them to jobs. Send and PopWorkerToDo bind a worker to a
 * thing's guid until an end time; SetToWork moves that end, and SetToIdle unties him. Nothing runs
 * when a time is over: IsIdle compares with the clock whenever somebody asks. Pool() first drops a
 * hired one who is due to leave, while *pool is the bare list.
 */
#include "objects/Worker.h"
#include "board/Board.h"
#include "board/CameraManager.h"
#include "board/DrawnObject.h"
#include "definitions/MatchObjectDefinition.h"
#include "engine/Sequence.h"
#include "foundation/Clock.h"
#include "foundation/DevTools.h"
#include "foundation/Terms.h"
#include "motion/EffectManager.h"
#include "motion/Effects.h"
#include "objects/Component_ArrowTip.h"
#include "objects/TapCalls.h"
#include "objects/TimedJob.h"
#include "persistence/SavedModules.h"
#include "ui/Toast.h"

// Each of the three is enough. A worker whose time has passed keeps his target, so
// GetWorkerByTagret still finds him until another job takes him or SetToIdle unties him.
bool Worker::IsIdle() const {
    return target == 0 || busyUntil <= TimerService::UtcNow() || !DrawnObject::TryGetFromGuidMap(target);
}

// The hired one leaves when his days are over and his job is done.
std::vector<Worker>& Worker::Pool() {
    // Erasing moves the others in the vector, so a Worker pointer taken before a call of Pool()
    // may be stale after it.
    if (!HasExtraWorker()) std::erase_if(*pool, [](const Worker& one) { return one.name == Extra && one.IsIdle(); });
    return *pool;
}
bool Worker::HasExtraWorker() {
    return hired->Left() > 0;
}
Worker* Worker::GetWorkerByTagret(const DrawnObject& target) {
    const auto found = std::ranges::find(*pool, target.Guid(), &Worker::target);
    return found == pool->end() ? nullptr : &*found;
}
int Worker::IdleCount() {
    return int(std::ranges::count_if(Pool(), &Worker::IsIdle));
}
std::string Worker::GetUIWorkerInfo() {
    return std::to_string(IdleCount()) + "/" + std::to_string(WorkerCount());
}

// ---- For jobs

bool Worker::Send(DrawnObject& target, DateTime end) {
    // A thing that has a worker keeps him and only gets the new end, so one job doesn't bind two.
    Worker* worker = GetWorkerByTagret(target);
    if (!worker) {
        const auto idle = std::ranges::find_if(Pool(), &Worker::IsIdle);
        if (idle == pool->end()) return false;
        worker = &*idle;
    }
    worker->target = target.Guid();
    worker->busyUntil = end;
    OnChanged->Raise();
    return true;
}
bool Worker::PopWorkerToDo(DrawnObject& target, DateTime end) {
    if (Send(target, end)) return true;
    if (pool->empty()) {
        Toast::ShowScreenFlyTip(Say("message.error.action"));
        for (const Ref<DrawnObject>& helper : DrawnObject::GetDefObject("Worker1")) Component_ArrowTip::Point(*helper);
        return false;
    }
    Toast::ShowScreenFlyTip(Say("message.error.workerBusy"));
    // Send has failed and the pool isn't empty, so nobody is idle: each has a target that the guid
    // map still knows, and there can't be null.
    const Worker& first = *std::ranges::min_element(*pool, {}, &Worker::busyUntil);
    const Ref<DrawnObject> there = DrawnObject::TryGetFromGuidMap(first.target);
    if (const Ref<TimedJob> job = TimedJob::Of(*there)) job->OfferSkip(true);
    CameraManager::Instance().SetFollowTarget(*there, true);
    CameraManager::Instance().SetCameraCenterOffset({});
    return false;
}
void Worker::SetToWork(const DrawnObject& target, DateTime end) {
    if (Worker* worker = GetWorkerByTagret(target)) worker->busyUntil = end;
}
void Worker::SetToIdle(const DrawnObject& target) {
    if (Worker* worker = GetWorkerByTagret(target)) worker->target = 0;
    OnChanged->Raise();
}

// ---- How many there are

// A number that is taken belongs to somebody who was earned before the hired one left.
void Worker::AddWorkers() {
    // With w1, w2 and extra the count is 3, so the next is w4. Once extra has left, w1, w2 and w4
    // are three again; w4 is taken, and the next becomes w5.
    std::size_t number = pool->size() + 1;
    while (Contains(*pool, "w" + std::to_string(number), &Worker::name)) ++number;
    pool->push_back({.name = "w" + std::to_string(number)});
    OnChanged->Raise();
}
void Worker::AddExtraWorkersHasName(double days) {
    // The time comes first, because MeetExtra adds him only while some is left. Three days are
    // 259200 seconds.
    hired->Add(days * 86400);
    MeetExtra();
}
void Worker::MeetExtra() {
    if (HasExtraWorker() && !Contains(*pool, Extra, &Worker::name)) pool->push_back({.name = Extra});
    OnChanged->Raise();
}

// ---- What is saved

template <class Archive> void Worker::Fields(Archive& archive) {
    const int format = archive.Version(2);
    // Saving and loading share these lines: a writer takes the present end from until, a reader
    // overwrites it. Format 1 stops after the name, so such a worker comes back without a target,
    // and idle.
    auto until = std::uint64_t(busyUntil.UnixSeconds());
    archive(name);
    if (format < 2) return;
    archive(target, until);
    busyUntil = DateTime::FromUnixSeconds(std::int64_t(std::min<std::uint64_t>(until, INT64_MAX)));
}

void Worker::AfterLoad() {
    std::set<std::string> known;
    // One of each name stays. Unlike in Pool(), the hired one goes even in the middle of a job.
    // The paid time must have been loaded by now, since HasExtraWorker asks for it.
    std::erase_if(*pool, [&](const Worker& one) {
        return !known.insert(one.name).second || (one.name == Extra && !HasExtraWorker());
    });
    MeetExtra();
    // Up to three earned ones stay as they are. Four or more shrink to w1 and w2, and extra if he
    // is there.
    if (std::ranges::count_if(*pool, [](const Worker& one) { return one.name != Extra; }) <= WorkerLimit) return;
    std::vector<Worker> kept;
    for (const char* name : {"w1", "w2", Extra}) {
        const auto known = std::ranges::find(*pool, name, &Worker::name);
        if (known != pool->end())
            kept.push_back(*known);
        else if (name != Extra)
            kept.push_back({.name = name});
    }
    *pool = std::move(kept);
}

void Worker::SaveHired() {
    PlayerDataPrefs::Instance().SetLong("exWorkerTime", hired->end.Ticks());
    PlayerDataPrefs::Instance().SetLong("exWorkerSeconds", std::int64_t(std::ceil(hired->seconds)));
}
// Long ago it wasn't saved for how long he was hired.
void Worker::LoadHired() {
    constexpr std::int64_t mostSold = 4 * 7 * 86400;
    PlayerDataPrefs& prefs = PlayerDataPrefs::Instance();
    // Without the key four weeks are taken, 2419200 seconds.
    const std::int64_t seconds = prefs.HasKey("exWorkerSeconds") ? prefs.GetLong("exWorkerSeconds") : mostSold;
    *hired = {DateTime::FromTicks(prefs.GetLong("exWorkerTime")),
              double(std::clamp<std::int64_t>(seconds, 0, INT32_MAX))};
}

namespace {
// One who was found on the board joins the others.
void TakeIn(DrawnObject& worker) {
    if (!worker.Definition()->CanCollect) return;
    // Place and name are copied now: the thing is destroyed before the picture sets out, 0.1
    // seconds later.
    const WorldPoint at = worker.Position2D();
    const std::string name = worker.GetPrefabName();
    Worker::AddWorkers();
    worker.DestroyDrawnObject(DeathReasonID::ReachedTarget);
    Effects::Play(ParticleSystemConfig::CurrencyTounched, at);
    constexpr float wait = 0.1f; // their counter comes with the first of them
    Tweens::After(*Board::Current(), wait, [at, name] {
        EffectManager::Fly({.icon = name, .to = "btn_Farmer_Add", .from = at, .way = EffectManager::Way::Leap});
    });
}
} // namespace

void Worker::Install() {
    TapCalls::Add("CustomCall_TapWorker", TakeIn);
    DevTools::AddState("workers", [] { return GetUIWorkerInfo(); });
    SavedModules::Add({.key = "exWorkerTime", .saveValues = SaveHired, .loadValues = LoadHired});
    SavedModules::Add({.key = "mk_worker",
                       .save =
                           [](QZBinaryWriter& writer) {
                               writer.Version(1);
                               writer(std::uint16_t(pool->size()));
                               for (const Worker& worker : *pool) writer(worker);
                           },
                       .load =
                           [](QZBinaryReader& reader) {
                               reader.Version(1);
                               pool->clear();
                               for (int left = reader.Read<std::uint16_t>(); left > 0; --left)
                                   reader(pool->emplace_back());
                           },
                       .loadValues = AfterLoad});
}
