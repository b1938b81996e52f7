#pragma once
#include "board/ObjectPart.h"

// The tin helper: a thing of the board that has so many seconds of work in it. Dropped onto something that is being
// built, or is to be, he does all of it that he can, and then comes back, unless he is used up.
class WorkerObject : public ObjectPart {
public:
    // Of his seconds. He waits until he is free again.
    int WorkingTimeLeft() const { return workingTimeLeft; }
    int WholeTime() const;
    bool IsWorking() const { return isWorking; }
    bool IsCanWorker() const;

    // For jobs: takes a share of so many seconds, and says what is left of them; below 0 he can do nothing.
    int SetToWork(int secondsNeeded);
    void SetToIdle();
    void GoHome(); // to his own place

    // A tap asks how much is left in him; whoever shows it hears of it.
    inline static PerRun<Signal<WorkerObject&>> OnAsk;
    // His work is done, and he can do more.
    inline static PerRun<Signal<WorkerObject&>> OnFree;

    static bool IsOf(const MatchObjectDefinition& kind);
    void Start() override;
    bool Tapped() override;
    void Dragged(bool begins) override; // off his way to a site
    void FillRecord(SaveData_DrawnObject& record) const override;
    void ApplyRecord(SaveData_DrawnObject& record) override;
    bool MaySelect() const override { return !isWorking; }
    bool MayMerge() const override { return !isWorking; }
    std::vector<Ref<DrawnObject>> FindBoostTargets() const override;

private:
    void UseUp();
    int workingTimeLeft = 0;
    bool isWorking = false;
};
