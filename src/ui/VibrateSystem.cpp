#include "ui/VibrateSystem.h"
#include "bridge/TarvoSdkBase.h"
#include "persistence/Commit.h"
#include "persistence/SavedModules.h"

void VibrateSystem::Haptic(HapticType cue) {
    if (*IsHapticsActive) TarvoSdk::Instance().Vibrate(cue == HapticType::Selection ? "Selection" : "RigidImpact");
}
void VibrateSystem::SetHapticsActive(bool on) {
    *IsHapticsActive = on;
    AutoCommit::Soon();
}
void VibrateSystem::Install() {
    SavedModules::Add({.key = "f_haptics",
                       .saveValues = [] { PlayerDataPrefs::Instance().SetBool("f_haptics", *IsHapticsActive); },
                       .loadValues = [] { *IsHapticsActive = PlayerDataPrefs::Instance().GetBool("f_haptics"); }});
}
