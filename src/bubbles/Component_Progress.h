#pragma once
#include "bubbles/WorldBubble.h"
#include "objects/WorkerObject.h"
#include "ui/Parts.h"

// How much work is left in a tin helper who has done some already. It is seen while he is free.
class Component_Progress : public WorldBubble {
public:
    explicit Component_Progress(WorkerObject& worker) : worker(worker) {}
    static void Install();

    void Awake() override;
    void Update() override;

private:
    Ref<WorkerObject> worker;
    Ref<ProgressBar> ProgressBarSlider;
};
