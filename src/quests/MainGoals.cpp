/*
 * Decides what an action, or what stands on the board, means for a single goal. Verifiy_Conform
 * picks the rule by the type of action, for the quests here and for the daily goals; Counts
 * applies it to a quest that is still open. Check_Complete, Check_Error and IsOutOfReach look at
 * the state of the game instead, and leave it to the caller to pay or drop the quest. Of these
 * three only Check_Complete may change the goal, by raising what is done.
 */
#include "quests/MainGoals.h"
#include "board/Board.h"
#include "board/DrawnObject.h"
#include "bridge/Region.h"
#include "definitions/BranchDefinition.h"
#include "definitions/Currencies.h"
#include "definitions/DiscoveryChain.h"
#include "definitions/Extensions.h"
#include "definitions/FogDefinition.h"
#include "definitions/MainGoalDefinition.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/MatchRecipe.h"
#include "definitions/OrderDefinition.h"
#include "definitions/SeasonProductManager.h"
#include "engine/Random.h"
#include "foundation/Game.h"
#include "foundation/NumberText.h"
#include "objects/NPCObject.h"
#include "objects/ObstacleObject.h"
#include "objects/Plant.h"
#include "persistence/Player.h"

namespace {
using Kind = const MatchObjectDefinition*;

// Name or category, either is enough. An empty category is never compared, so a target alone fits
// by its name only.
bool IsRightObjectTarget(Kind kind, const std::string& target, const std::string& category) {
    if (!kind) return false;
    if (target.empty() && category.empty()) return true;
    return kind->PrefabName == target || (!category.empty() && kind->HasCategory(category));
}
// Of a chain the quest may name a category: whatever the player makes of it.
bool Conform_Create(Kind kind, const std::string& target, const std::string& category) {
    if (!kind) return false;
    // A target settles it, and the category isn't looked at then.
    if (!target.empty()) return kind->PrefabName == target || (kind->HasChain && kind->HasCategory(target));
    if (category.empty()) return true;
    // Within the building category a prefab whose name ends in Fake doesn't count.
    return kind->HasCategory(category) && !(category == "building" && kind->PrefabName.ends_with("Fake"));
}
// A chest of the same family does as well when it is no smaller.
bool Conform_OpenChest(Kind kind, const std::string& target, const std::string& category) {
    if (!kind || !kind->IsChest()) return false;
    if (target.empty()) return category.empty() || kind->HasCategory(category);
    if (kind->PrefabName == target) return true;
    // A target that begins with EN isn't looked up, so only the chest of exactly that name fits.
    const Kind wanted = target.starts_with("EN") ? nullptr : MatchObjectDefinition::GetDefinition(target);
    // The second category is the family, hence the size is tested before index 1 is read. If
    // position 2 is wanted, 2 and 3 of that family fit and 1 doesn't.
    return wanted && kind->Categories.size() == 2 && wanted->HasCategory(kind->Categories[1]) &&
           kind->ChainPosition >= wanted->ChainPosition;
}
bool Conform_UseMine(Kind kind, const std::string& target, const std::string& category) {
    if (!kind) return false;
    // The beginning of the name is enough, so one target fits all mines whose names start with it.
    if (!target.empty()) return kind->PrefabName.starts_with(target);
    return category.empty() || kind->HasCategory(category);
}

// What merging a thing makes, if that is always the same, and there is only one of it in the game.
Kind UniqueOutput(const MatchObjectDefinition& kind) {
    const MatchRecipe* recipe = kind.MatchRecipe();
    const Kind output = recipe ? MatchObjectDefinition::GetDefinition(recipe->GetOutputName()) : nullptr;
    return output && output->IsUnique ? output : nullptr;
}

// Nor does fog hide any more of it.
bool IsAllCleared() {
    return Game::InAHomeArea() && Board::Current()->IsAllFogClear_ExcludingFoggedPremium() &&
           std::ranges::none_of(DrawnObject::GetAllParts<ObstacleObject>(),
                                [](const Ref<ObstacleObject>& one) { return one->Thing().OnLivingLand(); });
}
} // namespace

MainGoals::MainGoals(const MainGoalDefinition& row)
    : GoalID(row.GoalID), TimesToComplete(row.Count), GoalDefinition(&row) {
    // A fixed count goes first. Otherwise the number is drawn once, here, and then saved, so that
    // reading the quest doesn't change it.
    if (row.Count <= 0 && row.CountMax > 0) TimesToComplete = Random::Play().Range(row.CountMin, row.CountMax);
    // With 0 to do the goal would be complete before it began.
    TimesToComplete = std::max(1, TimesToComplete);
}
// More than 16 bits hold stands in the row.
void MainGoals::Recognise() {
    GoalDefinition = MainGoalDefinition::GetDefinition(GoalID);
    // The save cuts larger numbers to 65535. If the row asks for 100000, it is 100000 again here;
    // a row with less leaves 65535 as it is.
    if (GoalDefinition && TimesToComplete == UINT16_MAX)
        TimesToComplete = std::max(TimesToComplete, GoalDefinition->Count);
}
GameActionTypeID MainGoals::GoalType() const {
    return GoalDefinition ? GoalDefinition->ObjectiveType : GameActionTypeID::None;
}
std::string MainGoals::Progress::Text() const {
    return NumberText::Whole(done) + "/" + NumberText::Whole(all);
}
MainGoals::Progress MainGoals::Shown() const {
    const auto* fog = GoalType() == GameActionTypeID::ClearFog && !GoalDefinition->IsEventNpcGoal()
                          ? MainFogDefinition::GetDefinition(ToFogGroupID(GoalDefinition->ObjectTargetPrefabName))
                          : nullptr;
    // For an open fog quest the player sees his MagicWand against the fog's count, at most all of
    // it: 40 held for 30 shows 30/30. Other goals, complete ones and a fog with a count below 2
    // show their own steps.
    if (!fog || fog->Count < 2 || Complete()) return {TimesDoneSoFar, TimesToComplete};
    return {std::min(Currencies::GetCurrencyAmount(CurrencyID::MagicWand), fog->Count), fog->Count};
}
// A quest hands over a name and no category, a daily goal the reverse. A complete quest takes
// nothing more.
bool MainGoals::Counts(const GameAction& action) const {
    return GoalDefinition && !Complete() && GoalType() == action.type &&
           Verifiy_Conform(action, GoalDefinition->ObjectTargetPrefabName, "");
}

bool MainGoals::Verifiy_Conform(const GameAction& action, const std::string& target, const std::string& category) {
    using enum GameActionTypeID;
    switch (action.type) {
    case Create:
        return Conform_Create(action.kind, target, category);
    case Match:
    case Match5Plus:
    case CollectIngredient:
    case UseMonument:
    case ZooMatch:
        return IsRightObjectTarget(action.kind, target, category);
    case OpenChest:
        return Conform_OpenChest(action.kind, target, category);
    case UseMine:
        return Conform_UseMine(action.kind, target, category);
    case CompleteOrder:
        // Target and category are ignored: any order fits whose thing has an order row.
        return action.kind && OrderDefinition::GetDefinition(action.kind->PrefabName);
    case ClearFog:
        return target.empty() || NameOf(action.fog) == target;
    // These fit whatever they were done to; target and category aren't looked at.
    case HitTree:
    case KillTree:
    case PurchaseInMarket:
    case UseWorker:
    case CoinCollect:
    case CoinSpend:
    case CurrencySpend:
    case Login:
    case UserName:
    case ZooFeed:
        return true;
    // A type without a case never counts, so a new one needs its rule above before a goal can ask
    // for it.
    default:
        return false;
    }
}

bool MainGoals::Check_Complete() {
    using enum GameActionTypeID;
    if (!GoalDefinition) return false;
    const std::string& target = GoalDefinition->ObjectTargetPrefabName;
    if (GoalType() == ClearFog) {
        const FogGroupID group = ToFogGroupID(target);
        // Cleared means that the board's fog has this group no more, so a board must be there.
        // NONE must not pass for cleared.
        return group != FogGroupID::NONE && !Board::Current()->Fog().Has(group);
    }
    if (GoalType() == Login) return ServerlessConnect::IsCN(); // they have signed in before they play
    if (GoalType() == UserName)
        return ServerlessConnect::HasOwnStore() || !QZUserModel::Player::Instance().Name.empty();
    const Kind kind = MatchObjectDefinition::GetDefinition(target);
    // From here on it is about things on the board, for these three types alone.
    if (!kind || (GoalType() != Create && GoalType() != Match && GoalType() != Match5Plus)) return false;
    // What still lies in the fog is nobody's work.
    const int count = int(std::ranges::count_if(DrawnObject::GetDefObject(target),
                                                [](const Ref<DrawnObject>& one) { return one->OnLivingLand(); }));
    // One is enough whatever the count asks for, since there can't be a second.
    if (kind->IsUnique && count > 0) return true;
    // A bed was made as well when it stands already. Others are needed for the one thing that they become.
    if (GoalType() != Create || !(Plant::IsOf(*kind) || UniqueOutput(*kind))) return false;
    // Takes over what stands and never lowers what was counted: 2 done and 3 standing make 3, and
    // if 4 are asked for the goal stays open.
    TimesDoneSoFar = std::max(TimesDoneSoFar, count);
    return Complete();
}
bool MainGoals::Check_Error() const {
    using enum GameActionTypeID;
    if (!GoalDefinition) return false;
    if (GoalType() == ConvertProduct) return true; // nobody can do that
    const Kind kind = MatchObjectDefinition::GetDefinition(GoalDefinition->ObjectTargetPrefabName);
    if (GoalType() != Create || !kind) return false;
    if (kind->Matchable()) {
        // The one thing that it could become exists already, so making more of it leads nowhere.
        if (const Kind output = UniqueOutput(*kind); output && DrawnObject::IsExists(output->PrefabName)) return true;
        // Belongings of a neighbour who lives here already.
        if (BranchDefinition::IsNPCKeyChain(kind))
            return bool(NPCObject::TryGetNPC(DiscoveryChain::GetLastPosition(kind->ChainLocID())->PrefabName));
    }
    return false;
}
bool MainGoals::IsOutOfReach() const {
    if (GoalType() == GameActionTypeID::HitTree || GoalType() == GameActionTypeID::KillTree) return IsAllCleared();
    const Kind kind =
        GoalDefinition ? MatchObjectDefinition::GetDefinition(GoalDefinition->ObjectTargetPrefabName) : nullptr;
    // Only where the seasons rule; elsewhere each crop is within reach.
    return SeasonProductManager::RulesHere() && Extensions::IsSeasonProduct(kind) &&
           !SeasonProductManager::IsCurSeasonProduct(*kind);
}
