/*
 * Counts the taps a thing has left, turns each tap into loot or the kind's own call, and gives
 * taps back over time. Awake draws the counts; Tapped spends one and hands over to DropLoot, which
 * puts things on the board, leaves the rest to Carry, or returns the tap through RefundATap.
 * UpdateObject adds taps as the timer comes due. The limit count is drawn and saved here, but it
 * is Plant that counts it down, as its harvests.
 */
#include "objects/OnTapBehavior.h"
#include "board/Drops.h"
#include "board/LootOrb.h"
#include "definitions/LootTable.h"
#include "definitions/MatchObjectDefinition.h"
#include "foundation/Clock.h"
#include "foundation/TimeStamp.h"
#include "motion/ObjectAnim.h"
#include "objects/LootBundle.h"
#include "objects/Plant.h"
#include "objects/TapCalls.h"
#include "objects/TimedJob.h"
#include "objects/WindCarried.h"
#include "persistence/ObjectRecord.h"
#include "ui/AudioManager.h"
#include "ui/VibrateSystem.h"

// A kind with counts but no TapBehavior passes too, so Tapped, IsUsedUp and RechargesTaps test for
// the behavior before they read it.
bool Component_OnTapBehavior::IsOf(const MatchObjectDefinition& kind) {
    return kind.TapBehavior || kind.NumTaps.Max != 0 || kind.OnTapLimit.Max != 0;
}
bool Component_OnTapBehavior::RechargesTaps() const {
    const auto& behavior = Thing().OriginalDefinition()->TapBehavior;
    // Plants are left out because their own TimedJob does the waiting; a timer here would hand out
    // taps beside it.
    return behavior && behavior->RechargesTaps && !Plant::IsOf(*Thing().OriginalDefinition());
}
void Component_OnTapBehavior::RollTaps() {
    tapsLeft = startingTaps = Thing().OriginalDefinition()->NumTaps.Random();
    tapsLimitLeft = startingLimitTaps = Thing().OriginalDefinition()->OnTapLimit.Random();
}

void Component_OnTapBehavior::Start() {
    // A timer that is set already, as by ApplyRecord, must not be pushed back to a full wait.
    if (!tapRechargeTimer) WaitForTap();
}
void Component_OnTapBehavior::WaitForTap() {
    if (RechargesTaps())
        tapRechargeTimer = TimerService::UtcNow() + Thing().OriginalDefinition()->TapBehavior->RechargeTapEveryNSeconds;
}
void Component_OnTapBehavior::UpdateObject() {
    if (!tapRechargeTimer) return;
    const float each = Thing().OriginalDefinition()->TapBehavior->RechargeTapEveryNSeconds;
    // Makes up for time away: with 60 seconds each, 1 tap of 5 left and a timer due 150 seconds
    // ago, three taps come back and the next is due in 30 seconds. At the full count it stops, and
    // the timer stays where it was.
    for (; tapsLeft < startingTaps && *tapRechargeTimer <= TimerService::UtcNow();
         *tapRechargeTimer = *tapRechargeTimer + each)
        ++tapsLeft;
}

bool Component_OnTapBehavior::Tapped() {
    DrawnObject& thing = Thing();
    const MatchObjectDefinition& kind = *thing.OriginalDefinition();
    if (!kind.TapBehavior) return false;
    // With no taps left the tap still counts as handled, but nothing happens.
    if (!HasTapsAvailable()) return true;
    // At the full count the timer may lie long in the past; without a fresh start the tap spent
    // now would come back at once.
    if (tapsLeft == startingTaps) WaitForTap();
    // Spent before DropLoot, so that a refund evens it out: a last tap that found no room leaves 1
    // again, and the thing doesn't die below.
    if (!kind.InfiniteTaps) --tapsLeft;
    // Plants bear by themselves.
    if (startingTaps > 0 && !thing.IsCategoryProduct()) DropLoot();
    if (!thing.OnTapAudioOverride.empty()) AudioManager::Play(thing.OnTapAudioOverride, thing.Position2D());
    TapCalls::Run(kind.TapBehavior->Event_CustomTapFunction, thing);
    // Looked up only now, since DropLoot may just have added the bundle. A thing that still
    // carries loot outlives its last tap.
    const Ref<LootBundle> loot = thing.Part<LootBundle>();
    if (tapsLeft > 0)
        ObjectAnim::PlayTapBehaviorJitter(thing);
    else if (IsUsedUp() && !(loot && loot->HasLoot()))
        thing.TrySetToSetToDying(DeathReasonID::Tapped);
    return true;
}
bool Component_OnTapBehavior::IsUsedUp() const {
    const MatchObjectDefinition& kind = *Thing().OriginalDefinition();
    return tapsLeft < 1 && !kind.InfiniteTaps && kind.TapBehavior && kind.TapBehavior->DieOnTap;
}
bool Component_OnTapBehavior::HasTapsAvailable() const {
    return tapsLeft > 0 || Thing().OriginalDefinition()->InfiniteTaps;
}
void Component_OnTapBehavior::RefundATap() {
    if (!Thing().OriginalDefinition()->InfiniteTaps) ++tapsLeft;
    if (const auto wind = Thing().Part<Component_WindCarried>()) wind->StartShaking();
}

// As many as a draw says. Without room for any, the tap costs nothing; else it carries the rest until there is some.
void Component_OnTapBehavior::DropLoot() {
    const OnTapBehaviorDefinition& tap = *Thing().OriginalDefinition()->TapBehavior;
    const LootTable::Pointer table = LootTable::GetLoot_CreateIfNecessary(tap.CreateOnTap);
    if (!table) return;
    // In the air no bubble shows what it carries: that comes instead.
    if (const Ref<LootBundle> loot = Thing().Part<LootBundle>(); loot && loot->HasLoot()) {
        // What it carries goes first, and this tap draws nothing new. If some of it finds no room,
        // the tap is refunded and the remainder stays in the bundle.
        while (loot->HasLoot())
            if (!loot->TryDrop_CheckFreeCells() && loot->HasLoot()) return RefundATap();
        return VibrateSystem::Haptic(HapticType::Selection);
    }
    bool hasDropped = false;
    for (int left = tap.CreationCount_Range.Random(); left > 0; --left) {
        const Ref<DrawnObject> dropped = Drops::TryDrop_CheckFreeCells(*table);
        if (!dropped && !hasDropped) {
            VibrateSystem::Haptic(HapticType::RigidImpact);
            return RefundATap();
        }
        // With 3 to create and room for one, the second try fails while left is 2, so two are
        // carried. The tap stays spent, as something did drop.
        if (!dropped) return Carry(*table, left);
        hasDropped = true;
        Drops::PositionTapSpawn(*dropped, Thing());
        if (const std::string extra = table->DropVaultPrefab(); !extra.empty())
            DrawnObject::CreateAtPointAndSwoopToFreeCell(extra, Thing().Position2D());
    }
    VibrateSystem::Haptic(HapticType::Selection);
}

void Component_OnTapBehavior::Carry(const LootTable& table, int count) {
    for (; count > 0; --count) {
        std::string name = table.DropPrefab();
        // An empty draw still uses up one of the count.
        if (name.empty()) continue;
        if (Thing().GetMetaCell())
            Thing().Add<LootBundle>().AddPrefabLoot(std::move(name));
        else
            LootOrb::Create(name); // nobody could take it out of the air
    }
}

void Component_OnTapBehavior::FillRecord(SaveData_DrawnObject& record) const {
    const MatchObjectDefinition& kind = *Thing().OriginalDefinition();
    if (kind.NumTaps.Max != 0) record.taps = {tapsLeft, startingTaps};
    if (kind.OnTapLimit.Max != 0) record.limitedTaps = {tapsLimitLeft, startingLimitTaps};
    if (tapRechargeTimer) record.tapRechargeTimer = TimeStamp(*tapRechargeTimer).GetTime();
}
void Component_OnTapBehavior::ApplyRecord(SaveData_DrawnObject& record) {
    // Each value is moved out of the record as it is read. A product ends up with no taps,
    // whatever was saved for it.
    if (const auto taps = std::exchange(record.taps, {}); taps && !Thing().IsCategoryProduct())
        std::tie(tapsLeft, startingTaps) = std::tie(taps->left, taps->starting);
    else if (taps)
        tapsLeft = startingTaps = 0;
    if (const auto taps = std::exchange(record.limitedTaps, {}))
        std::tie(tapsLimitLeft, startingLimitTaps) = std::tie(taps->left, taps->starting);
    const auto recharged = std::exchange(record.tapRechargeTimer, {});
    // Sets the longest wait allowed, or nothing if the kind doesn't recharge; in that case the
    // saved time is dropped.
    WaitForTap();
    // No longer than that, wherever the device's clock stood.
    if (recharged && tapRechargeTimer)
        tapRechargeTimer = std::min(*tapRechargeTimer, TimeStamp(*recharged).ConvertUtcTime());
}
