/*
 * Runs the cycle of a bed: Harvest fills the LootBundle and uses up one harvest, LootTaken leads
 * to Grow, and Grow starts the job that calls Harvest again when it ends. The number of harvests
 * left isn't kept here but in the tapsLimitLeft of the thing's Component_OnTapBehavior. With 3 at
 * the start, the second growth already shows the tired tip, and taking the third harvest makes
 * Grow replace the bed or let it die.
 */
#include "objects/Plant.h"
#include "board/DrawnObject.h"
#include "definitions/CategoryID.h"
#include "definitions/EconTypes.h"
#include "definitions/LootTable.h"
#include "definitions/MatchObjectDefinition.h"
#include "definitions/Remote.h"
#include "foundation/Terms.h"
#include "motion/Effects.h"
#include "objects/LootBundle.h"
#include "objects/OnTapBehavior.h"
#include "persistence/ObjectRecord.h"
#include "ui/GuideGate.h"
#include "ui/Toast.h"

Plant::Plant()
    : job(*this, {.skipSpend = EnumEconSpendType::BUY_TIME, .clock = TimedJob::Clock::None}, [this] { Harvest(); }) {}

// Whatever passes here also passes Component_OnTapBehavior::IsOf. HarvestsLeft relies on that part
// being there, and the other methods on TapBehavior.
bool Plant::IsOf(const MatchObjectDefinition& kind) {
    return (kind.HasCategory(CategoryID::product) || kind.HasCategory(CategoryID::zooproduct)) && kind.TapBehavior &&
           kind.TapBehavior->RechargesTaps && kind.OnTapLimit.Max > 0;
}
int& Plant::HarvestsLeft() const {
    return Thing().Part<Component_OnTapBehavior>()->tapsLimitLeft;
}

// A new one bears at once.
void Plant::UpdateObject() {
    if (!job.Running() && !HasLoot() && Thing().Idle()) Harvest();
    if (HarvestsLeft() < 1) ShowGrowing(); // read from a save, that was known last
}

void Plant::Harvest() {
    // Reached when nothing grows, nothing is carried and no harvest is left: the bed has no
    // further use.
    if (HarvestsLeft() < 1) {
        Thing().TrySetToSetToDying(DeathReasonID::HarvestedAway);
        return;
    }
    const OnTapBehaviorDefinition& tap = *Thing().OriginalDefinition()->TapBehavior;
    auto& loot = Thing().Add<LootBundle>();
    loot.Clear();
    const auto bear = [&](const std::string& table, int count) {
        const LootTable::Pointer rolls = LootTable::GetLoot_CreateIfNecessary(table);
        // Without a table nothing is borne, and a drawn name that no definition knows is passed
        // over.
        for (; rolls && count > 0; --count)
            if (std::string name = rolls->DropPrefab(); MatchObjectDefinition::ContainsKey(name))
                loot.AddPrefabLoot(std::move(name));
    };
    // While this holds, the yield is not left to chance: a range of 2 to 4 gives 4.
    const bool isFirst = GuideGate::IsLegal_Local(SoftGuideType::firstOrder);
    bear(tap.CreateOnTap, isFirst ? tap.CreationCount_Range.Max : tap.CreationCount_Range.Random());
    bear(tap.OnTapExtraItem, tap.OnTapExtraRange.Random());
    // Counted before the loot is looked at, so even an empty harvest brings the bed nearer to its
    // end.
    --HarvestsLeft();
    ShowGrowing();
    if (loot.HasLoot()) return;
    Log::Error("PlantHarvestToCustomLoot loot empty is Error!to product!name:" + Thing().GetPrefabName());
    // With nothing to take, LootTaken would not lead on to the next growth, so it is started here.
    Grow();
}

void Plant::LootTaken() {
    // Comes first, because Grow may replace or kill the thing.
    LootBearer::LootTaken();
    Grow();
}
void Plant::Grow() {
    if (HarvestsLeft() > 0) {
        // Begun before ShowGrowing, which picks the picture by whether the job runs.
        job.Begin(GrowSeconds());
        ShowGrowing();
        Effects::Play(ParticleSystemConfig::PlantLeaves, Thing().Position2D());
        if (HarvestsLeft() == 1) Toast::ShowScreenFlyTip(Say("screen.bed.tired"), InfoTextColorID::White);
        return;
    }
    const std::string& left = Thing().OriginalDefinition()->TapBehavior->OnTapObstacle;
    if (left.empty() || !Thing().DestroyAndReplaceWith(left)) Thing().TrySetToSetToDying(DeathReasonID::Tapped);
}
int Plant::FullSeconds() const {
    return int(Thing().OriginalDefinition()->TapBehavior->RechargeTapEveryNSeconds);
}
int Plant::GrowSeconds() const {
    if (!IsHarvestBuff()) return FullSeconds();
    // Rounded up: 25 seconds at a factor of 0.5 make 13. The 0.001 takes off float error: 10
    // seconds at 0.9 come to slightly over 1, which would otherwise round up to 2.
    return int(std::ceil((1 - RemoteConfig::Float("ShortenHarvestTimeFactor", 0.5f)) * float(FullSeconds()) - 0.001f));
}
// Meanwhile it looks harvested, and tired under its last harvest.
void Plant::ShowGrowing() {
    const MatchObjectDefinition& kind = *Thing().OriginalDefinition();
    const std::string& harvested = kind.TapBehavior->OnTapSetTo;
    const Ref<Picture> picture = Thing().GetPicture();
    if (!picture) return;
    if (job.Running() && !harvested.empty())
        picture->name = harvested;
    else
        picture->name = kind.PrefabName + (HarvestsLeft() < 1 ? "_Tired" : "");
}

bool Plant::Tapped() {
    if (!job.Running()) return false;
    if (OnAsk->Heard())
        OnAsk->Raise(*this);
    else
        job.Tapped();
    return true;
}

void Plant::FillRecord(SaveData_DrawnObject& record) const {
    if (job.Running()) record.plantRechargeTime = job.SavedEnd();
}
void Plant::ApplyRecord(SaveData_DrawnObject& record) {
    if (const auto ripe = std::exchange(record.plantRechargeTime, {})) job.Resume(*ripe, FullSeconds());
    ShowGrowing();
}
