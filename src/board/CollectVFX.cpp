#include "board/CollectVFX.h"
#include "board/DrawnObject.h"
#include "engine/Random.h"
#include "engine/Time.h"
#include <numbers>

void Component_CollectVFX::Awake() {
    thing = GetObject().Get<DrawnObject>();
    begun = Time::Now() - Random::Looks().Unit();
}
Pose Component_CollectVFX::Now() {
    constexpr double Seconds = 0.75; // each way
    if (!checkPass || !thing || !thing->IsInASelectableState() || thing->GetPicture()->tint.amount > 0) return {};
    const bool rests = thing->RequiresCellPlacement() && thing->GetMetaCell();
    const float value = rests ? float(0.5 - 0.5 * std::cos((Time::Now() - begun) / Seconds * std::numbers::pi)) : 0;
    const float size = 0.9f + 0.2f * value;
    return {.stretch = {size, size}, .light = 0.25f * value};
}
