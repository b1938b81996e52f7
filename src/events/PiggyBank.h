#pragma once
#include "definitions/CurrencyID.h"
#include "definitions/Rewards.h"
#include "foundation/RandomUtil.h"

// Some of the energy that the player spends drops into it. Once it is full he may buy what is in it.
struct PiggyBank {
    std::int32_t energy = 0;
    bool isBought = false;

    // So many times what was spent, a tenth more or less. Gives what found room.
    int Fill(int spent, float multiple, int full) {
        constexpr float most = 1e9f; // the server may say anything
        if (isBought || spent < 1 || energy >= full) return 0;
        const int whole = int(std::clamp(multiple * float(spent), 0.f, most)), more = whole / 10;
        const int gained = std::clamp(whole + RandomUtil::RandomInt(-more, more), 0, full - energy);
        energy += gained;
        return gained;
    }
    // From where it was spent: an icon for each 5.
    static void Fly(CurrencyID energy, int gained, const Rewards::From& from);
    template <class Archive> void Fields(Archive& archive) { archive(energy, isBought); }
};
