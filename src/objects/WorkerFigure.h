#pragma once
#include "engine/Pch.h"

class DrawnObject;

// The worker who stands beside a thing and swings his hammer until its job is done.
class WorkerFigure : public Component {
public:
    // From then on each job that wants him has him.
    static void Install();
    void Start() override;

private:
    static Ref<WorkerFigure> Of(const DrawnObject& thing);
    static void Come(const DrawnObject& thing);
    static void Go(const DrawnObject& thing);
    Routine Work();
};
