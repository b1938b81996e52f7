#pragma once
#include "definitions/CurrencyID.h"
#include "engine/Hook.h"
#include "engine/Pch.h"
#include "foundation/TimeStamp.h"

class MatchObjectDefinition;

enum class EnumEconEarnType : std::int32_t; // see EconTypes.h
enum class EnumEconSpendType : std::int32_t;

// How sheets and texts call the currencies.
namespace UIHelper {
// "coins", "gold", "Gems", "energy" ..., however written; NONE for anything else.
CurrencyID GetCurrencyIDByString(std::string_view name);
// The picture that stands for it inside of texts; empty for none.
std::string_view GetPrefabNameByCurrencyID(CurrencyID id);
} // namespace UIHelper
namespace UIGlobal {
// The thing that stands for it on cards and in flights; empty for none.
std::string_view GetCurrencyPrefabByCurrencyID(CurrencyID id);
} // namespace UIGlobal

// All money of the player, and what it can hold. The energies stop at their caps and come back with time; all others
// raise theirs. Features listen here to what is earned and spent. NONE and LevelKey are no money: of them there is
// always 0.
class Currencies : public Singleton<Currencies> {
public:
    static constexpr int k_energyEveryNSeconds = 180, k_eventEnergyEveryNSeconds = 240, k_eventEnergyAmount = 75;
    static constexpr int k_energyBaseCap = 80; // grows with the player's level

    static int GetCurrencyAmount(CurrencyID id);
    static void SetCurrencyAmount(CurrencyID id, int amount);
    static int GetCurrencyCaps(CurrencyID id); // -1: no such currency
    static void SetBaseCurrencyCaps(CurrencyID id, int cap);
    static bool IsFull(CurrencyID id); // only an energy can be

    // Gives what an energy could not hold, unless it may be overfilled.
    static int Credit(CurrencyID id, int amount, bool canBiggerThanCapacity, EnumEconEarnType earned);
    static void Charge(CurrencyID id, int amount, EnumEconSpendType spent,
                       const MatchObjectDefinition* source = nullptr);
    // Up to the cap; and exactly to the cap.
    static void Fill(CurrencyID id);
    static void ResetCaps(CurrencyID id);
    // Asked on the way to a purchase: when it isn't enough, whoever listens to OnLack knows what to do.
    static bool CanAffordOrTip(CurrencyID id, int cost);
    // The same without a word to the player; what he lacks is still counted.
    static bool CanAfford(CurrencyID id, int cost);
    // Never below what every player can hold.
    static void UpdateCurrencyCap(CurrencyID id, int difference, bool decrease);

    // What has come back since it was asked last; of all energies, as long as the game runs.
    static void UpdateEnergyFromAppointment(CurrencyID energy = CurrencyID::Energy);
    static void UpdateAllEnergies();
    static const std::optional<TimeStamp>& NextEnergyTime(CurrencyID energy = CurrencyID::Energy);
    static void RestartAppointment(CurrencyID energy);
    static int GetEnergyToFullTime(); // seconds

    // What the counters show while they still run after the real amount.
    static int GetShownAmount(CurrencyID id);
    static void SetShownAmount(CurrencyID id, int amount);
    static void UpdateUICurrencyAmountImmediately();
    // How often the energy ran dry.
    static int EnergyEmptyTimes() { return Instance().energyEmptyTimes; }

    inline static PerRun<Signal<CurrencyID, int>> OnChanged; // and the amount before
    inline static PerRun<Signal<CurrencyID, int, EnumEconEarnType>> OnEarned;
    inline static PerRun<Signal<CurrencyID, int, EnumEconSpendType, const MatchObjectDefinition*>> OnSpent;
    inline static PerRun<Signal<CurrencyID>> OnLack;       // and the player is to be told
    inline static PerRun<Signal<CurrencyID>> OnCantAfford; // whoever asked, and for whatever reason
    inline static PerRun<Signal<>> OnLocked;               // he would pay with gems, but purchases are locked
    // Whether a currency costs nothing just now.
    inline static const Hook<bool(CurrencyID)> IsFree{[](CurrencyID) { return false; }};

    // The player reached a level: he can hold more energy.
    static void ReachLevel(int level);

    // Saved with the player's values; a new player gets what he starts with.
    static void SetNewGameData();
    static void SaveValues();
    static void LoadValues();

private:
    friend Singleton;
    struct Purse {
        int amount = 0, cap = 0, shown = 0;
        std::optional<TimeStamp> next; // when an energy gets its next point
    };
    Currencies();
    static Purse* Find(CurrencyID id);
    static int Update(CurrencyID id, int delta, bool canBiggerThanCapacity);
    std::map<CurrencyID, Purse> purses;
    int energyEmptyTimes = 0;
};
