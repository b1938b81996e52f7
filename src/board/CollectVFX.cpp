/*
 * Gives a thing at rest on its cells a swell and a glow that repeat, and an unchanged pose when it
 * isn't ready. The costlier question of whether food has an eater is answered anew only every few
 * seconds.
 */
#include "board/CollectVFX.h"
#include "board/DrawnObject.h"
#include "definitions/MatchObjectDefinition.h"
#include "engine/Time.h"
#include <numbers>

void Component_CollectVFX::Awake() {
    thing = GetObject().Get<DrawnObject>();
}
bool Component_CollectVFX::CheckPass() {
    constexpr double again = 3.5;
    if (Time::Now() < checkAgain) return checkPass;
    checkAgain = Time::Now() + again;
    const auto& tap = thing->OriginalDefinition()->TapBehavior;
    const bool isFood = tap && tap->Event_CustomTapFunction == "CustomCall_CastleFakeCollect";
    return checkPass = !isFood || thing->FindEater(DrawnObject::GetAllDrawnObjects());
}
Pose Component_CollectVFX::Now() {
    constexpr double Seconds = 1.5, Every = 4.5;
    if (!thing || !thing->IsInASelectableState() || thing->GetPicture()->tint.amount > 0 || !CheckPass()) return {};
    const bool rests = thing->RequiresCellPlacement() && thing->GetMetaCell();
    if (!rests) return {};
    // One after the other, as the wind comes over the land.
    const double t = std::fmod(Time::Softly() + 60 - thing->Position2D().x / 4, Every) / Seconds;
    // The first 1.5 of each 4.5 seconds hold one wave, which peaks halfway at size 1.14 and light
    // 0.25. Things 4 units further right start a second later.
    const float value = t < 1 ? float(0.5 - 0.5 * std::cos(t * 2 * std::numbers::pi)) : 0, size = 1 + 0.14f * value;
    return {.stretch = {size, size}, .light = 0.25f * value};
}
