#pragma once
#include "board/ObjectPart.h"
#include "foundation/DateTime.h"

class LootTable;

// What a tap does to a thing, how many taps it has left, and when they come back: for kinds whose row says something
// of taps.
class Component_OnTapBehavior : public ObjectPart {
public:
    int tapsLeft = 0, startingTaps = 0;           // one that never recharges has no more than these
    int tapsLimitLeft = 0, startingLimitTaps = 0; // harvests, or how often the taps come back
    std::optional<DateTime> tapRechargeTimer;     // when the next tap comes back, also while the game is closed

    static bool IsOf(const MatchObjectDefinition& kind);

    void Awake() override { RollTaps(); }
    void Start() override;
    void UpdateObject() override;
    bool KeepsAwake() const override { return tapRechargeTimer && tapsLeft < startingTaps; }
    bool Tapped() override;
    void FillRecord(SaveData_DrawnObject& record) const override;
    void ApplyRecord(SaveData_DrawnObject& record) override;

    bool HasTapsAvailable() const;
    bool IsUsedUp() const; // the last tap was its end
    // What could not be done costs nothing.
    void RefundATap();

private:
    void RollTaps();
    bool RechargesTaps() const;
    void WaitForTap();
    void DropLoot();
    void Carry(const LootTable& table, int count);
};
