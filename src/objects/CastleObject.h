#pragma once
#include "objects/LootBearer.h"
#include "objects/TimedJob.h"

class PiecesMakingDefinition;

// Eats whatever is of its own chain, and grows by it. Now and then it has something for whoever pays: the larger it is,
// the more.
class CastleObject : public LootBearer {
public:
    static constexpr int MaxLevel = 5;
    CastleObject();
    TimedJob work, rest; // what it has is brought out; until it has something again

    int CurentLevel() const { return level; }
    int GetExp() const { return exp; }
    int GetNextExp() const; // 0: it can't grow
    bool IsUpLevel() const { return level < MaxLevel; }
    float StarFillAmount() const;
    bool IsCollect() const { return !rest.Running(); }
    // Something is on its way into it: what it gains by that is seen when it arrives.
    bool IsEating() const { return flying > 0; }
    // None where its sheet has none.
    const PiecesMakingDefinition* GetPieceDefinition() const;

    // Of several of a chain the first one eats that can still grow.
    bool CanBeFedWith(const DrawnObject& food) const override;
    void BeFedWith(DrawnObject& food) override;
    void AddExp(int amount);

    // A tap asks whether to bring it out; whoever shows the question answers with ClickToCollect. If nobody hears it,
    // that is done at once.
    inline static PerRun<Signal<CastleObject&>> OnAsk;
    void ClickToCollect();

    static bool IsOf(const MatchObjectDefinition& kind);
    // The finest house of a chain: nothing is made of it any more, and its castle is full.
    static bool HasNoUse(const MatchObjectDefinition& house);
    void Start() override;
    bool Tapped() override;
    void Removed() override;
    bool MayMerge() const override { return false; }
    void LootTaken() override;
    RewardItem StepReward() const override;
    void FillRecord(SaveData_DrawnObject& record) const override;
    void ApplyRecord(SaveData_DrawnObject& record) override;

    // ---- Nothing uses it yet

    // The view goes to the first castle that has something, comes near, and taps it.
    static void CheckCastleToCollect();

private:
    void OnCollectFinish();
    void ShowReady();
    int level = 1, exp = 0, flying = 0;
};
