#pragma once
#include "definitions/Rewards.h"
#include "events/PiggyBank.h"

// One more piggy bank for the energy of the guests' islands, and one for that of the neighbours'. Nobody gives them
// rules yet, and without rules nothing drops in, nothing can be paid, and nothing is saved.
class PiggyBankEventActivity : public Singleton<PiggyBankEventActivity> {
public:
    struct PiggyBankEventConfig {
        std::int32_t multipleEnergy = 0, fillFullEnergy = 0, payID = 0, price = 0;
    };
    struct Bank {
        CurrencyID energy;
        PiggyBankEventConfig config;
        PiggyBank data;
        bool IsActive() const { return config.fillFullEnergy > 0 && !data.isBought; }
    };
    Bank zoo{CurrencyID::EventEnergy}, npc{CurrencyID::NpcEventEnergy};

    static void PaySuccess(Bank& bank);
    void Fill(CurrencyID energy, int spent, const Rewards::From& at);
    static void Install();
    template <class Archive> void Fields(Archive& archive) {
        archive.Version(std::int32_t(1));
        archive(zoo.data, npc.data);
    }
};
