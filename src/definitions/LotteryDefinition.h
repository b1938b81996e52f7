#pragma once
#include "definitions/RewardItem.h"
#include "definitions/Table.h"

// A prize of the energy lottery. Each of the four draws of a cycle has weights of its own.
class LotteryDefinition {
public:
    std::string Uid;
    RewardItem Reward;
    bool IsMain = false;
    std::array<float, 4> Weights{};
    int Counter = 0;

    static void LoadData() { Table<LotteryDefinition>::LoadData(); }
    static const LotteryDefinition* GetDefinition(const std::string& uid) {
        return Table<LotteryDefinition>::Find(uid);
    }
    static const std::vector<const LotteryDefinition*>& Lotterys() { return Table<LotteryDefinition>::All(); }
    // The server may tune prizes that there are. True when it changed one.
    static bool TryChangeLotterysByRemoteConfig();

    static constexpr SheetInfo Sheet{.name = "Lottery"};
    const std::string& Key() const { return Uid; }
    void Read(const SheetRow& cell);
};
