// The merge: the partners fly to the one that leads, all of them go, and what comes of them appears in their place.
#include "board/Board.h"
#include "board/ChainMatchInfo.h"
#include "board/DrawnObject.h"
#include "board/Drops.h"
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
    Effects::Play("Hcheng_effect_01", Position2D());
    for (const auto& partner : matchPartners) {
        ObjectAnim::StopPotentialMatch(*partner);
        partner->SetToMatchingState(*this);
        Tween::ScaleTo(*partner, "Absorbed", 0.25f, partner->RestingScale() * 0.6f);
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
}

// A new draw each time: a recipe may name a loot table. Empty when nothing that exists comes of it.
static std::string DrawOutput(const MatchObjectDefinition& kind) {
    for (int tries = 0; tries < 10; ++tries)
        for (const std::string& name : kind.GetMatchOutputList())
            if (MatchObjectDefinition::ContainsKey(name)) return name;
    return {};
}

// The new thing is heard, the higher the further its chain has come.
static void PlayMergeSound(const MatchObjectDefinition& kind, const MatchObjectDefinition& output, WorldPoint at) {
    if (kind.HasCategory(CategoryID::coins))
        AudioManager::Play(AudioPlayID::MatchCoin, at, 0.65f);
    else if (kind.HasCategory(CategoryID::booster))
        AudioManager::Play(AudioPlayID::MatchGem, at, 0.35f);
    if (!AudioManager::PlaySound(output.SfxUniqueAppearByMatching))
        AudioManager::Play(AudioPlayID::GetAdvance, at, 1, output.ChainPosition);
}

void DrawnObject::Update_Matching_CheckForFinaleReadiness() {
    TakeKindOfPartners();
    const auto arrived = [](const auto& partner) { return partner->readyToBeDestroyedOnMatchComplete; };
    if (!std::ranges::all_of(matchPartners, arrived)) return;

    Merge merge{.leader = *this, .kind = definition, .inputs = mergeInputs, .outputName = DrawOutput(*definition)};
    if (merge.outputName.empty()) {
        Log::Error("Match Outputs for matching [" + definition->PrefabName + "] has zero elements!");
        matchTarget = nullptr;
        ClearMatchPartners();
        return InvalidPlacementDrop();
    }
    // Their cells are free at once, so that what comes finds room where they stood.
    for (const auto& partner : std::exchange(matchPartners, {}) | std::ranges::views::reverse)
        partner->DestroyDrawnObject(DeathReasonID::SlaveMatched);
    const WorldPoint at = Position2D();
    DestroyDrawnObject(DeathReasonID::MasterMatched);

    MergeTally tally{.outputs = 1};
    if (!Game::InAnEventArea_Type2_ScorePuzzle()) tally = TallyMergeOutputs(merge.inputs);
    merge.bonus = tally.bonus;
    const auto create = [&](const std::string& name, std::vector<Ref<DrawnObject>>& list) {
        if (const Ref<DrawnObject> made = CreateAtPointAndSwoopToFreeCell(name, at)) list.push_back(made);
    };
    for (int i = 0; i < tally.outputs; ++i) create(i == 0 ? merge.outputName : DrawOutput(*definition), merge.outputs);
    for (int i = 0; i < tally.leftovers; ++i) create(definition->PrefabName, merge.leftovers);
    for (const auto& output : merge.outputs) {
        output->createdByMatch = true;
        output->GiveCreateRewards();
    }
    for (const auto& leftover : merge.leftovers) leftover->leftoverFromMatch = true;
    if (IsWildcard()) Effects::Play("SoulExplosionOrange", at);
    PlayMergeSound(*merge.kind, *MatchObjectDefinition::GetDefinition(merge.outputName), at);
    if (merge.inputs == 5) mergedByFive->insert(MatchObjectDefinition::GetDefinition(merge.outputName)->locKey_Chain);
    ChainMatchInfo::MasterCreatedAMatch(merge);
    OnMerged->Raise(merge);
    // Listed at once: of some things there may be only one.
    for (const auto& output : merge.outputs) output->MainInitialization();
}

// At once, so that it is saved together with the thing.
void DrawnObject::GiveCreateRewards() {
    Rewards::Grant({originalDefinition->CreateReward1, originalDefinition->CreateReward2}, EnumEconEarnType::MATCH,
                   metaCell ? metaCell.Center() : Position2D());
}

// What came out of a merge looks once whether it merges further, where the rules let it.
void DrawnObject::TryChainReactionMatch() {
    if (!ChainMatchInfo::Contains(*this)) return;
    if (!Rules->allowChainReactions || !Idle() || !TryFindAndTriggerAnyMerges())
        ChainMatchInfo::ObjectFailedToChain(*this);
}
bool DrawnObject::TryFindAndTriggerAnyMerges() {
    if (RequiresCellPlacement())
        CheckForMatchPartners();
    else
        CheckForMatchPartners_OffGrid();
    return TryActivateMatch();
}
