/*
 * Clears an obstacle step by step, or opens it for things that it wishes for. Clear() begins a job
 * for one step, OnClearFinish() counts it in cleared and fills the LootBundle, and when that is
 * emptied LootTaken() pays the reward. inWork is the step that runs or ran last, cleared the last
 * finished one. TryUnlock() is the other way: it uses up things from the board and takes the whole
 * obstacle away at once. On a neighbour's island its going also lifts fog beside it.
 */
#include "objects/ObstacleObject.h"
#include "board/Board.h"
#include "board/DrawnObject.h"
#include "bridge/QZAnalyticsHelper.h"
#include "bridge/UPushNotification.h"
#include "definitions/Currencies.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/ObstacleDefinition.h"
#include "foundation/Game.h"
#include "motion/Effects.h"
#include "motion/Tween.h"
#include "objects/LootBundle.h"
#include "persistence/ObjectRecord.h"
#include "persistence/Player.h"
#include "ui/AudioManager.h"

namespace {
// A short step, and the last one, which can be skipped, shortened or given up.
const TimedJob::Kind Step{.needsWorker = true, .showsWorker = true, .clock = TimedJob::Clock::None};
const TimedJob::Kind LastStep{.notification = PushMessageID::RemoveObstacle,
                              .needsWorker = true,
                              .mayStop = true,
                              .showsWorker = true,
                              .clock = TimedJob::Clock::Plain};

// Seconds. The largest obstacle of a family takes as long as a lunch.
constexpr int QuickStep = 2, ShortStep = 3, LongStep = 2400;
bool IsLargest(const MatchObjectDefinition& kind) {
    // Only levels up to 11 of this template can take that long. The first category besides
    // "obstacle" is the family, and later ones aren't looked at. In a family with the levels 3, 5
    // and 7 only the 7 is the largest.
    if (kind.Template != "OB_A" || kind.ItemLevel > 11) return false;
    for (const std::string& family : kind.Categories) {
        if (family == "obstacle") continue;
        return std::ranges::none_of(MatchObjectDefinition::GetDefinitionsForCategory(family),
                                    [&](auto* other) { return other->ItemLevel > kind.ItemLevel; });
    }
    return false;
}
} // namespace

ObstacleObject::ObstacleObject() : job(*this, Step, [this] { OnClearFinish(); }) {
    // Asked anew each time, so the cost follows the step that comes next; without a further row it
    // is an empty item.
    job.cost = [this] {
        const ObstacleDefinition* row = NextStep();
        return row ? row->Price : PrefabItem();
    };
}

bool ObstacleObject::IsOf(const MatchObjectDefinition& kind) {
    return ObstacleDefinition::HasKey(kind.Template) || kind.IsSpecialObstacle() || kind.IsCantRemove();
}
bool ObstacleObject::IsNail() const {
    return !Thing().Definition()->Draggable;
}
int ObstacleObject::Steps() const {
    return Thing().OriginalDefinition()->ItemLevel;
}
const ObstacleDefinition* ObstacleObject::NextStep() const {
    // Rows count from 1: with 2 steps cleared, the third is next.
    return ObstacleDefinition::GetDefinition(Thing().OriginalDefinition()->Template, cleared + 1);
}
// Once it was begun. Whoever touches another is asked, and sees them there.
bool ObstacleObject::ShowsSteps() const {
    return CurentIndex() > 0 && !ProgressEmpty() && !HasLoot() && Thing().IsRightMetaCell();
}
bool ObstacleObject::IsSpecial() const {
    return Thing().OriginalDefinition()->IsSpecialObstacle();
}
// Nothing is left of it, however that came.
void ObstacleObject::Start() {
    // One that was saved after its last step with its loot already out goes now. Level 0 has no
    // steps, and without the first check it would vanish at once, as 0 >= 0.
    if (Steps() > 0 && cleared >= Steps() && !HasLoot()) Thing().DestroyDrawnObject(DeathReasonID::ReachedTarget);
}

// ---- Clearing

int ObstacleObject::LastStepSeconds() const {
    const MatchObjectDefinition& kind = *Thing().OriginalDefinition();
    const ObstacleDefinition* row = ObstacleDefinition::GetDefinition(kind.Template, Steps());
    // The largest of a family, and one without a row, take 2400 seconds, which is 40 minutes;
    // others take what their row says.
    return !row || IsLargest(kind) ? LongStep : row->Delay;
}
int ObstacleObject::StepSeconds() const {
    const int step = cleared + 1;
    const bool isQuick = Game::InAnEventArea() || Game::InAnNpcEventArea() || (step < 5 && Game::InAHomeArea());
    // At home an obstacle of 6 steps takes 2 seconds for each of the steps 1 to 4, 3 for the
    // fifth, and LastStepSeconds() for the sixth.
    if (step < Steps()) return isQuick ? QuickStep : ShortStep;
    // Who has just begun waits for nothing.
    const bool isNew = Game::InAHomeArea() && step <= 4 && PlayerLevel() <= 3;
    // Up to player level 3, an obstacle at home with at most 4 steps ends with a short step too.
    return isNew ? ShortStep : LastStepSeconds();
}

bool ObstacleObject::Tapped() {
    // The tap is taken, so that nothing else comes of it.
    if (Thing().OriginalDefinition()->IsCantRemove()) return true;
    if (job.Running()) {
        if (ProgressEmpty()) job.Tapped();
    } else if (OnAsk->Heard())
        OnAsk->Raise(*this);
    else if (IsSpecial())
        TryUnlock();
    else
        Clear();
    return true;
}

void ObstacleObject::Clear() {
    const ObstacleDefinition* row = NextStep();
    // Loot that still lies in it has to come out before the next step.
    if (!row || job.Running() || HasLoot()) return;
    // Only missing energy leads to an offer, and only when energy isn't free just now. If no offer
    // is made, Begin() still decides about the price.
    const bool isTooDear = UIHelper::GetCurrencyIDByString(row->Price.name) == CurrencyID::Energy &&
                           !Currencies::IsFree(CurrencyID::Energy) &&
                           Currencies::GetCurrencyAmount(CurrencyID::Energy) < row->Price.num;
    if (isTooDear && OfferEnergy()) return;
    // On a neighbour's island one step clears all of it.
    const int step = Game::InAnNpcEventArea() ? Steps() : cleared + 1;
    job.kind = step >= Steps() ? LastStep : Step;
    // The step is noted before the job begins and put back when it refuses, so that a refused step
    // leaves nothing changed.
    const int before = std::exchange(inWork, step);
    if (!job.Begin(StepSeconds(), row->Price)) {
        inWork = before;
        return;
    }
    if (job.HasWorker())
        AudioManager::Play(AudioPlayID::WorkerArise, Thing().Position2D());
    else
        Effects::Play(ParticleSystemConfig::StunnedCirclingStars, Thing().Position2D() + Vec2{0, 0.62f});
}

void ObstacleObject::OnClearFinish() {
    // Comes first, because the drops, StepReward() and IsUsedUp() look at the finished step.
    cleared = inWork;
    auto& loot = Thing().Add<LootBundle>();
    for (std::string& name : ObstacleDefinition::Drop(*Thing().OriginalDefinition(), cleared))
        loot.AddPrefabLoot(std::move(name));
    QZAnalyticsHelper::recordCoreAction("cut");
    OnStepDone->Raise(*this);
    // With loot inside, the bundle calls LootTaken() and removes the obstacle once it is emptied.
    // Without any, both are done here, the reward first, as it needs the thing's place.
    if (loot.HasLoot()) return;
    LootTaken();
    if (IsUsedUp()) Thing().DestroyDrawnObject(DeathReasonID::ReachedTarget);
}
RewardItem ObstacleObject::StepReward() const {
    // The step just finished, so cleared without the + 1 of NextStep(). Its row's reward goes
    // before that of the kind.
    const ObstacleDefinition* row = ObstacleDefinition::GetDefinition(Thing().OriginalDefinition()->Template, cleared);
    return row && row->StepRewards ? row->StepRewards : LootBearer::StepReward();
}

// ---- Opening to things

// What merges just now becomes something else.
bool ObstacleObject::MayBeGiven(const DrawnObject& gift) {
    return gift.IsInLandToPlay() && gift.State() != MatchStateID::ReservedForMatch &&
           gift.State() != MatchStateID::Matching;
}
bool ObstacleObject::TryUnlock() {
    const std::vector<PrefabItem> wishes = Wishes(*Thing().OriginalDefinition());
    std::vector<Ref<DrawnObject>> given;
    // First everything is only gathered. If 3 are wished for and 2 are on the board, it returns
    // false and no thing has been touched.
    for (const PrefabItem& wish : wishes) {
        int missing = wish.num;
        for (const Ref<DrawnObject>& one : DrawnObject::GetDefObject(wish.name))
            if (missing > 0 && MayBeGiven(*one)) {
                given.push_back(one);
                --missing;
            }
        if (missing > 0) return false;
    }
    // An obstacle without wishes doesn't open for nothing.
    if (given.empty()) return false;
    constexpr float rise = 0.2f, way = 1, gone = 0.1f; // seconds
    for (const Ref<DrawnObject>& one : given) {
        if (const Ref<Picture> picture = one->GetPicture()) picture->layer = SortingLayer::Above;
        // Each gift rises for 0.2 seconds and then moves to the obstacle for 1. The second tween
        // starts from the end of the first, so they don't pull at the same time.
        Tween::MoveTo_Root(*one, "rise", rise, one->Position2D() + Vec2{0.25f, 0.3f},
                           [one, there = Thing().Position2D()] { Tween::MoveTo_Root(*one, "unlock", way, there, {}); });
        Tweens::After(*one, rise / 2, [one] { Tween::ScaleTo(one->Root(), "unlock", 0.8f, {0.4f, 0.4f}); });
        one->TrySetToSetToDying(DeathReasonID::Clear, gone, rise + way);
    }
    // The gifts get 0.2 + 1 = 1.2 seconds and the obstacle 1.3, so it goes after they have
    // arrived.
    Thing().TrySetToSetToDying(DeathReasonID::Clear, gone, rise + way + gone);
    // Whoever leaves before it has gone has paid for it, and finds the way open.
    isUnlocked = true;
    ClearFogBeside(Thing().Position2D());
    return true;
}

void ObstacleObject::Removed() {
    job.Cancel();
    Effects::Play(ParticleSystemConfig::ObstacleClearEmpty, Thing().Position2D());
    // TryUnlock() has already done it. A second call could find another fogged neighbour and open
    // a group that wasn't paid for.
    if (!isUnlocked) ClearFogBeside(Thing().Position2D());
}
void ObstacleObject::ClearFogBeside(WorldPoint at) {
    // Elsewhere the cell stays empty and nothing happens.
    const Ref<Cell> cell = Game::InAnNpcEventArea() ? Board::Current()->GetCell(at) : nullptr;
    if (!cell) return;
    // Looks at the four cells that share an edge, not at the diagonal ones. The first fogged one
    // decides, and only its group is cleared, even if another side is fogged too.
    for (const auto [x, y] : {std::pair{-1, 0}, {1, 0}, {0, -1}, {0, 1}})
        if (const Ref<Cell> next = Board::Current()->GetCell(cell->XIndex() + x, cell->YIndex() + y);
            next && next->Fogged())
            return Board::Current()->ClearFog(next->FogGroup());
}

void ObstacleObject::FillRecord(SaveData_DrawnObject& record) const {
    record.kind = SaveData_ObstacleObject{CurentIndex(), job.SavedEnd()};
}
void ObstacleObject::ApplyRecord(SaveData_DrawnObject& record) {
    const auto* mine = std::get_if<SaveData_ObstacleObject>(&record.kind);
    if (!mine) return;
    const bool works = mine->clearTimer != 0;
    // Held between 0 and the steps that the kind has now, since the saved number may be larger.
    inWork = std::clamp(mine->curentIndex, 0, Steps());
    // A saved timer means that the step was still running: index 3 with a timer gives 2 cleared
    // steps, without one it gives 3. The max() covers index 0 with a timer.
    cleared = std::max(0, works ? inWork - 1 : inWork);
    // Set before Resume(), so that the job goes on as the right kind: a last step can be stopped
    // and gives a notification, a short one doesn't.
    job.kind = inWork >= Steps() ? LastStep : Step;
    job.Resume(mine->clearTimer, inWork >= Steps() ? LastStepSeconds() : ShortStep);
    record.kind = {};
}
