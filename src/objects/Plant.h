#pragma once
#include "objects/LootBearer.h"
#include "objects/TimedJob.h"

// A bed grows one harvest after another, and carries it until the player takes it. After the last one weeds are left.
class Plant : public LootBearer {
public:
    Plant();
    TimedJob job; // the next harvest grows

    // A tap while it grows: whoever shows how long that takes answers with job.Tapped(). If nobody hears it, that is
    // done at once.
    inline static PerRun<Signal<Plant&>> OnAsk;
    // An event lets it grow faster.
    inline static const Hook<bool()> IsHarvestBuff{[] { return false; }};

    static bool IsOf(const MatchObjectDefinition& kind);
    void UpdateObject() override;
    bool Tapped() override;
    void Removed() override { job.Cancel(); }
    void LootTaken() override;
    void FillRecord(SaveData_DrawnObject& record) const override;
    void ApplyRecord(SaveData_DrawnObject& record) override;

private:
    void Harvest();
    void Grow();
    void ShowGrowing();
    int FullSeconds() const; // as its row says
    int GrowSeconds() const; // as long as events leave of them
    int& HarvestsLeft() const;
};
