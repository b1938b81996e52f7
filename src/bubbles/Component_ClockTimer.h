#pragma once
#include "bubbles/WorldBubble.h"
#include "objects/TimedJob.h"
#include "ui/Parts.h"

// The time that a job on the board still takes, over the thing that is built or cleared. At its end a button finishes
// it for nothing, or for a few gems when all workers are busy; a film takes some of the time.
class Component_ClockTimer : public WorldBubble {
public:
    explicit Component_ClockTimer(TimedJob& job) : job(job) {}
    static void Install();

    void Awake() override;
    void Update() override;

protected:
    WorldPoint Settle(WorldPoint at, Vec2 half) override; // at the foot, where somebody looks over the thing

private:
    void OnClick();
    void ShowFilm();
    void SetVeryFastEffect(bool on);
    Ref<TimedJob> job;
    Ref<ProgressBar> ProgressContainer;
    Ref<PushButton> freeButton, ADQiqiu;
    float untilFilm = 0; // seconds until it is asked for again
    float offered = 0;   // seconds since a skip for gems is
    bool isFast = false;
};
