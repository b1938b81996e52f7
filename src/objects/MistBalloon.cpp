/*
 * Gives dew for buildings and things of the season. Install() listens to merges, finished
 * buildings and taps: a new thing of the running season gets a balloon through TryGetMistReward(),
 * and a tapped one that can be given away raises a question, which is answered with Sell(). The
 * dew travels as a number in the name of the balloon's only loot, and TakeDew() reads it from
 * there.
 */
#include "objects/MistBalloon.h"
#include "board/DrawnObject.h"
#include "definitions/CategoryID.h"
#include "definitions/EconTypes.h"
#include "definitions/Extensions.h"
#include "definitions/Rewards.h"
#include "foundation/Convert.h"
#include "objects/Belongings.h"
#include "objects/BuildObject.h"
#include "objects/LootBundle.h"
#include "objects/TapCalls.h"

namespace {
void AskToSell(DrawnObject& building) {
    const MatchObjectDefinition& kind = *building.OriginalDefinition();
    // Only buildings whose row gives mist can be traded. Who hears the question depends on whether
    // mist is still wanted.
    if (!kind.HasCategory(CategoryID::building) || !kind.HasMistRewards()) return;
    (MistBalloon::IsWanted() ? MistBalloon::OnAsk : Belongings::OnAsk)->Raise(building);
}

// What is left of another season can't be finished before a year has passed.
void LookAtTapped(DrawnObject& thing) {
    const MatchObjectDefinition& kind = *thing.OriginalDefinition();
    const Season season = Extensions::GetSeason(&kind);
    // A thing with a tap behavior of its own, or one that is still a BuildObject, keeps its tap.
    if (season != Season::NONE && season != GetSeason() && !kind.TapBehavior && !thing.Part<BuildObject>())
        AskToSell(thing);
}

void TakeDew(DrawnObject& balloon) {
    const Ref<LootBundle> loot = balloon.Part<LootBundle>();
    // The name in the bundle is the amount itself: "12" means 12 dew. An empty balloon counts as 0
    // and goes without asking TakeIn().
    const int dew = loot && loot->HasLoot() ? ConvertExtensions::Int(loot->PrefabLoot.front()) : 0;
    // Where no mist is left, a drop is worth a coin.
    if (dew > 0 && !MistBalloon::IsWanted())
        Rewards::Grant({{"Coins", dew}}, EnumEconEarnType::COLLECT, balloon.Position2D());
    if (dew <= 0 || MistBalloon::TakeIn(dew, balloon)) balloon.DestroyDrawnObject(DeathReasonID::ReachedTarget);
}

// Only the things of this season bring dew.
void LookAtNew(DrawnObject& made) {
    const Season season = GetSeason();
    // Without the first check, things of no season would match a time of no season.
    if (season != Season::NONE && Extensions::GetSeason(made.OriginalDefinition()) == season)
        MistBalloon::TryGetMistReward(made);
}
} // namespace

void MistBalloon::Sell(DrawnObject& building) {
    if (!building.IsInASelectableState()) return;
    // The balloon is placed by the building's position and kind, so it comes before the building
    // is destroyed.
    TryGetMistReward(building);
    building.DestroyDrawnObject(DeathReasonID::SoldOrTrashed);
}

void MistBalloon::TryGetMistReward(DrawnObject& over) {
    constexpr float above = 1.05f;
    const PrefabItem& dew = over.OriginalDefinition()->MistRewards;
    if (!dew || !IsWanted()) return;
    const bool isMoving = over.State() == MatchStateID::SwoopingToCell || over.State() == MatchStateID::JumpToCell;
    // A thing on its way gets the balloon over the cell where it will land, not where it happens
    // to be now.
    const WorldPoint at = isMoving && over.TargetMetaCell() ? over.TargetMetaCell().Center() : over.Position2D();
    LootBundle::CreateAndSwoopAndSetCustomLootBundle("Mist_Balloon", at + Vec2{0, above}, std::to_string(dew.num),
                                                     true);
}

void MistBalloon::Install() {
    TapCalls::Add("CustomCall_seasonTopTapped", AskToSell);
    TapCalls::Add("CustomCall_mistBalloonTapped", TakeDew);
    DrawnObject::OnTapped->Connect(LookAtTapped);
    DrawnObject::OnMerged->Connect([](const DrawnObject::Merge& merge) {
        // A merge can make several things, and each one of the season brings its own balloon.
        for (const Ref<DrawnObject>& made : merge.outputs) LookAtNew(*made);
    });
    BuildObject::OnBuilt->Connect([](const BuildObject::Built& built) { LookAtNew(built.made); });
}
