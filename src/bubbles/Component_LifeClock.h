#pragma once
#include "bubbles/WorldBubble.h"
#include "foundation/DateTime.h"

// How long a thing stays that is only there for a while. Then it is gone.
class Component_LifeClock : public WorldBubble {
public:
    // Until then, as TimerService tells the time.
    static void StartDestoryCountDown(DrawnObject& thing, DateTime end);

    explicit Component_LifeClock(DateTime end) : end(end) {}
    void Awake() override;

private:
    const DateTime end;
};
