/*
 * Runs a building site that may first need four pieces of a source kind before BuildSite's job
 * takes over. Awake decides whether there is a source, Start lays out its four places, and food of
 * that kind goes to CollectSource, which flies it to the next place. When the job is done,
 * OnBuildFinish replaces the site with what was built and raises OnBuilt. Install connects merges
 * to the question whether to build, and the record methods carry count, end time and worker
 * through a save.
 */
#include "objects/BuildObject.h"
#include "board/Board.h"
#include "board/DrawnObject.h"
#include "bridge/QZAnalyticsHelper.h"
#include "bridge/UPushNotification.h"
#include "definitions/CategoryID.h"
#include "definitions/DiscoveryChain.h"
#include "definitions/MatchObjectDefinition.h"
#include "engine/Quiet.h"
#include "engine/Random.h"
#include "engine/Sequence.h"
#include "motion/SkeletonAnimator.h"
#include "objects/UIPanel_Castle.h"
#include "persistence/ObjectRecord.h"
#include "ui/AudioManager.h"

namespace {
constexpr std::string_view CastleTemplate = "MK_A";
// The four places in the corners of a castle's site, the rear one first.
constexpr Vec2 Corners[] = {{0, 0.5f}, {-0.5f, 0}, {0.5f, 0}, {0, -0.5f}};
static_assert(std::size(Corners) == BuildObject::SourceSlots);
constexpr float SourceSize = 0.72f * Board::TileW;

void SetSize(Picture& picture, float size) {
    picture.size = size;
    // The offset grows with the size, so small and large tokens keep the same footing.
    picture.offset = {0, 0.215f * size};
}
Picture& AddSource(Object& object, const std::string& name) {
    Picture& picture = object.Add<Picture>();
    picture.name = name;
    SetSize(picture, SourceSize);
    return picture;
}
} // namespace

BuildObject::BuildObject()
    : BuildSite({.notification = PushMessageID::BuildMonument, .needsWorker = true, .mayStop = true}) {}

bool BuildObject::IsOf(const MatchObjectDefinition& kind) {
    return kind.IsBuild() && !kind.HasCategory(CategoryID::mine);
}
void BuildObject::Awake() {
    const MatchObjectDefinition* castle =
        MatchObjectDefinition::GetDefinition(Thing().OriginalDefinition()->DelayFinishTo);
    // Leaves source empty for other buildings; the collecting code takes that as a sign that no
    // pieces are wanted.
    if (castle->Template != CastleTemplate || !castle->ChainObj) return;
    source = castle->ChainObj->GetPreNotNullBegin(castle);
    job.kind.notification = PushMessageID::BuildPiece;
}
void BuildObject::Start() {
    // The places must exist before the first piece is collected, because CollectSource reads its
    // target from them.
    ShowSources();
    if (const auto figure = GetObject().Get<Component_SkeletonAnimator>()) figure->Stop();
}
// A figure that isn't built yet.
void BuildObject::Tinge(Tint& tint) const {
    if (GetObject().Get<Component_SkeletonAnimator>()) tint.grey = 1;
}

bool BuildObject::Tapped() {
    // Taps are swallowed while a piece is in the air, so no panel opens on a count that the
    // picture doesn't show yet.
    if (flying > 0) return true;
    if (job.Running() || IsCollectComplete()) return BuildSite::Tapped();
    UIPanel_Tip_CreatCastle::Open(*this);
    return true;
}

// ---- Collecting

bool BuildObject::IsCanSourceCollect() const {
    return source && sources < SourceSlots && Thing().OnLivingLand();
}
bool BuildObject::CanBeFedWith(const DrawnObject& food) const {
    return (IsCanSourceCollect() && food.OriginalDefinition() == source) || BuildSite::CanBeFedWith(food);
}
void BuildObject::BeFedWith(DrawnObject& food) {
    // A source piece comes here even when no more fit; CollectSource then leaves it untouched.
    if (source && food.OriginalDefinition() == source) return CollectSource(food);
    BuildSite::BeFedWith(food);
}

void BuildObject::CollectSource(DrawnObject& food) {
    if (!IsCanSourceCollect()) return;
    // The place is taken at the start of the flight, so a second piece sent off meanwhile heads
    // for the next one.
    const int slot = sources++;
    ++flying;
    Object& picture = GetObject().AddChild("source");
    AddSource(picture, source->PrefabName).layer = SortingLayer::Above;
    // The flying picture takes over the food's position, so this has to come before the food is
    // destroyed.
    picture.SetWorldPosition(Vec3(food.DrawnObjectPosition2D()));
    food.DestroyDrawnObject(DeathReasonID::SourceCollected);
    // Picture and slot are children of the same object, so the slot's local position serves as the
    // target.
    const Vec3 there = slots[std::size_t(slot)]->Local().position;
    Tweens::New(*this).Append(picture, 0.45f, MoveTo(there)).OnEnd([this, &picture] {
        Scene::Instance().Destroy(picture);
        // Lowered before ShowSources, which would otherwise still count this piece as on its way.
        --flying;
        ShowSources();
        QZAnalyticsHelper::recordCoreAction("buildcollect");
    });
}

// What is still missing lies on its place as a small grey token.
void BuildObject::ShowSources() {
    if (!source) return;
    // Creates only the places that are missing, so later calls just refresh the looks.
    for (std::size_t i = slots.size(); i < SourceSlots; ++i) {
        Object& slot = *slots.emplace_back(GetObject().AddChild("CastleAddCell" + std::to_string(i)));
        // In front of the site, and of the one behind it.
        slot.SetPosition({Corners[i].x * Board::TileW, Corners[i].y * Board::TileH, -0.01f * float(i + 1)});
        AddSource(slot, source->PrefabName);
    }
    for (int i = 0; i < SourceSlots; ++i) {
        const Ref<Picture> picture = slots[std::size_t(i)]->Get<Picture>();
        // With 3 counted and 1 still flying, the first two places look filled and the third turns
        // plain when its piece lands.
        const bool isThere = i < sources - flying;
        picture->tint.look = isThere ? Tint::Look::Plain : Tint::Look::Locked;
        SetSize(*picture, isThere ? SourceSize : SourceSize * 0.5f);
    }
}

// ---- Building

void BuildObject::OnBuildFinish() {
    // The definition is fetched while the site still stands; it is needed for OnBuilt after the
    // replacement.
    const MatchObjectDefinition& site = *Thing().OriginalDefinition();
    const Ref<DrawnObject> made = Thing().DestroyAndReplaceWith(site.DelayFinishTo);
    QZAnalyticsHelper::recordCoreAction("build");
    if (!made) return;
    AudioManager::Play("BuildingDone", made->Position2D());
    OnBuilt->Raise({site, *made});
}
bool BuildObject::ShouldDupe(const MatchObjectDefinition& kind) {
    // The dice are rolled last, so kinds that can't be doubled use up no random number.
    return kind.GetDupeCostGems() > 0 && kind.HasDupeChance() && Random::Play().Chance(kind.GetDupeChance());
}

void BuildObject::FillRecord(SaveData_DrawnObject& record) const {
    // The count includes pieces still in flight, so a save made meanwhile doesn't lose them.
    record.kind = SaveData_BuildObject{job.SavedEnd(), sources, job.HasWorker()};
}
void BuildObject::ApplyRecord(SaveData_DrawnObject& record) {
    const auto* mine = std::get_if<SaveData_BuildObject>(&record.kind);
    if (!mine) return;
    // Keeps the count within the four places: a saved 7 becomes 4, and a site without a source
    // gets 0.
    sources = source ? std::clamp(mine->curentSourceCount, 0, SourceSlots) : 0;
    job.Resume(mine->buildAppointmentFinishTime, GetDelay(), mine->isUseWorker);
    record.kind = {};
}

// What is built comes out of a merge: the question is asked at once. Where there is praise for many it comes after
// that, unless the player has gone on meanwhile.
void BuildObject::Install() {
    DrawnObject::OnMerged->Connect([](const DrawnObject::Merge& merge) {
        constexpr float praise = 1.6f;
        const Ref<BuildObject> site =
            merge.outputs.empty() || !merge.outputs[0] ? nullptr : merge.outputs[0]->Part<BuildObject>();
        if (!site) return;
        // The site may be gone or already at work when the delay is over, so both are checked at
        // the time of asking.
        const auto ask = [site] {
            if (site && site->IsWaiting()) OnAsk->Raise(*site);
        };
        if (merge.inputs < 5) return ask();
        Tweens::After(site->Thing(), praise, [ask] {
            // After a merge of five or more, a touch 1 second into the wait leaves only 0.6 since
            // then, and the question is dropped.
            if (Quiet::SinceTouch() > praise) ask();
        });
    });
}
