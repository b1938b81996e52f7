#pragma once
#include "definitions/Rewards.h"
#include "foundation/DateTime.h"

// When a scratch card lies on the doorstep: four times a day, by the player's own clock.
struct EnergyValueFlop {
    DateTime from, to; // local
    bool IsOpen(DateTime local) const { return from < local && local < to; }
    // The one that is open then, or the next.
    static EnergyValueFlop GetNextFlop(DateTime local);
};

// Scratch cards with energy below the foil: one each time, and a good one for a new player.
class ScratchCards : public Singleton<ScratchCards> {
public:
    static void Install();
    // There is one that the player may scratch: its time has come, or it is his first.
    static bool IsCanFlop();
    // Until when; without one when the next comes.
    static DateTime GetNextTimePoint();
    struct Scratched {
        std::int32_t pos;
        std::string uid; // of the prize
        template <class Archive> void Fields(Archive& archive) { archive(pos, uid); }
    };
    static const std::vector<Scratched>& ScratchedToday();
    // What lies there is the player's. Nothing happens without a card, and where he has scratched already.
    static void Scratch(int pos, const Rewards::From& from = {});

private:
    friend class LotteryManager; // saves it, and begins each day anew
    // When he may scratch a card in those hours, now or later. None: not then.
    static std::optional<DateTime> OpensIn(const EnergyValueFlop& hours);
    static void AddReminders();
    DateTime last;
    std::int32_t today = 0;
    std::vector<Scratched> scratched;
};
