#include "purchases/InfinityEnergySystem.h"
#include "board/DrawnObject.h"
#include "definitions/MatchObjectDefinition.h"
#include "foundation/Clock.h"
#include "foundation/TimerSystem.h"
#include "hud/Component_CurrencyBar.h"
#include "motion/EffectManager.h"
#include "motion/Effects.h"
#include "objects/TapCalls.h"
#include "persistence/Prefs.h"

namespace {
constexpr const char* SaveKey_InfinityDateTime = "SaveKey_InfinityDate";

// The bar changes when what flies to it arrives.
void TakeEndlessEnergy(DrawnObject& piece) {
    const int seconds = int(piece.OriginalDefinition()->Strength);
    if (!piece.InTappableState() || !InfinityEnergySystem::AddInfinityTime(seconds)) return;
    const WorldPoint at = piece.DrawnObjectPosition2D();
    piece.DestroyDrawnObject(DeathReasonID::Tapped);
    Effects::Play("MagicCenterGlowYellow", at);
    EffectManager::Fly({.icon = "icon_Energy", .to = "icon_Energy", .from = at});
}
} // namespace

void InfinityEnergySystem::Install() {
    Currencies::IsFree.Answer([](CurrencyID id) { return id == CurrencyID::Energy && IsInInfinity(); });
    Component_CurrencyBar::FreeSeconds.Answer([](CurrencyID) { return GetInfinityTimeLeft(); });
    TapCalls::Add("CustomCall_EnergyTapped", TakeEndlessEnergy);
}

DateTime InfinityEnergySystem::End() {
    return DateTime::FromTicks(SaveUtils::GetLong(SaveKey_InfinityDateTime));
}
double InfinityEnergySystem::GetInfinityTimeLeft() {
    return End() - TimerSystem::ServerUtcNow();
}
bool InfinityEnergySystem::IsInInfinity() {
    return !TimerService::IsRemoteTimeDirty() && GetInfinityTimeLeft() >= 0;
}
bool InfinityEnergySystem::AddInfinityTime(int seconds) {
    if (seconds < 1 || TimerService::IsRemoteTimeDirty()) return false;
    const DateTime end = std::max(End(), TimerSystem::ServerUtcNow()) + seconds;
    SaveUtils::SetLong(SaveKey_InfinityDateTime, end.Ticks());
    Currencies::Fill(CurrencyID::Energy);
    return true;
}
