/*
 * Turns food of the castle's own chain into experience and levels, and lets the castle give loot
 * in a cycle of two timers. ClickToCollect starts work, whose end fills a LootBundle; only when
 * that has been taken does rest begin, and at its end the sparkle returns. The level picks the row
 * that sets price, loot and pause, so it has to be right before a row is looked up.
 */
#include "objects/CastleObject.h"
#include "board/CameraManager.h"
#include "board/DrawnObject.h"
#include "bridge/AnalyticsUtils.h"
#include "bridge/QZAnalyticsHelper.h"
#include "definitions/BranchDefinition.h"
#include "definitions/CategoryID.h"
#include "definitions/DiscoveryChain.h"
#include "definitions/GameActionHandler.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/PieceDefinitions.h"
#include "engine/Sequence.h"
#include "foundation/Game.h"
#include "motion/ParticleManager.h"
#include "objects/LootBundle.h"
#include "objects/UIPanel_Castle.h"
#include "persistence/ObjectRecord.h"
#include "ui/Toast.h"

namespace {
constexpr int WorkSeconds = 3;
constexpr const char* Sparkle = ParticleSystemConfig::CastleCanCollect;
} // namespace

CastleObject::CastleObject()
    : work(*this, {.needsWorker = true, .showsWorker = true, .clock = TimedJob::Clock::None},
           [this] { OnCollectFinish(); }),
      rest(*this, {.clock = TimedJob::Clock::None}, [this] { ShowReady(); }) {}

bool CastleObject::IsOf(const MatchObjectDefinition& kind) {
    return kind.Template == "MK_A" && kind.HasCategory(CategoryID::building);
}
bool CastleObject::HasNoUse(const MatchObjectDefinition& house) {
    if (!house.HasChain || house.Matchable()) return false;
    bool isAny = false;
    for (const Ref<CastleObject>& castle : DrawnObject::GetAllParts<CastleObject>()) {
        if (castle->Thing().OriginalDefinition()->EnglishChainName() != house.EnglishChainName()) continue;
        // One castle that can still grow settles it; with no castle of the chain at all the answer
        // is no as well.
        if (castle->IsUpLevel()) return false;
        isAny = true;
    }
    return isAny;
}
void CastleObject::Start() {
    ShowReady();
    // What follows is for a castle made in play, not for one that was loaded or came with a fresh
    // map.
    if (Thing().LoadedFromSave() || Thing().createdDuringFreshMapLoad) return;
    ParticleManager::Celebrate(Thing().Position2D(), Thing().OriginalDefinition()->Name(), ParticleManager::Grand);
    if (!Game::InAHomeArea()) return;
    if (const auto place = BranchDefinition::TryGetSort(Thing().OriginalDefinition()))
        QZAnalyticsHelper::OnHomeCastleJustBorn(Thing().GetPrefabName(), *place);
    AnalyticsUtils::TrackMainLine("home_castle", int(DrawnObject::GetAllParts<CastleObject>().size()));
}
const PiecesMakingDefinition* CastleObject::GetPieceDefinition() const {
    // Template MK_A at level 3 looks up MK_A3.
    return PiecesMakingDefinition::GetDefinition(Thing().OriginalDefinition()->Template + std::to_string(level));
}

// ---- Eating

int CastleObject::GetNextExp() const {
    const MatchObjectDefinition* kind = Thing().OriginalDefinition();
    const MatchObjectDefinition* before = kind->ChainObj ? kind->ChainObj->GetPreNotNullBegin(kind) : nullptr;
    // If the step before is worth 10, levels 1 to 4 need 30, 40, 50 and 60. The highest level
    // isn't tested here, so AddExp asks IsUpLevel itself.
    return before ? before->MKExp * (level + 2) : 0;
}
float CastleObject::StarFillAmount() const {
    const int next = GetNextExp();
    return next > 0 ? float(exp) / float(next) : 0;
}

bool CastleObject::CanBeFedWith(const DrawnObject& food) const {
    const MatchObjectDefinition& kind = *food.OriginalDefinition();
    const auto eats = [&](const CastleObject& castle) {
        const DrawnObject& thing = castle.Thing();
        return castle.IsUpLevel() && thing.OnLivingLand() &&
               thing.OriginalDefinition()->EnglishChainName() == kind.EnglishChainName();
    };
    if (!kind.HasChain || IsOf(kind) || !eats(*this)) return false;
    // The first match in the list takes the food, so two castles of a chain don't both accept it.
    for (const Ref<CastleObject>& castle : DrawnObject::GetAllParts<CastleObject>())
        if (eats(*castle)) return castle == this;
    return false;
}
// What it gains is its own at once; the thing that flies there is only to be seen.
void CastleObject::BeFedWith(DrawnObject& food) {
    constexpr float rise = 0.3f, fall = 0.45f;
    const int gained = food.OriginalDefinition()->MKExp;
    const WorldPoint from = food.DrawnObjectPosition2D(), here = Thing().Position2D();
    const Ref<Picture> look = food.GetPicture();
    Object& object = Thing().Root().AddChild("food");
    Picture& picture = object.Add<Picture>();
    picture.name = food.GetPrefabName();
    picture.layer = SortingLayer::Above;
    if (look) {
        picture.size = look->size;
        picture.offset = look->offset;
    }
    object.SetWorldPosition(Vec3(from));
    // Name, place, look and worth have to be read before this, as the food is given up here.
    food.DestroyDrawnObject(DeathReasonID::ReachedTarget);
    ++flying;
    // Added before the flight ends, so a record filled meanwhile already holds it.
    AddExp(gained);
    Tweens::New(*this)
        .Append(object, rise, MoveWorldTo(Vec3(from + Vec2{0, 0.8f})))
        .Append(object, fall, MoveWorldTo(Vec3(here + Vec2{0, 0.3f})), InQuad)
        .Join(object, fall, ScaleTo({0.3f, 0.3f}), InQuad)
        .OnEnd([this, &object] {
            Scene::Instance().Destroy(object);
            --flying;
        });
}
void CastleObject::AddExp(int amount) {
    constexpr float delay = 1.2f;
    if (amount < 1 || !IsUpLevel()) return;
    exp += amount;
    // One meal can lift it several levels, and the need is worked out anew after each. With 25 in
    // hand, 40 more and a step worth 10, the 65 pay 30 for level 2, and the 35 left fall short of
    // the next 40. A need of 0 must stop the loop, or it would climb to the top for nothing.
    for (int next = GetNextExp(); IsUpLevel() && next > 0 && exp >= next; next = GetNextExp()) {
        exp -= next;
        ++level;
    }
    // At the top the surplus is dropped and the tip shows what counted: at level 4 with 50 of 60,
    // a gain of 30 leaves 20 over and shows 10.
    if (!IsUpLevel()) amount -= std::exchange(exp, 0);
    Toast::ShowFlyIconTip(Thing().Position2D(), amount, "starBar_Mine2", delay);
}

// ---- Giving

bool CastleObject::Tapped() {
    if (work.Running()) return true;
    if (!IsCollect())
        UIPanel_Castle::Open(*this);
    else if (OnAsk->Heard())
        OnAsk->Raise(*this);
    else
        ClickToCollect();
    return true;
}
void CastleObject::ClickToCollect() {
    const PiecesMakingDefinition* row = GetPieceDefinition();
    // Until the loot is taken rest hasn't begun and IsCollect still says yes, so HasLoot is what
    // stops a second round.
    if (!row || work.Running() || !IsCollect() || HasLoot() || !work.Begin(WorkSeconds, row->Price)) return;
    QZAnalyticsHelper::TrackEvent_CastleCollect(Thing().GetPrefabName());
}
void CastleObject::CheckCastleToCollect() {
    constexpr float speed = 0.045f, near = 4.8f, seconds = 0.75f;
    for (const Ref<CastleObject>& castle : DrawnObject::GetAllParts<CastleObject>()) {
        if (!castle->IsCollect() || castle->work.Running() || castle->HasLoot() || !castle->Thing().OnLivingLand())
            continue;
        // The camera takes its time and the castle may be gone by then, so each step tests it
        // again.
        const auto tap = [castle] {
            if (castle) castle->Thing().Tapped();
        };
        const auto comeNear = [castle, tap] {
            CameraManager& view = CameraManager::Instance();
            if (castle) view.MoveAndScaleCamera(view.Position(), view.Zoom(), near, seconds, tap);
        };
        return CameraManager::Instance().SwoopTo(castle->Thing().Position2D(), comeNear, speed);
    }
}
void CastleObject::OnCollectFinish() {
    auto& loot = Thing().Add<LootBundle>();
    loot.Clear();
    if (const PiecesMakingDefinition* row = GetPieceDefinition())
        for (std::string& name : row->CollectDrop(*Thing().OriginalDefinition())) loot.AddPrefabLoot(std::move(name));
    QZAnalyticsHelper::recordCoreAction("cut");
    GameActionHandler::RegisterAction({.type = GameActionTypeID::UseMonument, .kind = Thing().OriginalDefinition()});
    // With nothing to take, this call is what lets rest begin.
    if (!loot.HasLoot()) LootTaken();
}
RewardItem CastleObject::StepReward() const {
    const PiecesMakingDefinition* row = GetPieceDefinition();
    return row ? row->StepRewards : LootBearer::StepReward();
}
void CastleObject::LootTaken() {
    LootBearer::LootTaken();
    if (const PiecesMakingDefinition* row = GetPieceDefinition()) rest.Begin(row->Delay);
    // Comes after rest has begun, so that IsCollect is false and the sparkle goes out. Without a
    // row there is no pause and it stays.
    ShowReady();
}
void CastleObject::ShowReady() {
    // Taken off first, so that calling this again doesn't pile up sparkles.
    ParticleManager::RemoveLoopedParticlesFrom(Sparkle, Thing());
    if (IsCollect()) ParticleManager::AddLoopedParticlesTo(Sparkle, Thing());
}

// ---- What is saved

void CastleObject::Removed() {
    work.Cancel();
    rest.Cancel();
}
void CastleObject::FillRecord(SaveData_DrawnObject& record) const {
    record.kind = SaveData_CastleObject{level, exp, rest.SavedEnd(), work.SavedEnd()};
}
void CastleObject::ApplyRecord(SaveData_DrawnObject& record) {
    const auto* mine = std::get_if<SaveData_CastleObject>(&record.kind);
    if (!mine) return;
    // A level outside 1 to 5 is pulled back into range before the row is looked up by it.
    level = std::clamp(mine->curentLevel, 1, MaxLevel);
    exp = std::max(0, mine->exp);
    work.Resume(mine->collectTime, WorkSeconds);
    const PiecesMakingDefinition* row = GetPieceDefinition();
    // Rest follows work in the cycle, so it isn't resumed while work still runs.
    if (row && !work.Running()) rest.Resume(mine->delayToCollectTime, row->Delay);
    // This empties what mine points to, so it has to come last.
    record.kind = {};
}
