/*
 * Enters the object parts with the tests that decide which things get them, and connects the rules
 * that tie these parts to spawning, merging, dying and the new day. InstallObjects runs it all:
 * the parts in a fixed order with the timed jobs among them, then the tap calls, then the
 * listeners. The film functions answer TimedJob's hooks and know a job by its name, so they can
 * cope with one that has ended in the meantime.
 */
#include "objects/Install.h"
#include "board/CameraManager.h"
#include "board/DrawnObject.h"
#include "board/LootOrb.h"
#include "definitions/CategoryID.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/ObstacleDefinition.h"
#include "definitions/Remote.h"
#include "foundation/Convert.h"
#include "foundation/TimerSystem.h"
#include "motion/AutoPlayParticle.h"
#include "motion/Effects.h"
#include "objects/Arrivals.h"
#include "objects/Belongings.h"
#include "objects/BuildObject.h"
#include "objects/CastleObject.h"
#include "objects/Chests.h"
#include "objects/Component_ArrowTip.h"
#include "objects/Component_Makings.h"
#include "objects/CurrencyPieces.h"
#include "objects/DragMomentum.h"
#include "objects/EventScoreSceneIconManager.h"
#include "objects/Homecoming.h"
#include "objects/ItemsDiscovered.h"
#include "objects/LootBundle.h"
#include "objects/MineObject.h"
#include "objects/MistBalloon.h"
#include "objects/NPCObject.h"
#include "objects/ObstacleObject.h"
#include "objects/OnTapBehavior.h"
#include "objects/Plant.h"
#include "objects/QZProgressionDupeController.h"
#include "objects/SeasonCrop.h"
#include "objects/SimpleTaps.h"
#include "objects/TapCalls.h"
#include "objects/TapsLeft.h"
#include "objects/TimedJob.h"
#include "objects/UIPanel_Castle.h"
#include "objects/UIPanel_ChestTip.h"
#include "objects/UIPanel_JumpTimePopup.h"
#include "objects/WindCarried.h"
#include "objects/Worker.h"
#include "objects/WorkerFigure.h"
#include "objects/WorkerObject.h"
#include "ui/AdManager.h"
#include "ui/Templates.h"

namespace {
// One film in some hours shortens what is at work on the board. When the last was seen is kept under its own name.
constexpr const char* FilmKey = "BuildJumpTime";
// Anything below 2 seconds, also the default of 0, counts as not set and becomes 10800, which is
// three hours.
double SecondsBetweenFilms() {
    const int seconds = RemoteConfig::Int("ad_build_time", 0, 0);
    return seconds < 2 ? 10800 : seconds;
}
// None comes from the check on the time since the last film; Later means that this check passed
// but no film can be shown right now. WatchFilm gives up on None alone, and leaves Later to
// PlayAd.
TimedJob::Film FilmToShorten() {
    if (!AdManager::JustifyCanWatchADNow(FilmKey, SecondsBetweenFilms(), TimerService::UtcNow()))
        return TimedJob::Film::None;
    return AdManager::CanShowAD_Normal() ? TimedJob::Film::Ready : TimedJob::Film::Later;
}
// Looks only through the running jobs, so a finished one comes back as an empty Ref, and callers
// have to allow for that.
Ref<TimedJob> FindJob(const std::string& name) {
    for (const Ref<TimedJob>& job : TimedJob::AllRunning())
        if (job->Name() == name) return job;
    return {};
}
// Buttons that were shown before the last one still ask for it.
void WatchFilm(const std::string& name, std::function<void()> seen) {
    if (FilmToShorten() == TimedJob::Film::None) return;
    // The job is looked up anew at each call instead of being kept: it may end before the film
    // does, and then this gives 0 and the view below doesn't move.
    const auto secondsLeft = [name] {
        const Ref<TimedJob> job = FindJob(name);
        return job ? job->SecondsLeft() : 0;
    };
    const auto show = [name] {
        const Ref<TimedJob> job = FindJob(name);
        if (const Ref<DrawnObject> thing = job ? job->Thing() : Ref<DrawnObject>())
            CameraManager::Instance().SwoopTo(thing->Position2D());
    };
    // With no more than watchADMinusTimePer seconds left the list is empty. Otherwise it names the
    // thing at work, or a clock icon for a job without a thing.
    const auto whatWaits = [name, secondsLeft]() -> std::vector<RewardItem> {
        if (secondsLeft() <= TimedJob::watchADMinusTimePer) return {};
        const Ref<DrawnObject> thing = FindJob(name)->Thing();
        return {{thing ? thing->GetPrefabName() : "icon_Clock", 1}};
    };
    AdManager::PlayAd(
        AdManager::ADTag::BuildJumpTime,
        [seen = std::move(seen)] {
            // Written when the film reports back, not when it starts, and before seen runs, so
            // that FilmToShorten already counts from this film if it is asked from there.
            AdManager::SaveAD_DateTime(FilmKey, TimerService::UtcNow());
            seen();
        },
        {.gives = whatWaits, .term = "window.timerComplete.message.ad", .secondsLeft = secondsLeft, .show = show});
}

void InstallJobs() {
    TimedJob::FilmToShorten.Answer(FilmToShorten);
    TimedJob::WatchFilm.Answer(WatchFilm);
    ObjectParts::Enter<ObstacleObject>("ObstacleObject", ObstacleObject::IsOf);
    ObjectParts::Enter<BuildObject>("BuildObject", BuildObject::IsOf);
    ObjectParts::Enter<MineObject>("MineObject", MineObject::IsOf);
    ObjectParts::Enter<CastleObject>("CastleObject", CastleObject::IsOf);
    ObjectParts::Enter<NPCObject>("NPCObject", NPCObject::IsOf);
    ObjectParts::Enter<WorkerObject>("WorkerObject", WorkerObject::IsOf);
    ObjectParts::Enter<Plant>("Plant", Plant::IsOf);
    // The list is built anew at each question. A mine's flag is true once CurentSize differs from
    // 0 or StarFillAmount is above 0; with both at 0 it is false.
    ObstacleDefinition::MinesOnBoard.Answer([] {
        std::vector<ObstacleDefinition::Mine> mines;
        for (const Ref<MineObject>& mine : DrawnObject::GetAllParts<MineObject>())
            mines.push_back(
                {mine->Thing().OriginalDefinition(), mine->CurentSize() != 0 || mine->StarFillAmount() > 0});
        return mines;
    });
    TimedJob::Install();
    Worker::Install();
    WorkerFigure::Install();
    BuildObject::Install();
    Homecoming::Install();
    Templates::Add<UIPanel_JumpTimePopup>();
    Templates::Add<UIPanel_Castle>();
    Templates::Add<UIPanel_Tip_Castle>();
    Templates::Add<UIPanel_Tip_CreatCastle>();
}

void PointAtFinishedOrder(DrawnObject& thing) {
    constexpr float seconds = 8;
    // Names that begin with RC_ get an arrow for 8 seconds, instead of the 5 that Point takes by
    // default.
    if (thing.GetPrefabName().starts_with("RC_")) Component_ArrowTip::Point(thing, seconds);
}
// To be opened: those that don't can become more.
void LetChestsGlint(DrawnObject& thing) {
    const MatchObjectDefinition& kind = *thing.OriginalDefinition();
    if (kind.HasCategory(CategoryID::chest) && !kind.Matchable())
        thing.GetObject().Add<Component_AutoPlayParticle>(ParticleSystemConfig::UnMatchOrTopLevelEffect, RangeI(4, 11));
}
void LookAtTheSeason() {
    for (const Ref<SeasonCrop>& crop : DrawnObject::GetAllParts<SeasonCrop>()) crop->SeasonCropChange();
}
void InstallTaps() {
    InstallSimpleTaps();
    CurrencyPieces::Install();
    Chests::Install();
    MistBalloon::Install();
    QZProgressionDupeController::Install();
    TapCalls::Add("CustomCall_PushPackgae", Component_Makings::OnClickPushPack);
    Templates::Add<UIPanel_OpenChest>();
    Templates::Add<UIPanel_ChestTip>();
    Templates::Add<UIPanel_Bag>();
}
// What came to hang on a thing while that went into a merge is the player's: a balloon brings it.
void KeepLoot(DrawnObject& thing) {
    const DeathReasonID reason = thing.DeathReason();
    const Ref<LootBundle> loot = thing.Part<LootBundle>();
    // Both sides of a merge count, master and slave; loot on a thing that dies for another reason
    // brings no orb from here.
    if (!loot || (reason != DeathReasonID::MasterMatched && reason != DeathReasonID::SlaveMatched)) return;
    for (const std::string& name : loot->PrefabLoot) LootOrb::Create(name);
}
void WatchThings() {
    DrawnObject::OnObjectDestroy->Connect(KeepLoot);
    // This comes at the start of the merge and KeepLoot at the destruction, so KeepLoot sees
    // PrefabLoot as it stands after OpenForMerge, with whatever was added since.
    DrawnObject::OnMergeStart->Connect([](DrawnObject& thing) {
        if (const Ref<LootBundle> loot = thing.Part<LootBundle>()) loot->OpenForMerge();
    });
    Arrivals::Install();
    Belongings::Install();
    EventScoreSceneIconManager::Install();
    CustomCalls::Install();
    DrawnObject::OnObjectSpawn->Connect(LetChestsGlint);
    DrawnObject::OnObjectSpawn->Connect(Component_ArrowTip::TryGuideArrow);
    DrawnObject::OnBecomeAlive->Connect(Component_ArrowTip::TryGuideArrow);
    DrawnObject::OnBecomeAlive->Connect([](DrawnObject& thing) {
        if (!thing.Part<ObstacleObject>()) ObstacleObject::ClearFogBeside(thing.Position2D());
    });
    DrawnObject::OnCreated->Connect(PointAtFinishedOrder);
    DrawnObject::OnCreated->Connect(Menu_ItemsDiscovered::TryItemDiscovered);
    DrawnObject::OnBecomeAlive->Connect(Menu_ItemsDiscovered::TryItemDiscovered);
    TimerSystem::Instance().RefreshOnNextDay.Connect(LookAtTheSeason);
}
} // namespace

// What a thing carries is taken before anything else that a tap would do.
void InstallObjects() {
    // The empty test means that no kind of thing gets this part for what it is: it is added in
    // play, or comes back when IsIn finds it in a saved record. LootBundle is entered the same
    // way.
    ObjectParts::Enter<Component_ArrowTip>("Component_ArrowTip", {}, Component_ArrowTip::IsIn);
    ObjectParts::Enter<LootBundle>("LootBundle", {}, LootBundle::IsIn);
    ObjectParts::Enter<SeasonCrop>("SeasonCrop", SeasonCrop::IsOf);
    // The jobs stand after LootBundle and before Component_OnTapBehavior. Moving this call would
    // change which part gets a tap first.
    InstallJobs();
    ObjectParts::Enter<Component_OnTapBehavior>("Component_OnTapBehavior", Component_OnTapBehavior::IsOf);
    ObjectParts::Enter<TapsLeft_Visualizer>("TapsLeft_Visualizer", TapsLeft_Visualizer::IsOf);
    ObjectParts::Enter<Component_DragMomentum>("Component_DragMomentum", Component_DragMomentum::IsOf);
    Component_WindCarried::Install();
    InstallTaps();
    WatchThings();
}
