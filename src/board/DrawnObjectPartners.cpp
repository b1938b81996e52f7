// Who would merge with a thing where the finger holds it: equal things that touch the place, directly or through one
// another. They are claimed, so that no other search takes them, and they show it.
#include "board/Board.h"
#include "board/Cell.h"
#include "board/ChainMatchInfo.h"
#include "board/DrawnObject.h"
#include "board/PossibleMerge.h"
#include "definitions/MatchObjectDefinition.h"
#include "foundation/Terms.h"
#include "motion/ObjectAnim.h"
#include "motion/Pulse.h"
#include "persistence/Player.h"
#include "persistence/Prefs.h"
#include "ui/GuideGate.h"
#include "ui/Toast.h"
#include <ranges>

namespace {
// What the player will see come of it: a house, not its scaffold.
std::string ShownOutput(const MatchObjectDefinition& kind) {
    const auto outputs = kind.GetMatchOutputList();
    const MatchObjectDefinition* output = outputs.empty() ? nullptr : MatchObjectDefinition::GetDefinition(outputs[0]);
    if (!output) return {};
    const bool scaffold =
        output->PrefabName.ends_with("Fake") && MatchObjectDefinition::ContainsKey(output->DelayFinishTo);
    return scaffold ? output->DelayFinishTo : output->PrefabName;
}

constexpr auto Refuses = [](const ObjectPart& part) { return !part.MayMerge(); };

PerRun<std::string> toldLast;
PerRun<Ref<Object>> tip; // what the finger found before is over
constexpr const char* TimesTold = "five_told";
// Five give two: told to whoever merges fewer and is no beginner, a few times in his life, not twice in a row for the
// same chain, and no more once it was done. Money is rather taken soon.
void TellOfFive(const MatchObjectDefinition& kind, const std::string& comes, const std::set<std::string>& known) {
    constexpr int fromLevel = 3, mostTimes = 5;
    const int times = SaveUtils::GetInt(TimesTold);
    if (PlayerLevel() < fromLevel || times >= mostTimes) return;
    if (known.contains(kind.locKey_Chain) || *toldLast == kind.locKey_Chain || GuideGate::IsTutoring()) return;
    if (kind.HasCategory("coins")) return;
    *toldLast = kind.locKey_Chain;
    const MatchObjectDefinition* output = MatchObjectDefinition::GetDefinition(comes);
    if (!output || output->IsUnique) return;
    SaveUtils::SetInt(TimesTold, times + 1);
    if (*tip) Scene::Instance().Destroy(**tip);
    *tip = Toast::ShowScreenTipFlyTip(
        Say("window.main.hint.merge", "<sprite name=" + kind.PrefabName + ">", "<sprite name=" + comes + ">"),
        InfoTextColorID::White);
}
} // namespace

void DrawnObject::CheckForMatchPartners() {
    if (!definition->Matchable() || AnyPart(Refuses)) return;
    ClearMatchPartners();
    CheckForMatchPartners_CellBased();
    if (EnoughMatchPartners())
        AddVisualsToPotentialMatchPartners();
    else
        ClearMatchPartners();
}
void DrawnObject::CheckForMatchPartners_CellBased() {
    const bool chain = !selected && ChainMatchInfo::Contains(*this);
    if (chain && !Rules->allowChainReactions) return;
    const MetaCell place = targetMetaCell ? targetMetaCell : metaCell;
    if (!chain && Rules->requiresOverlapToInitiate) {
        const auto under = place.GetOccupants();
        const auto isEqual = [this](const auto& o) { return o != this && o->definition == definition; };
        if (under.empty() || !std::ranges::all_of(under, isEqual)) return;
    }
    place.FindAvailableMatchesFor_Recursive(*definition, matchPartners, *this);
    if (!GuideGate::IsToMerge(*this)) return;
    for (const auto& other : GetDefObject(definition))
        if (GuideGate::IsToMerge(*other) && other->TryClaimForMatch(*this)) matchPartners.push_back(other);
}

bool DrawnObject::TryClaimForMatch(DrawnObject& requester) {
    if (&requester == this || IsGone() || selected) return false;
    if (userDirectedOnGridSwoop && SwoopToCell_IsCloseEnoughToForceComplete()) SwoopToCell_ForceComplete();
    if (state != MatchStateID::Idle && state != MatchStateID::SwoopingToCell && state != MatchStateID::JumpToCell &&
        state != MatchStateID::Sorting && state != MatchStateID::ReservedForMatchRecheck)
        return false;
    if (spawnReplaceEffect || AnyPart(Refuses)) return false;
    matchTarget = requester;
    SetMatchState(MatchStateID::ReservedForMatch);
    return true;
}
void DrawnObject::ReleaseMatchReservation() {
    matchTarget = nullptr;
    readyToBeDestroyedOnMatchComplete = false;
    LocalPositionAnimTarget().SetScale(1);
    ObjectAnim::StopPotentialMatch(*this);
    // One that was on its way goes on, home if need be.
    const bool atHome = !metaCell || (metaCell.Center() - Position2D()).Length() < 0.001f;
    if (!atHome) targetMetaCell = metaCell;
    SetMatchState(atHome ? MatchStateID::Idle : MatchStateID::SwoopingToCell);
}
void DrawnObject::ClearMatchPartners() {
    if (matchPartners.empty()) return;
    for (const auto& partner : std::exchange(matchPartners, {}))
        if (partner && partner->matchTarget == this && !partner->IsGone()) partner->ReleaseMatchReservation();
    comingOutput.clear();
    ObjectAnim::StopPotentialMatch_OnOwner(*this);
}
// It goes while it belongs to a merge, as its leader or as a partner.
void DrawnObject::LeaveMatch() {
    ClearMatchPartners();
    const Ref<DrawnObject> leader = std::exchange(matchTarget, nullptr);
    if (!leader || leader == this) return;
    std::erase(leader->matchPartners, Ref<DrawnObject>(*this));
    // A merge that has begun goes on with the others.
    if (leader->state != MatchStateID::Matching && !leader->EnoughMatchPartners()) leader->ClearMatchPartners();
}

void DrawnObject::AddVisualsToPotentialMatchPartners() {
    comingOutput = ShownOutput(*definition);
    if (matchPartners.size() < 4) TellOfFive(*definition, comingOutput, *mergedByFive);
    for (const auto& partner : matchPartners)
        ObjectAnim::PlayPotentialMatch(*partner, targetMetaCell ? targetMetaCell.Center() : Position2D());
    ObjectAnim::PlayPotentialMatch_OnOwner(*this);
}

// ---- Things that stand between the cells

void DrawnObject::CheckForMatchPartners_OffGrid() {
    if (!definition->Matchable() || AnyPart(Refuses)) return;
    if (!selected && !Rules->allowChainReactions && ChainMatchInfo::Contains(*this)) return;
    const auto before = std::exchange(matchPartners, {});
    for (const auto& partner : before) partner->state = MatchStateID::ReservedForMatchRecheck;
    FindOffGridPartners();
    for (const auto& partner : before)
        if (!Contains(matchPartners, partner)) partner->ReleaseMatchReservation();
    if (!EnoughMatchPartners()) return ClearMatchPartners();
    if (!std::ranges::all_of(matchPartners, [&](const auto& o) { return Contains(before, o); }))
        AddVisualsToPotentialMatchPartners();
}
// Through the cells below them: from the one under this thing to its neighbours, and on from each that holds another.
void DrawnObject::FindOffGridPartners() {
    const auto& equal = GetDefObject(definition);
    if (equal.size() < 3) return;
    std::unordered_map<const Cell*, std::vector<Ref<DrawnObject>>> above;
    const auto cellUnder = [](const DrawnObject& o) {
        const Ref<Cell> cell = Board::Current()->GetCell(o.Position2D());
        return cell && !cell->Fogged() ? cell : Ref<Cell>();
    };
    for (const auto& other : equal)
        if (const Ref<Cell> cell = cellUnder(*other)) above[cell.Get()].push_back(other);

    const Ref<Cell> start = cellUnder(*this);
    std::vector<Ref<Cell>> open{start};
    std::unordered_set<const Cell*> seen;
    while (!open.empty()) {
        const Ref<Cell> cell = open.back();
        open.pop_back();
        if (!cell || cell->Fogged() || !seen.insert(cell.Get()).second) continue;
        bool found = cell == start;
        for (const auto& other : above[cell.Get()])
            if (!MetaCell::IsUniqueExistedToStopFindMatches(*definition, matchPartners) &&
                other->TryClaimForMatch(*this)) {
                matchPartners.push_back(other);
                found = true;
            }
        if (found) std::ranges::copy(cell->Neighbours(), std::back_inserter(open));
    }
}

// ---- Boosters: a wildcard takes the kind of what it is held over

bool DrawnObject::IsWildcard() const {
    return originalDefinition->IsBoostCR();
}
void DrawnObject::TakeKindOfTarget() {
    if (!IsWildcard()) return;
    definition = originalDefinition;
    const Ref<Cell> anchor = targetMetaCell.Anchor();
    const Ref<DrawnObject> under = anchor ? anchor->Occupant() : Ref<DrawnObject>();
    const MatchObjectDefinition* kind = under ? under->originalDefinition : nullptr;
    if (kind && kind->Matchable() && kind->locKey_Chain != originalDefinition->locKey_Chain)
        definition = under->definition;
}
void DrawnObject::TakeKindOfPartners() {
    if (IsWildcard() && !matchPartners.empty()) definition = matchPartners[0]->definition;
}

// The wildcard's best group is one that it would complete to three or five, the higher up its chain the better.
std::vector<Ref<DrawnObject>> DrawnObject::FindBoostTargets() const {
    std::vector<Ref<DrawnObject>> best;
    AnyPart([&](const ObjectPart& part) {
        best = part.FindBoostTargets();
        return !best.empty();
    });
    if (!IsWildcard()) return best;
    std::unordered_set<const DrawnObject*> seen;
    int bestScore = 0;
    for (const auto& cell : Board::Current()->AllCells() | std::ranges::views::reverse) {
        const Ref<DrawnObject> one = cell->Occupant();
        if (cell->Fogged() || !one || !one->definition || !one->definition->Matchable() || seen.contains(one.Get()) ||
            one->definition->locKey_Chain == originalDefinition->locKey_Chain)
            continue;
        std::vector<Ref<DrawnObject>> group;
        std::set<int> visited;
        one->metaCell.FindAvailableMatchesFor_Recursive_NoReservation(*one->definition, group, *one, visited);
        for (const auto& member : group) seen.insert(member.Get());
        const auto mayMerge = [](const auto& member) { return PossibleMerge::MayMerge(*member); };
        if (!std::ranges::all_of(group, mayMerge)) continue; // out of reach, or busy
        const int score = int(group.size()) + one->definition->ChainPosition;
        if ((group.size() == 2 || group.size() == 4) && score > bestScore) {
            bestScore = score;
            best = std::move(group);
        }
    }
    return best;
}
void DrawnObject::ClearBoostMatchsLight() {
    for (const auto& target : std::exchange(boostPartners, {}))
        if (target) Component_LightFlash::Set(*target, false);
}
