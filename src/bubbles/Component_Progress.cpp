/*
 * Gives each worker with some work behind him a bar, and slides it in and out as he becomes free
 * or busy. Install looks for missing bars whenever workers change; Update reads the worker in
 * every frame.
 */
#include "bubbles/Component_Progress.h"
#include "engine/Time.h"
#include "objects/Worker.h"

void Component_Progress::Install() {
    Worker::OnChanged->Connect([] {
        if (!Board::Current()) return;
        const auto shown = All<Component_Progress>(Board::InWorldUIRoot());
        // A worker with all his time left gets no bar, nor one who has a bar already.
        for (const Ref<WorkerObject>& worker : DrawnObject::GetAllParts<WorkerObject>())
            if (worker->WorkingTimeLeft() < worker->WholeTime() &&
                std::ranges::none_of(shown, [&](const auto& bar) { return bar->worker == worker; }))
                Over<Component_Progress>(Board::InWorldUIRoot(), worker->Thing(), "WorldUI_RedProgress", *worker);
    });
}
void Component_Progress::Awake() {
    size = {110, 24};
    ProgressBarSlider = Add<ProgressBar>("slider", Area(), Look::Coral);
    grown = 0;
    Update();
}
void Component_Progress::Update() {
    if (!worker) return;
    constexpr float growSeconds = 0.1f, shrinkSeconds = 0.13f, height = 0.5f, rest = 0.1f;
    const bool isSeen = worker->IsCanWorker() && worker->Thing().Idle() && !worker->Thing().Selected();
    // Grows in 0.1 seconds and shrinks in 0.13: a frame of 0.02 seconds adds 0.2. Meanwhile
    // beside.y goes from 0.6 to 0.1.
    grown = std::clamp(grown + Time::Delta() / (isSeen ? growSeconds : -shrinkSeconds), 0.f, 1.f);
    beside.y = rest + height * (1 - grown);
    ProgressBarSlider->Show(grown > 0);
    ProgressBarSlider->Set(float(worker->WorkingTimeLeft()) / float(std::max(1, worker->WholeTime())));
}
