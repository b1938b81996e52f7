#pragma once
#include "objects/BuildSite.h"

class PiecesMineDefinition;

// Whoever pays gets something out of it. After so many times it is worked out, and has to be built anew; after so many
// rounds it becomes a larger one.
class MineObject : public BuildSite {
public:
    MineObject();
    TimedJob work;

    // None where its sheet has none.
    const PiecesMineDefinition* GetPieceMineDefinition() const { return row; }
    int CurentSize() const { return sizeIndex; } // so often it was worked in this round
    bool CanLoop() const;                        // it is worked out
    int StarCount() const;
    float StarFillAmount() const; // of the rounds until it is larger

    // A tap asks whether to work; whoever shows the question answers with ClickToCollect. If nobody hears it, that is
    // done at once.
    inline static PerRun<Signal<MineObject&>> OnAskToWork;
    void ClickToCollect();

    static bool IsOf(const MatchObjectDefinition& kind);
    void Awake() override;
    void Start() override;
    bool Tapped() override;
    void Removed() override;
    bool MaySelect() const override { return !work.Running(); }
    bool MayMerge() const override { return !work.Running(); }
    bool IsCanBuild() const override;
    int GetDelay() const override;
    const MatchObjectDefinition& WhatComes() const override;
    std::optional<PrefabItem> Price() const override;
    void LootTaken() override;
    RewardItem StepReward() const override;
    void FillRecord(SaveData_DrawnObject& record) const override;
    void ApplyRecord(SaveData_DrawnObject& record) override;

private:
    bool IsInLastRound() const;
    void OnWorkFinish();
    void OnBuildFinish() override;
    void ShowWork(bool on);
    void ShowFence();
    void ShowLook();
    void ChangeLook();
    const PiecesMineDefinition* row = nullptr;
    int loopIndex = 0, sizeIndex = 0;
    Ref<Object> fence;
};
