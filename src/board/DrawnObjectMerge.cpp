// The merge: the partners fly to the one that leads, all of them go, and what comes of them appears in their place.
#include "board/ChainMatchInfo.h"
#include "board/DrawnObject.h"
#include "board/LootOrb.h"
#include "definitions/CategoryID.h"
#include "definitions/EconTypes.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/Rewards.h"
#include "engine/Time.h"
#include "foundation/Game.h"
#include "motion/Effects.h"
#include "motion/ObjectAnim.h"
#include "ui/AudioManager.h"
#include "ui/GuideGate.h"
#include <ranges>

DrawnObject::MergeTally DrawnObject::TallyMergeOutputs(int inputs) {
    const int fives = inputs / 5, threes = inputs % 5 / 3;
    return {2 * fives + threes, fives, inputs % 5 % 3};
}

bool DrawnObject::TryActivateMatch() {
    if (!definition || !definition->Matchable() || !EnoughMatchPartners()) return false;
    TakeKindOfPartners();
    mergeInputs = int(matchPartners.size()) + 1;
    SetToMatchingState(*this);
    Effects::Play(ParticleSystemConfig::MatchEffect, Position2D());
    for (const auto& partner : matchPartners) {
        ObjectAnim::StopPotentialMatch(*partner);
        partner->SetToMatchingState(*this);
    }
    return true;
}
void DrawnObject::SetToMatchingState(DrawnObject& leader) {
    matchTarget = leader;
    SetMatchState(MatchStateID::Matching);
    OnMergeStart->Raise(*this);
}

void DrawnObject::Update_Matching() {
    if (matchTarget == this)
        Update_Matching_CheckForFinaleReadiness();
    else
        Update_Matching_MatchSlaveUpdate();
}
void DrawnObject::Update_Matching_MatchSlaveUpdate() {
    if (readyToBeDestroyedOnMatchComplete) return;
    const Vec2 way = matchTarget->Position2D() - Position2D();
    const Vec2 step = way * (Time::Delta() * float(swoopAccelerate) * 0.25f);
    if (step.Length() + 0.01f >= way.Length()) {
        readyToBeDestroyedOnMatchComplete = true;
        return;
    }
    swoopAccelerate += 3;
    SetRootPosition(Position2D() + step);
    BeDrawnIn(way.Length());
}
// It shrinks into the leader, who swells with each that he takes in, until he bursts into what comes.
void DrawnObject::BeDrawnIn(float distance) {
    constexpr float begin = 1.4f, end = 0.1f; // from the next cell on
    Object& shown = LocalPositionAnimTarget();
    if (shown.Local().scale.x <= 0) return;
    shown.SetScale(std::sqrt(std::clamp((distance - end) / (begin - end), 0.f, 1.f)));
    if (distance <= end) Tween::PunchScale(*matchTarget, "Absorbs" + std::to_string(guid), 0.7f, {0.2f, 0.2f}, false);
}

namespace {
// All that comes of a merge, known before anything goes.
struct MergePlan {
    std::vector<std::string> outputs; // those given for groups of five come last
    int bonus = 0, leftovers = 0;
};
// A new draw for each output: a recipe may name a loot table. None when one of them comes to nothing that exists.
std::optional<MergePlan> PlanMerge(const MatchObjectDefinition& kind, int inputs) {
    DrawnObject::MergeTally tally{.outputs = 1};
    if (!Game::InAnEventArea_Type2_ScorePuzzle()) tally = DrawnObject::TallyMergeOutputs(inputs);
    MergePlan plan{.bonus = tally.bonus, .leftovers = tally.leftovers};
    constexpr int patience = 10;
    for (int draws = 0; int(plan.outputs.size()) < tally.outputs; ++draws) {
        if (draws == patience * tally.outputs) return {};
        const auto drawn = kind.GetMatchOutputList();
        const auto real = std::ranges::find_if(drawn, MatchObjectDefinition::ContainsKey);
        if (real != drawn.end()) plan.outputs.push_back(*real);
    }
    return plan;
}

// None when it has no place on the board: then it is owed, whatever kept it away.
Ref<DrawnObject> Bring(const std::string& name, WorldPoint at) {
    bool isKept = false;
    Ref<DrawnObject> made;
    Guarded("DrawnObject.CreateAtPointAndSwoopToFreeCell", [&] {
        made = DrawnObject::CreateAtPointAndSwoopToFreeCell(name, at);
        isKept = true;
    });
    if (!isKept) LootOrb::Create(name);
    return made;
}

// At once, so that it is saved together with the thing, or with what is owed.
void GiveFor(const MatchObjectDefinition& made, const Rewards::From& from) {
    Rewards::Grant({made.CreateReward1, made.CreateReward2}, EnumEconEarnType::MATCH, from);
}

// The new thing is heard, the higher the further its chain has come.
void PlayMergeSound(const MatchObjectDefinition& kind, const MatchObjectDefinition& output, WorldPoint at) {
    if (kind.HasCategory(CategoryID::coins))
        AudioManager::Play(AudioPlayID::MatchCoin, at, 0.65f);
    else if (kind.HasCategory(CategoryID::booster))
        AudioManager::Play(AudioPlayID::MatchGem, at, 0.35f);
    if (!AudioManager::PlaySound(output.SfxUniqueAppearByMatching))
        AudioManager::Play(AudioPlayID::GetAdvance, at, 1, output.ChainPosition);
}
} // namespace

void DrawnObject::Update_Matching_CheckForFinaleReadiness() {
    TakeKindOfPartners();
    const auto arrived = [](const auto& partner) { return partner->readyToBeDestroyedOnMatchComplete; };
    if (!std::ranges::all_of(matchPartners, arrived)) return;

    const std::optional<MergePlan> plan = PlanMerge(*definition, mergeInputs);
    if (!plan) {
        Log::Error("Match Outputs for matching [" + definition->PrefabName + "] has zero elements!");
        matchTarget = nullptr;
        ClearMatchPartners();
        return InvalidPlacementDrop();
    }
    Merge merge{.leader = *this,
                .kind = definition,
                .inputs = mergeInputs,
                .outputName = plan->outputs[0],
                .bonus = plan->bonus};
    // Their cells are free at once, so that what comes finds room where they stood.
    for (const auto& partner : std::exchange(matchPartners, {}) | std::ranges::views::reverse)
        partner->DestroyDrawnObject(DeathReasonID::SlaveMatched);
    const WorldPoint at = Position2D();
    DestroyDrawnObject(DeathReasonID::MasterMatched);

    Effects::Play("MergeRays", at + Vec2{0, 0.5f});
    for (std::size_t i = 0; i < plan->outputs.size(); ++i) {
        const std::string& name = plan->outputs[i];
        if (const auto made = Bring(name, i == 1 ? GuideGate::GetFiveToTwoCellPos(at) : at))
            merge.outputs.push_back(made);
        else // the merge was done all the same
            GiveFor(*MatchObjectDefinition::GetDefinition(name), at);
    }
    for (int i = 0; i < plan->leftovers; ++i)
        if (const auto made = Bring(definition->PrefabName, at)) merge.leftovers.push_back(made);
    for (const auto& output : merge.outputs) {
        output->createdByMatch = true;
        output->GiveCreateRewards();
    }
    for (const auto& leftover : merge.leftovers) leftover->leftoverFromMatch = true;
    if (IsWildcard()) Effects::Play(ParticleSystemConfig::ObstacleClearEmpty, at, 2.5f);
    PlayMergeSound(*merge.kind, *MatchObjectDefinition::GetDefinition(merge.outputName), at);
    if (merge.inputs >= 5) mergedByFive->insert(MatchObjectDefinition::GetDefinition(merge.outputName)->locKey_Chain);
    ChainMatchInfo::MasterCreatedAMatch(merge);
    OnMerged->Raise(merge);
    // Listed at once: of some things there may be only one.
    for (const auto& output : merge.outputs) output->MainInitialization();
}

void DrawnObject::GiveCreateRewards() {
    GiveFor(*originalDefinition, metaCell ? metaCell.Center() : Position2D());
}

// What came out of a merge looks once whether it merges further, where the rules let it.
void DrawnObject::TryChainReactionMatch() {
    if (!ChainMatchInfo::Contains(*this)) return;
    if (!Rules->allowChainReactions || !Idle() || !TryFindAndTriggerAnyMerges())
        ChainMatchInfo::ObjectFailedToChain(*this);
}
bool DrawnObject::MergeWith(const std::vector<Ref<DrawnObject>>& others) {
    if (!Idle() || !definition->Matchable() || AnyPart([](const auto& part) { return !part.MayMerge(); })) return false;
    ClearMatchPartners();
    for (const auto& other : others)
        if (other->definition == definition && other->OnLivingLand() &&
            !MetaCell::IsUniqueExistedToStopFindMatches(*definition, matchPartners) && other->TryClaimForMatch(*this))
            matchPartners.push_back(other);
    if (TryActivateMatch()) return true;
    ClearMatchPartners();
    return false;
}
bool DrawnObject::TryFindAndTriggerAnyMerges() {
    if (RequiresCellPlacement())
        CheckForMatchPartners();
    else
        CheckForMatchPartners_OffGrid();
    return TryActivateMatch();
}
