#pragma once
#include "definitions/Rewards.h"
#include "events/PiggyBank.h"
#include "events/UIPanel_PiggyBank.h"
#include "foundation/TimeWindow.h"

class PaidPack;

// The piggy bank of the garden. Each of its turns begins with an empty one, which can be bought once. The server says
// how long they are, how much it holds and what it costs.
class PiggyBankActivity : public Singleton<PiggyBankActivity> {
public:
    static void Install();
    template <class Archive> void Fields(Archive& archive) {
        if (archive.Version(std::int32_t(1)) == 1) archive(bank, emptied);
    }

private:
    std::optional<TimeWindow> Turn(); // that goes on
    bool IsActive() { return Turn() && !bank.isBought; }
    void Fill(int spent);
    bool Give(PaidPack& pack);
    UIPanel_PiggyBank::Data Now();

    PiggyBank bank;
    std::uint64_t emptied = 0; // in which turn: seconds since 1970
    Rewards::From spentAt;
};
