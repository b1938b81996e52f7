#include "board/CollectVFX.h"
#include "board/DrawnObject.h"
#include "definitions/MatchObjectDefinition.h"
#include "engine/Random.h"
#include "engine/Time.h"
#include <numbers>

void Component_CollectVFX::Awake() {
    thing = GetObject().Get<DrawnObject>();
    begun = Time::Now() - Random::Looks().Unit();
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
    constexpr double Seconds = 0.75; // each way
    if (!thing || !thing->IsInASelectableState() || thing->GetPicture()->tint.amount > 0 || !CheckPass()) return {};
    const bool rests = thing->RequiresCellPlacement() && thing->GetMetaCell();
    const float value = rests ? float(0.5 - 0.5 * std::cos((Time::Now() - begun) / Seconds * std::numbers::pi)) : 0;
    const float size = 0.9f + 0.2f * value;
    return {.stretch = {size, size}, .light = 0.25f * value};
}
