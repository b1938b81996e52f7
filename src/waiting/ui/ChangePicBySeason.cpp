/*
 * Whenever it is enabled, gives the sprite the current season's picture from the row that its
 * present one belongs to; other pictures stay.
 */
#include "waiting/ui/ChangePicBySeason.h"
#include "definitions/Season.h"
#include "engine/widgets/Views.h"
#include "foundation/TimerSystem.h"

void ChangePicBySeason::OnEnable() {
    struct Flower {
        std::string_view name;
        bool flipped = false;
    };
    constexpr Flower kinds[][4] = {
        {{"FlowerSpring"}, {"FlowerSummer", true}, {"FlowerAu", true}, {"FlowerWinter"}},
        {{"FlowerSpring2"}, {"FlowerSummer"}, {"FlowerAu"}, {"FlowerWinter2"}},
    };
    const Ref<Sprite> target = GetObject().Get<Sprite>();
    if (!target) return;
    // The flip counts too, as both rows have "FlowerSummer": flipped it belongs to the first,
    // unflipped to the second.
    const auto isShown = [&](const Flower& one) { return one.name == target->name && one.flipped == target->flipped; };
    for (const auto& kind : kinds)
        if (std::ranges::any_of(kind, isShown)) {
            const Flower& now = kind[int(GetSeason(TimerService::UtcNow()))];
            target->name = now.name;
            target->flipped = now.flipped;
            return;
        }
}
