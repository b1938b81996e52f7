#pragma once
#include "objects/LootBearer.h"
#include "objects/TimedJob.h"

class ObstacleDefinition;

// Rocks, trunks and thickets lie in the way until they are cleared, step by step: each is paid for, takes a worker at
// home, and uncovers something. The last one takes its time. Some open to whoever gathers the right things instead, and
// some lie there for ever. Nobody walks through one that can't be pushed aside.
class ObstacleObject : public LootBearer {
public:
    ObstacleObject();
    TimedJob job;

    int Steps() const;                                                   // of its kind
    int CurentIndex() const { return job.Running() ? inWork : cleared; } // the step that was begun last; 0: untouched
    bool ProgressEmpty() const { return CurentIndex() >= Steps(); }
    // The row of the next one: what it costs, and what it may bring. None when there is none, or it is cleared.
    const ObstacleDefinition* NextStep() const;
    // Of the next one.
    int StepSeconds() const;
    // How many steps are left is to be seen now.
    bool ShowsSteps() const;

    // A tap asks whether to begin the next step; whoever shows the question answers with Clear, or with TryUnlock. If
    // nobody hears it, that is done at once.
    inline static PerRun<Signal<ObstacleObject&>> OnAsk;
    void Clear();
    // He has too little energy for it. True: he was offered some; else he is told as ever.
    inline static const Hook<bool()> OfferEnergy{[] { return false; }};

    // ---- One that opens to things of the board, and keeps them
    bool IsSpecial() const;
    inline static const Hook<std::vector<PrefabItem>(const MatchObjectDefinition&)> Wishes{
        [](const MatchObjectDefinition&) { return std::vector<PrefabItem>(); }};
    // False: something is missing still.
    bool TryUnlock();
    static bool MayBeGiven(const DrawnObject& gift);

    // A step was done; what it uncovered lies there.
    inline static PerRun<Signal<ObstacleObject&>> OnStepDone;

    // On a neighbour's island the fog goes with what was cleared before it, or has woken up there.
    static void ClearFogBeside(WorldPoint at);

    static bool IsOf(const MatchObjectDefinition& kind);
    void Start() override;
    bool Tapped() override;
    void Removed() override;
    bool IsNail() const override;
    bool MayMerge() const override { return false; }
    bool IsUsedUp() const override { return ProgressEmpty(); }
    RewardItem StepReward() const override; // of the step that was done last
    void FillRecord(SaveData_DrawnObject& record) const override;
    void ApplyRecord(SaveData_DrawnObject& record) override;

private:
    void OnClearFinish();
    int LastStepSeconds() const;
    int cleared = 0, inWork = 0;
    bool isUnlocked = false;
};
