#include "purchases/InfinityEnergySystem.h"
#include "board/DrawnObject.h"
#include "definitions/MatchObjectDefinition.h"
#include "foundation/Clock.h"
#include "foundation/Terms.h"
#include "foundation/TimerSystem.h"
#include "hud/Component_CurrencyBar.h"
#include "motion/EffectManager.h"
#include "motion/Effects.h"
#include "objects/TapCalls.h"
#include "persistence/Prefs.h"
#include "ui/Messages.h"

namespace {
constexpr const char* SaveKey_InfinityDateTime = "SaveKey_InfinityDate";

// The bar changes when what flies to it arrives.
void Begin(DrawnObject& piece) {
    const int seconds = int(piece.OriginalDefinition()->Strength);
    if (!piece.InTappableState() || !InfinityEnergySystem::AddInfinityTime(seconds)) return;
    const WorldPoint at = piece.DrawnObjectPosition2D();
    piece.DestroyDrawnObject(DeathReasonID::Tapped);
    Effects::Play("MagicCenterGlowYellow", at);
    EffectManager::Fly({.icon = "icon_Energy", .to = "icon_Energy", .from = at});
}
// It fills the bar, too, which is a pity while that is nearly full.
void TakeEndlessEnergy(DrawnObject& piece) {
    constexpr float plenty = 0.7f;
    const auto energy = CurrencyID::Energy;
    if (InfinityEnergySystem::IsInInfinity() ||
        float(Currencies::GetCurrencyAmount(energy)) < plenty * float(Currencies::GetCurrencyCaps(energy)))
        return Begin(piece);
    UIPanel_EasyPopup_TwoButton::Open({.title = piece.OriginalDefinition()->Name(),
                                       .content = ScriptLocalization::Get("screen.energy.endless"),
                                       .funcAction = [piece = Ref<DrawnObject>(piece)] {
                                           if (piece) Begin(*piece);
                                       }});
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
