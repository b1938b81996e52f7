/*
 * Shows the time left over a thing that stays for a while, and lets the thing die when it is over.
 * The countdown does the work; the end is fixed when the clock is made.
 */
#include "bubbles/Component_LifeClock.h"
#include "foundation/Terms.h"
#include "ui/Countdown.h"
#include "ui/Parts.h"

void Component_LifeClock::StartDestoryCountDown(DrawnObject& thing, DateTime end) {
    // What is already over goes at once and never gets a clock.
    if (end <= TimerService::UtcNow()) return thing.DestroyDrawnObject_Immediate(DeathReasonID::LifeTimedOut);
    Over<Component_LifeClock>(Board::InWorldUIRoot(), thing, "WorldUI_LifeClock", end);
}
namespace {
// Else it would seem to open then.
std::string LeavesIn(double seconds) {
    return Say("screen.chest.leaves", TimeText::Left(seconds));
}
} // namespace
void Component_LifeClock::Awake() {
    size = {0, Plate::Height};
    Countdown::On(Add<Plate>("OptionalLabel", Area()), {.end = end, .form = LeavesIn, .atEnd = [this] {
                                                            // The thing may have gone before its time.
                                                            if (const Ref<DrawnObject> thing = Thing())
                                                                thing->TrySetToSetToDying(DeathReasonID::LifeTimedOut);
                                                        }});
}
