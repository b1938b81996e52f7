/*
 * Runs a mine through two counters: sizeIndex for the times it was worked in this round, loopIndex
 * for the rounds. A tap starts the short job work, whose end fills the LootBundle. When sizeIndex
 * reaches the row's Size and the loot is out, the mine shows its scaffold and the longer job of
 * BuildSite can begin. Its end resets sizeIndex and counts a round, and after the last round the
 * mine is replaced by the larger kind if it has one. The two jobs exclude each other, as working
 * needs CanLoop() to be false and building needs it to be true.
 */
#include "objects/MineObject.h"
#include "board/Board.h"
#include "board/DrawnObject.h"
#include "bridge/QZAnalyticsHelper.h"
#include "bridge/UPushNotification.h"
#include "definitions/CategoryID.h"
#include "definitions/GameActionHandler.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/PieceDefinitions.h"
#include "engine/Sequence.h"
#include "motion/ParticleManager.h"
#include "motion/Tween.h"
#include "objects/LootBundle.h"
#include "persistence/ObjectRecord.h"

namespace {
constexpr int WorkSeconds = 3;
constexpr const char* Dust = ParticleSystemConfig::MineCollectRelease;

const PiecesMineDefinition* RowOf(const MatchObjectDefinition& kind) {
    // The key is the template with the level behind it, so level 2 of a template "X" is looked up
    // as "X2".
    return PiecesMineDefinition::GetDefinition(kind.Template + std::to_string(kind.ItemLevel));
}
} // namespace

MineObject::MineObject()
    : BuildSite({.notification = PushMessageID::BuildMine, .needsWorker = true}),
      work(*this, {.needsWorker = true, .clock = TimedJob::Clock::None}, [this] { OnWorkFinish(); }) {}

bool MineObject::IsOf(const MatchObjectDefinition& kind) {
    return kind.HasCategory(CategoryID::mine) && RowOf(kind);
}
void MineObject::Awake() {
    // The other methods read row without checking it, so it has to be set before them. IsOf() lets
    // in only kinds that have one.
    row = RowOf(*Thing().OriginalDefinition());
}
void MineObject::Start() {
    ShowLook();
    ShowFence();
    // Work that was resumed from a save didn't come through ClickToCollect(), so its dust and
    // movement start here.
    if (work.Running()) ShowWork(true);
    TimedJob::OnBegun->Connect(*this, [this](const TimedJob& begun) {
        // The signal tells of other jobs too; only the own building job puts up the fence.
        if (&begun == &job) ShowFence();
    });
}

bool MineObject::CanLoop() const {
    return sizeIndex >= row->Size;
}
int MineObject::StarCount() const {
    return Thing().OriginalDefinition()->ItemLevel;
}
float MineObject::StarFillAmount() const {
    // After 1 of 4 rounds this is 0.25. A mine without rounds has Loop 0 and must not divide by
    // it.
    return row->Loop > 0 ? float(loopIndex) / float(row->Loop) : 0;
}

// ---- Working

bool MineObject::Tapped() {
    if (work.Running()) return true;
    // While it is built or worked out, the tap belongs to the building site; otherwise it is about
    // working.
    if (job.Running() || CanLoop()) return BuildSite::Tapped();
    if (OnAskToWork->Heard())
        OnAskToWork->Raise(*this);
    else
        ClickToCollect();
    return true;
}
void MineObject::ClickToCollect() {
    // The answer to the question may come late, so all is checked again. Begin() stands last, so
    // that it isn't tried when one of the others forbids it.
    if (work.Running() || job.Running() || CanLoop() || HasLoot() || !work.Begin(WorkSeconds, row->Price)) return;
    ShowWork(true);
    QZAnalyticsHelper::TrackEvent_MineCollect(Thing().GetPrefabName());
}
void MineObject::ShowWork(bool on) {
    if (!on) {
        ParticleManager::RemoveLoopedParticlesFrom(Dust, Thing());
        return Tween::StopTweensOn(Thing());
    }
    ParticleManager::AddLoopedParticlesTo(Dust, Thing());
    const Vec2 rest = Thing().RestingScale();
    Tween::ScaleTo(Thing(), "work", 0.3f, {rest.x * 1.1f, rest.y * 1.2f}, Tween::Loop::PingPong);
}

void MineObject::OnWorkFinish() {
    ShowWork(false);
    // Counted before the loot is filled in, because LootTaken() asks CanLoop() and must see this
    // time included.
    ++sizeIndex;
    auto& loot = Thing().Add<LootBundle>();
    loot.Clear();
    for (std::string& name : row->CollectStepPiecesRewards(*Thing().OriginalDefinition()))
        loot.AddPrefabLoot(std::move(name));
    QZAnalyticsHelper::recordCoreAction("cut");
    GameActionHandler::RegisterAction({.type = GameActionTypeID::UseMine, .kind = Thing().OriginalDefinition()});
    // Without loot no bundle will be emptied that could call it.
    if (!loot.HasLoot()) LootTaken();
}
RewardItem MineObject::StepReward() const {
    const RewardItem ofKind = BuildSite::StepReward();
    return ofKind ? ofKind : row->StepCurrencyRewards;
}
void MineObject::LootTaken() {
    BuildSite::LootTaken();
    // The scaffold shows only when the last loot is out, so the look changes here and not at the
    // end of the work.
    if (CanLoop()) ChangeLook();
}

// ---- Building it anew

bool MineObject::IsCanBuild() const {
    // spawnReplaceEffect is set while ChangeLook() runs, so building waits until the mine has
    // grown back.
    return BuildSite::IsCanBuild() && CanLoop() && !HasLoot() && !Thing().spawnReplaceEffect;
}
bool MineObject::IsInLastRound() const {
    // With Loop 3 this holds from loopIndex 2 on. With Loop 0 it holds from the start, which is
    // why WhatComes() checks Loop first.
    return loopIndex + 1 >= row->Loop;
}
const MatchObjectDefinition& MineObject::WhatComes() const {
    return row->Loop > 0 && IsInLastRound() ? BuildSite::WhatComes() : *Thing().OriginalDefinition();
}
// What it becomes in the end takes longer.
int MineObject::GetDelay() const {
    // A row with 600 and a kind with 3600 give 600 in the earlier rounds and 4200 in the last.
    return row->Delay + (IsInLastRound() ? int(Thing().OriginalDefinition()->Delay) : 0);
}
std::optional<PrefabItem> MineObject::Price() const {
    return PrefabItem();
}
void MineObject::OnBuildFinish() {
    sizeIndex = 0;
    QZAnalyticsHelper::recordCoreAction("build");
    const std::string& larger = Thing().OriginalDefinition()->DelayFinishTo;
    if (row->Loop > 0) ++loopIndex;
    // With Loop 3 the first two rounds only change the look, and the third replaces the mine.
    // After that this object is done with, hence the return. If there is no larger kind or the
    // replacing fails, it stays and can be worked again.
    if (row->Loop > 0 && loopIndex >= row->Loop && !larger.empty() && Thing().DestroyAndReplaceWith(larger)) return;
    ChangeLook();
}

// ---- How it looks

void MineObject::ShowLook() {
    std::string name = Thing().GetPrefabName();
    if (CanLoop() && !HasLoot()) name.pop_back(); // all of them have one scaffold
    if (const Ref<Picture> picture = Thing().GetPicture()) picture->name = name;
}
void MineObject::ShowFence() {
    // The fence follows the job: nothing happens when both agree, so it can be called at any time
    // without making a second one.
    if (job.Running() == bool(fence)) return;
    if (!job.Running()) return Scene::Instance().Destroy(*std::exchange(fence, nullptr));
    fence = GetObject().AddChild("Factoryfence");
    fence->SetPosition({0, 0, -0.02f});
    Picture& picture = fence->Add<Picture>();
    picture.name = "Factoryfence";
    picture.size = 2 * Board::TileW;
    picture.offset = {0, 0.215f * picture.size};
    Effects::Play(ParticleSystemConfig::MineBuildRelease, Thing().Position2D());
}
// It shrinks away, and grows again as what it is now.
void MineObject::ChangeLook() {
    constexpr float wait = 0.15f, seconds = 0.5f;
    Tween::StopTweensOn(Thing());
    Thing().spawnReplaceEffect = true;
    Effects::Play(ParticleSystemConfig::MatchEffect, Thing().Position2D(), 2);
    // The picture and the fence are swapped at scale zero, where nobody sees it: 0.15 seconds of
    // waiting, 0.5 shrinking, the swap, and 0.5 growing.
    Tweens::New(*this)
        .Wait(wait)
        .Append(GetObject(), seconds, ScaleTo({}))
        .Call([this] {
            ShowLook();
            ShowFence();
        })
        .Append(GetObject(), seconds, ScaleTo(Thing().RestingScale()))
        .OnEnd([this] { Thing().spawnReplaceEffect = false; });
}

// ---- What is saved

void MineObject::Removed() {
    BuildSite::Removed();
    work.Cancel();
}
void MineObject::FillRecord(SaveData_DrawnObject& record) const {
    // One worker flag is enough for both jobs, as they don't run at the same time.
    record.kind =
        SaveData_MineObject{loopIndex, sizeIndex, job.SavedEnd(), work.SavedEnd(), job.HasWorker() || work.HasWorker()};
}
void MineObject::ApplyRecord(SaveData_DrawnObject& record) {
    const auto* mine = std::get_if<SaveData_MineObject>(&record.kind);
    if (!mine) return;
    loopIndex = std::max(0, mine->loopIndex);
    sizeIndex = std::max(0, mine->sizeIndex);
    // GetDelay() depends on loopIndex, so the counters are restored before the job. The work is
    // resumed only when no building is.
    job.Resume(mine->delayToUpdateTimer, GetDelay(), mine->isUseWorker);
    if (!job.Running()) work.Resume(mine->collectTime, WorkSeconds, mine->isUseWorker);
    record.kind = {};
}
