/*
 * Keeps a span of time in which energy costs nothing, stored as two numbers in the preferences: an
 * end and a count of seconds. Tapping a piece reaches TakeEndlessEnergy, which may ask first;
 * Begin then adds the time and removes the piece. Currencies and the bar ask back through the
 * answers set in Install, so that has to run before either can know of the free time.
 */
#include "purchases/InfinityEnergySystem.h"
#include "board/DrawnObject.h"
#include "definitions/Currencies.h"
#include "definitions/MatchObjectDefinition.h"
#include "foundation/PaidTime.h"
#include "foundation/Terms.h"
#include "hud/Component_CurrencyBar.h"
#include "motion/EffectManager.h"
#include "motion/Effects.h"
#include "objects/TapCalls.h"
#include "persistence/Prefs.h"
#include "ui/Messages.h"

namespace {
constexpr const char *SaveKey_InfinityDateTime = "SaveKey_InfinityDate", *SaveKey_Given = "SaveKey_InfinityGiven";

// Where no count was saved beside the end, INT32_MAX stands in for it.
PaidTime Read() {
    return {DateTime::FromTicks(SaveUtils::GetLong(SaveKey_InfinityDateTime)),
            double(SaveUtils::GetLong(SaveKey_Given, INT32_MAX))};
}
// Seconds are rounded up, so 59.2 is stored as 60 and saving takes no fraction away.
void Keep(const PaidTime& time) {
    SaveUtils::SetLong(SaveKey_InfinityDateTime, time.end.Ticks());
    SaveUtils::SetLong(SaveKey_Given, std::int64_t(std::ceil(time.seconds)));
}

// The bar changes when what flies to it arrives.
void Begin(DrawnObject& piece) {
    const int seconds = int(piece.OriginalDefinition()->Strength);
    // The time is added before the piece goes: if it is refused, the piece stays on the board.
    if (!piece.InTappableState() || !InfinityEnergySystem::AddInfinityTime(seconds)) return;
    const WorldPoint at = piece.DrawnObjectPosition2D();
    piece.DestroyDrawnObject(DeathReasonID::Tapped);
    Effects::Play(ParticleSystemConfig::CurrencyTounched, at);
    EffectManager::Fly({.icon = "icon_Energy", .to = "icon_Energy", .from = at});
}
// It fills the bar, too, which is a pity while that is nearly full.
void TakeEndlessEnergy(DrawnObject& piece) {
    constexpr float plenty = 0.7f;
    const auto energy = CurrencyID::Energy;
    // With a cap of 100, a tap at 60 begins at once and one at 80 asks first. While the free time
    // runs, nothing is asked.
    if (InfinityEnergySystem::IsInInfinity() ||
        float(Currencies::GetCurrencyAmount(energy)) < plenty * float(Currencies::GetCurrencyCaps(energy)))
        return Begin(piece);
    UIPanel_EasyPopup_TwoButton::Open({.title = piece.OriginalDefinition()->Name(),
                                       .content = Say("screen.energy.endless"),
                                       .funcAction = [piece = Ref<DrawnObject>(piece)] {
                                           // The piece may be gone by the time the player answers,
                                           // and Begin checks again whether it can be tapped.
                                           if (piece) Begin(*piece);
                                       }});
}
} // namespace

void InfinityEnergySystem::Install() {
    Currencies::IsFree.Answer([](CurrencyID id) { return id == CurrencyID::Energy && IsInInfinity(); });
    Component_CurrencyBar::FreeSeconds.Answer([](CurrencyID) { return GetInfinityTimeLeft(); });
    TapCalls::Add("CustomCall_EnergyTapped", TakeEndlessEnergy);
}

double InfinityEnergySystem::GetInfinityTimeLeft() {
    PaidTime time = Read();
    const DateTime end = time.end;
    const double left = time.Left();
    // Left() may move the end; only then is anything written, so asking often doesn't save each
    // time.
    if (time.end != end) Keep(time);
    return left;
}
bool InfinityEnergySystem::IsInInfinity() {
    if (!SaveUtils::HasKey(SaveKey_InfinityDateTime)) return false; // he never had any
    return !TimerService::IsRemoteTimeDirty() && GetInfinityTimeLeft() >= 0;
}
bool InfinityEnergySystem::AddInfinityTime(int seconds) {
    if (seconds < 1 || TimerService::IsRemoteTimeDirty()) return false;
    PaidTime time = Read();
    time.Add(seconds);
    Keep(time);
    Currencies::Fill(CurrencyID::Energy);
    return true;
}
