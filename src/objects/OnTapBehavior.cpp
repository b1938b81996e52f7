#include "objects/OnTapBehavior.h"
#include "board/DrawnObject.h"
#include "definitions/MatchObjectDefinition.h"
#include "engine/Time.h"
#include "objects/Plant.h"
#include "objects/TapCalls.h"
#include "persistence/ObjectRecord.h"

bool Component_OnTapBehavior::IsOf(const MatchObjectDefinition& kind) {
    return kind.TapBehavior || kind.NumTaps.Max != 0 || kind.OnTapLimit.Max != 0;
}
bool Component_OnTapBehavior::RechargesTaps() const {
    const auto& behavior = Thing().OriginalDefinition()->TapBehavior;
    return behavior && behavior->RechargesTaps && !Plant::IsOf(*Thing().OriginalDefinition());
}
void Component_OnTapBehavior::RollTaps() {
    tapsLeft = startingTaps = Thing().OriginalDefinition()->NumTaps.Random();
    tapsLimitLeft = startingLimitTaps = Thing().OriginalDefinition()->OnTapLimit.Random();
}

void Component_OnTapBehavior::Start() {
    if (!Thing().LoadedFromSave() && RechargesTaps())
        tapRechargeTimer = Timer(Thing().OriginalDefinition()->TapBehavior->RechargeTapEveryNSeconds);
}
void Component_OnTapBehavior::UpdateObject() {
    if (!tapRechargeTimer || !tapRechargeTimer->IsUpdateDone(Time::Delta())) return;
    tapsLeft = std::min(startingTaps, tapsLeft + 1);
    tapRechargeTimer->Reset();
}

bool Component_OnTapBehavior::Tapped() {
    const auto& behavior = Thing().OriginalDefinition()->TapBehavior;
    if (behavior) TapCalls::Run(behavior->Event_CustomTapFunction, Thing());
    return behavior.has_value();
}

void Component_OnTapBehavior::FillRecord(SaveData_DrawnObject& record) const {
    const MatchObjectDefinition& kind = *Thing().OriginalDefinition();
    if (kind.NumTaps.Max != 0) record.taps = {tapsLeft, startingTaps};
    if (kind.OnTapLimit.Max != 0) record.limitedTaps = {tapsLimitLeft, startingLimitTaps};
    if (tapRechargeTimer) record.tapRechargeTimer = tapRechargeTimer->GetStamp().GetTime();
}
void Component_OnTapBehavior::ApplyRecord(SaveData_DrawnObject& record) {
    if (const auto taps = std::exchange(record.taps, {}); taps && !Thing().IsCategoryProduct())
        std::tie(tapsLeft, startingTaps) = std::tie(taps->left, taps->starting);
    else if (taps)
        tapsLeft = startingTaps = 0;
    if (const auto taps = std::exchange(record.limitedTaps, {}))
        std::tie(tapsLimitLeft, startingLimitTaps) = std::tie(taps->left, taps->starting);
    const auto recharged = std::exchange(record.tapRechargeTimer, {});
    if (RechargesTaps()) {
        const float whole = Thing().OriginalDefinition()->TapBehavior->RechargeTapEveryNSeconds;
        tapRechargeTimer = Timer(whole);
        // Below 0 when it ran out while the game was closed; above the whole when the device's clock was set back.
        if (recharged) tapRechargeTimer->TimeTravelTo(std::min(whole, float(TimeStamp(*recharged).SecondsLeft())));
    }
}
