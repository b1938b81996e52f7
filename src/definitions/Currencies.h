#pragma once
#include "engine/Hook.h"
#include "engine/Pch.h"
#include "foundation/TimeStamp.h"

class MatchObjectDefinition;

enum class CurrencyID : std::int32_t {
    NONE,
    Emblems, // coins
    Stone,
    Premium, // gems
    Energy,
    MagicWand,
    EventEnergy,
    LevelKey, // has no amount
    NpcEventEnergy
};

// Where something earned came from, and what was paid for: reports count them by these names and numbers.
enum class EnumEconEarnType : std::int32_t {
    COLLECT,
    SELL,
    IAP,
    DAILY,
    TIME_PASS,
    BUY_ENERGY,
    BUY_STONE,
    BUY_COIN,
    REWARDED = 9,
    CRM_OFFER,
    UI_COLLECT,
    STEP_REWARD,
    ITEM_DISCOVER,
    FILL_CAP,
    DEBUG,
    AD,
    SNAP,
    LEVEL_UPDATE,
    MARKET_GET,
    MARKET_BUY,
    FLY_ENERGY,
    MATCH,
    PIGGYBANK,
    GOAL_DAILY,
    ENERGY_SHOP,
    ENERGY_SHOP_BUY,
    ENERGY_SHOP_AD,
    LOTTERY,
    UNLOCK,
    FOG_UNLOCK,
    ORDER,
    COMEBACK,
    BATTLEPASS,
    SCOREEVENT,
    MAIL,
    CrossPromotion,
    StrengthChest,
    MapChest,
    CycleGift,
    FloatingBalloon
};
enum class EnumEconSpendType : std::int32_t {
    SPEEDUP,
    UNLOCK = 2,
    LEVEL_REWARD,
    WAKE_UP,
    BUY_ENERGY,
    BUY_STONE,
    BUY_COIN,
    BUY_ITEM,
    PLAY_LEVEL,
    BUY_GACHA,
    BUY_TIME,
    DOUBLE_REWARD,
    DUPLICATE,
    SPIN,
    RESPIN,
    EVENT_FINAL_ITEM,
    BUY_HEART,
    PLAY_SCORE_ATTACK,
    BOOSTER_PURCHASE,
    SPINNER_STANDARD,
    SPINNER_PREMIUM,
    BUY_BUNDLE,
    BUY_ITEM_KALA,
    UPGRADE_ZEN_TEMPLE,
    EGG_BANK,
    CODE_RETURN,
    SKIP_GOAL,
    UI_SPEND,
    BUY_GOLDPASS,
    CLEAR_FOG,
    BUY_EVENT,
    INAPP_MESSAGE,
    BUY_ORDER,
    LEVEL_PASS,
    BUY_DUPE,
    EVENT_BUY_PASS,
    SKIP_TIME,
    DEBUG,
    MARKET_UPDATE,
    MARKET_BUY,
    ZOO_GRID,
    StrengthChest
};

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
// raise theirs. Features listen here to what is earned and spent. What has no amount is 0, and stays so.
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
    static bool CanAfford(CurrencyID id, int cost) { return IsEnough(id, cost, false); }
    static bool CanAffordOrTip(CurrencyID id, int cost) { return IsEnough(id, cost, true); }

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
    inline static PerRun<Signal<CurrencyID, int, bool>> OnLack; // the cost, and whether the player should be told
    // Whether a currency costs nothing just now, and whether it may be spent at all.
    inline static const Hook<bool(CurrencyID)> IsFree{[](CurrencyID) { return false; }};
    inline static const Hook<bool(CurrencyID)> MaySpend{[](CurrencyID) { return true; }};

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
    static bool IsEnough(CurrencyID id, int cost, bool tip);
    std::map<CurrencyID, Purse> purses;
    int energyEmptyTimes = 0;
};
