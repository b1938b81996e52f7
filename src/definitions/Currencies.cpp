/*
 * Keeps what the player owns of each currency, how much it can hold, and when an energy gets its
 * next point. The table of rows decides which currencies exist, which are saved and which grow
 * back; the constructor makes one purse for each row. Credit, Charge and Fill go through Update,
 * which keeps the limits, asks for a save and raises OnChanged, while SetCurrencyAmount writes the
 * purse without a signal. Time becomes energy when UpdateEnergyFromAppointment turns the points
 * that are due into a Credit. LoadValues or SetNewGameData has to fill the purses before the
 * amounts mean anything.
 */
#include "definitions/Currencies.h"
#include "bridge/Region.h"
#include "definitions/EconTypes.h"
#include "definitions/EnergyPace.h"
#include "definitions/LvDefinition.h"
#include "definitions/Remote.h"
#include "foundation/EnumNames.h"
#include "foundation/Game.h"
#include "persistence/Commit.h"
#include "persistence/Player.h"
#include "persistence/Prefs.h"

namespace {
// A row without a key is neither saved nor loaded. A refill above 0 is what makes a currency an
// energy; such a row needs a refillKey as well once it has a key, since saving and loading use it
// unchecked.
struct Row {
    CurrencyID id;
    int cap;
    std::string_view icon, thing;
    const char* key = nullptr; // what is saved
    int refill = 0;            // seconds for a point of energy
    const char* refillKey = nullptr;
};
constexpr int everyN = Currencies::k_eventEnergyEveryNSeconds, eventCap = Currencies::k_eventEnergyAmount;
constexpr Row rows[] = {
    {CurrencyID::Emblems, 100, "icon_Coins", "Soft4", "coin"},
    {CurrencyID::Stone, 100, "", "Stone_Currency_Root"},
    {CurrencyID::Premium, 5, "icon_Crystals", "Hard4", "premium"},
    {CurrencyID::Energy, Currencies::k_energyBaseCap, "icon_Energy", "icon_Energy", "energy",
     Currencies::k_energyEveryNSeconds, "enery_time"},
    {CurrencyID::MagicWand, 9999, "icon_Mana", "Mana4", "magic"},
    {CurrencyID::EventEnergy, eventCap, "icon_BlueEnergy", "icon_Energy", "event_energy", everyN, "event_energy_time"},
    {CurrencyID::NpcEventEnergy, eventCap, "icon_PurpleEnergy", "icon_Energy", "event_npc_energy", everyN,
     "event_npc_energy_time"},
};
// Several words may lead to one currency. Stone and LevelKey have no word here, so no text can
// name them and the answer is NONE.
constexpr std::pair<std::string_view, CurrencyID> names[] = {
    {"coin", CurrencyID::Emblems},
    {"coins", CurrencyID::Emblems},
    {"gold", CurrencyID::Emblems},
    {"golds", CurrencyID::Emblems},
    {"gem", CurrencyID::Premium},
    {"gems", CurrencyID::Premium},
    {"crystal", CurrencyID::Premium},
    {"crystals", CurrencyID::Premium},
    {"energy", CurrencyID::Energy},
    {"magicwand", CurrencyID::MagicWand},
    {"eventenergy", CurrencyID::EventEnergy},
    {"npceventenergy", CurrencyID::NpcEventEnergy},
};
const Row* RowOf(CurrencyID id) {
    const auto row = std::ranges::find(rows, id, &Row::id);
    return row == std::end(rows) ? nullptr : row;
}
bool IsEnergy(CurrencyID id) {
    const Row* row = RowOf(id);
    return row && row->refill > 0;
}
// When the point is there that begins to grow at that moment.
TimeStamp PointAfter(CurrencyID energy, const TimeStamp& begun) {
    // Only for energies, as the row is used unchecked. Only the main energy has a changing pace:
    // with a share of 0.5 its 180 seconds become 90. Rounding up and the minimum of one second
    // keep the time moving forward; with a step of 0 a due point would bring all missing ones at
    // once.
    const int usual = RowOf(energy)->refill;
    const float share = energy == CurrencyID::Energy ? EnergyPace::Share(begun.ConvertUtcTime()) : 1;
    return TimeStamp(begun.GetTime() + std::uint64_t(std::max(1.f, std::ceil(float(usual) * share))));
}
} // namespace

CurrencyID UIHelper::GetCurrencyIDByString(std::string_view name) {
    for (const auto& [known, id] : names)
        if (Text::SameLetters(name, known)) return id;
    return CurrencyID::NONE;
}
std::string_view UIHelper::GetPrefabNameByCurrencyID(CurrencyID id) {
    const Row* row = RowOf(id);
    return row ? row->icon : "";
}
std::string_view UIGlobal::GetCurrencyPrefabByCurrencyID(CurrencyID id) {
    const Row* row = RowOf(id);
    return row ? row->thing : "";
}

// Purses are made only here. Find never adds one, so an id without a row keeps answering with 0
// and a cap of -1.
Currencies::Currencies() {
    for (const Row& row : rows) purses[row.id].cap = row.cap;
}
Currencies::Purse* Currencies::Find(CurrencyID id) {
    auto& purses = Instance().purses;
    const auto found = purses.find(id);
    return found == purses.end() ? nullptr : &found->second;
}

int Currencies::GetCurrencyAmount(CurrencyID id) {
    const Purse* purse = Find(id);
    return purse ? purse->amount : 0;
}
int Currencies::GetCurrencyCaps(CurrencyID id) {
    const Purse* purse = Find(id);
    return purse ? purse->cap : -1;
}
void Currencies::SetBaseCurrencyCaps(CurrencyID id, int cap) {
    if (Purse* purse = Find(id)) purse->cap = cap;
}
bool Currencies::IsFull(CurrencyID id) {
    return IsEnergy(id) && GetCurrencyAmount(id) >= GetCurrencyCaps(id);
}

// Neither saves nor tells anybody, which suits loading and setting up. Whoever changes money
// during play needs Credit or Charge, or the listeners miss it.
void Currencies::SetCurrencyAmount(CurrencyID id, int amount) {
    Purse* purse = Find(id);
    if (!purse) return;
    if (amount < 0) {
        Log::Error("Can't have a negative amount of currency: " + std::string(EnumNames<CurrencyID>::Of(id)) +
                   " value requested: " + std::to_string(amount));
        amount = 0;
    }
    // The main energy may stand above its cap, say 120 of 80, and must not raise it, or it would
    // grow back up to 120 from then on.
    if (id != CurrencyID::Energy) purse->cap = std::max(purse->cap, amount);
    purse->amount = amount;
}

// Returns what didn't fit. That can be more than 0 only for an energy that may not be overfilled.
int Currencies::Update(CurrencyID id, int delta, bool canBiggerThanCapacity) {
    Purse* purse = Find(id);
    if (!purse) return 0;
    // An energy that was overfilled before, say 120 of 80, has to leave here: the clamping below
    // would cut it down to 80 for being given something.
    if (delta > 0 && IsFull(id) && !canBiggerThanCapacity) return delta;
    const int before = purse->amount;
    int left = 0;
    // Added in 64 bits, so that a large gift ends at INT32_MAX instead of overflowing, and a
    // charge ends at 0.
    purse->amount = int(std::clamp<std::int64_t>(std::int64_t(before) + delta, 0, INT32_MAX));
    // Energy at 70 of 80 that gets 15 stops at 80 and gives back 5. Coins at 95 of 100 that get 20
    // hold 115, and so does their cap.
    if (delta > 0 && !canBiggerThanCapacity && purse->amount > purse->cap) {
        if (IsEnergy(id)) {
            left = purse->amount - purse->cap;
            purse->amount = purse->cap;
        } else
            purse->cap = purse->amount;
    }
    // Counted when a single change leads from 6 or more to 4 or less: from 10 to 3 counts, from 5
    // to 0 doesn't.
    if (id == CurrencyID::Energy && purse->amount <= 4 && before >= 6) ++Instance().energyEmptyTimes;
    if (purse->amount == before) return left;
    AutoCommit::Soon();
    // Raised after the purse is written, so listeners can read the new amount and compare it with
    // the one before.
    OnChanged->Raise(id, before);
    return left;
}

int Currencies::Credit(CurrencyID id, int amount, bool canBiggerThanCapacity, EnumEconEarnType earned) {
    const int left = Update(id, amount, canBiggerThanCapacity);
    // Only what was taken in counts as earned: 15 offered and 5 left over are reported as 10.
    // Without Find, a currency that has no purse would be reported too, as Update gives 0 for it.
    if (Find(id) && amount > left) OnEarned->Raise(id, amount - left, earned);
    return left;
}

// Doesn't ask whether there is enough; that is up to the caller, through CanAfford or
// CanAffordOrTip. While the currency is free, nothing is taken and OnSpent stays silent.
void Currencies::Charge(CurrencyID id, int amount, EnumEconSpendType spent, const MatchObjectDefinition* source) {
    if (IsFree(id)) return;
    // A negative charge would turn into a gift in the next step.
    if (amount < 0) return Log::Error("Charge  delta < 0 !!!!!!!!!!!!!!");
    Update(id, -amount, true);
    if (Find(id) && amount > 0) OnSpent->Raise(id, amount, spent, source);
}

// An unknown currency has a cap of -1 and an amount of 0, so nothing is missing and nothing
// happens.
void Currencies::Fill(CurrencyID id) {
    const int missing = GetCurrencyCaps(id) - GetCurrencyAmount(id);
    if (missing > 0) Credit(id, missing, false, EnumEconEarnType::FILL_CAP);
}
// Fill lifts the amount with the usual signals; the second step only matters for an overfilled
// purse, which it cuts down to the cap silently.
void Currencies::ResetCaps(CurrencyID id) {
    Fill(id);
    SetCurrencyAmount(id, std::max(0, GetCurrencyCaps(id)));
}

// Raises at most one of OnLocked and OnLack. Locked purchases come first, even if the gems would
// suffice or cost nothing. A real lack raises OnCantAfford inside CanAfford, and then OnLack.
bool Currencies::CanAffordOrTip(CurrencyID id, int cost) {
    if (id == CurrencyID::Premium && !Game::CanMakePurchase()) {
        OnLocked->Raise();
        return false;
    }
    if (CanAfford(id, cost)) return true;
    OnLack->Raise(id);
    return false;
}
bool Currencies::CanAfford(CurrencyID id, int cost) {
    if (id == CurrencyID::Premium && !Game::CanMakePurchase()) return false;
    if (GetCurrencyAmount(id) >= cost || IsFree(id)) return true;
    OnCantAfford->Raise(id);
    return false;
}
void Currencies::UpdateCurrencyCap(CurrencyID id, int difference, bool decrease) {
    constexpr std::pair<CurrencyID, int> bases[] = {
        {CurrencyID::Emblems, 100}, {CurrencyID::Stone, 100}, {CurrencyID::Premium, 5}, {CurrencyID::Energy, 100}};
    const Purse* purse = Find(id);
    if (!purse) return;
    // The sum is made in 64 bits, as the difference may be large. For gems with a cap of 8, a
    // decrease by 6 asks for 2 and ends at 5, with an error in the log; currencies without a base
    // stop at 0.
    const std::int64_t wanted = std::int64_t(purse->cap) + (decrease ? -std::int64_t(difference) : difference);
    int cap = int(std::clamp<std::int64_t>(wanted, 0, INT32_MAX));
    for (const auto& [one, base] : bases) {
        if (one != id || cap >= base) continue;
        Log::Error("Trying to reduce currency cap below the base starting value: " +
                   std::string(EnumNames<CurrencyID>::Of(id)) + ". Request cap: " + std::to_string(wanted));
        cap = base;
    }
    SetBaseCurrencyCaps(id, cap);
}

void Currencies::UpdateEnergyFromAppointment(CurrencyID energy) {
    if (!IsEnergy(energy)) return;
    auto& next = Find(energy)->next;
    // It can't be further away than the next point, unless the device's clock was set back.
    const int left = next ? next->SecondsLeft() : INT_MAX;
    // An energy without a time counts as INT_MAX away, so its first call only starts the clock.
    // PointAfter must not give a time further away than the refill, or each call would begin the
    // wait anew.
    if (left > RowOf(energy)->refill) return RestartAppointment(energy);
    if (left > 0) return;
    int points = 0;
    // Goes point by point, because the pace depends on when each point begins. With 3 missing, a
    // point due 400 seconds ago and 180 seconds for each, the time moves to 220 and 40 seconds ago
    // and then to 140 ahead: 3 points.
    for (const int missing = GetCurrencyCaps(energy) - GetCurrencyAmount(energy); points < missing && next->Done();
         ++points)
        next = PointAfter(energy, *next);
    points += next->Appointment_GetElapsedCycles(RowOf(energy)->refill, true); // when it was full already
    // Credit keeps to the cap, and what it gives back is dropped: time that passes while the
    // energy is full brings nothing.
    if (points > 0) Credit(energy, points, false, EnumEconEarnType::TIME_PASS);
}
void Currencies::UpdateAllEnergies() {
    for (const Row& row : rows)
        if (row.refill > 0) UpdateEnergyFromAppointment(row.id);
}
// The reference leads into the purse and changes with it; copy the value to keep a moment.
const std::optional<TimeStamp>& Currencies::NextEnergyTime(CurrencyID energy) {
    static const std::optional<TimeStamp> none;
    const Purse* purse = Find(energy);
    return purse ? purse->next : none;
}
// Whatever had grown of the current point is lost.
void Currencies::RestartAppointment(CurrencyID energy) {
    if (IsEnergy(energy)) Find(energy)->next = PointAfter(energy, TimeStamp());
}
int Currencies::GetEnergyToFullTime() {
    const int missing = GetCurrencyCaps(CurrencyID::Energy) - GetCurrencyAmount(CurrencyID::Energy);
    if (missing <= 0) return 0;
    const auto& next = NextEnergyTime();
    TimeStamp last = next && next->Going() ? *next : PointAfter(CurrencyID::Energy, TimeStamp());
    // The first missing point is the one already growing, hence the start at 1. With 3 missing, 50
    // seconds left and 180 for each further one, it takes 410.
    for (int i = 1; i < missing; ++i) last = PointAfter(CurrencyID::Energy, last);
    return last.SecondsLeft();
}

int Currencies::GetShownAmount(CurrencyID id) {
    const Purse* purse = Find(id);
    return purse ? purse->shown : 0;
}
void Currencies::SetShownAmount(CurrencyID id, int amount) {
    if (Purse* purse = Find(id)) purse->shown = amount;
}
// Update leaves the shown amounts alone, so after a change the counters stay behind until they are
// set, one by one or here all together.
void Currencies::UpdateUICurrencyAmountImmediately() {
    for (auto& [id, purse] : Instance().purses) purse.shown = purse.amount;
}

// Never lowers a cap that was raised by other means. The clock starts anew, as a time long past
// would otherwise fill the new room at once.
void Currencies::ReachLevel(int level) {
    const int before = GetCurrencyCaps(CurrencyID::Energy);
    SetBaseCurrencyCaps(CurrencyID::Energy, std::max(before, LvDefinition::EnergyCapAt(level)));
    RestartAppointment(CurrencyID::Energy);
}

void Currencies::SetNewGameData() {
    const Json& beginnings = RemoteConfig::Document("more_purchase");
    SetCurrencyAmount(CurrencyID::Emblems, beginnings.GetInt("init_coin"));
    SetCurrencyAmount(CurrencyID::Premium, ServerlessConnect::IsCN() ? 100 : beginnings.GetInt("init_premium"));
    SetCurrencyAmount(CurrencyID::MagicWand, 0);
    // Has to come before the loop, which fills each energy up to its cap.
    SetBaseCurrencyCaps(CurrencyID::Energy, LvDefinition::EnergyCapAt(1));
    for (const Row& row : rows)
        if (row.refill > 0) {
            SetCurrencyAmount(row.id, GetCurrencyCaps(row.id));
            RestartAppointment(row.id);
        }
    UpdateUICurrencyAmountImmediately();
}

void Currencies::SaveValues() {
    auto& prefs = PlayerDataPrefs::Instance();
    for (const Row& row : rows) {
        if (!row.key) continue;
        prefs.SetInt(row.key, GetCurrencyAmount(row.id));
        // Only energies ever get a time, so a row without a refillKey doesn't come to this write.
        if (const auto& next = NextEnergyTime(row.id)) prefs.SetLong(row.refillKey, std::int64_t(next->GetTime()));
    }
    prefs.SetInt("energy_cap", GetCurrencyCaps(CurrencyID::Energy));
    prefs.SetInt("energy_emptytimes", EnergyEmptyTimes());
}

// The player's level must be known before this, as the cap of the energy is derived from it.
void Currencies::LoadValues() {
    auto& prefs = PlayerDataPrefs::Instance();
    // SaveValues writes the coins each time, so without them there is no save and the player is
    // new.
    if (!prefs.HasKey("coin")) return SetNewGameData();
    for (const Row& row : rows) {
        if (!row.key) continue;
        if (row.refill > 0 && !prefs.HasKey(row.key)) {
            // Energies that came into the game after this save was made.
            SetCurrencyAmount(row.id, row.cap);
            RestartAppointment(row.id);
            continue;
        }
        SetCurrencyAmount(row.id, prefs.GetInt(row.key));
        if (row.refill == 0) continue;
        // Has to follow SetCurrencyAmount, which lifts the cap of an overfilled event energy: a
        // saved 90 makes it 90, and this brings it back to 75 while the amount stays 90.
        SetBaseCurrencyCaps(row.id, row.id == CurrencyID::Energy ? LvDefinition::EnergyCapAt(PlayerLevel()) : row.cap);
        // The time comes from an earlier run, so the next update brings the points that grew in
        // between.
        Find(row.id)->next = TimeStamp(prefs.GetLong(row.refillKey));
    }
    Instance().energyEmptyTimes = prefs.GetInt("energy_emptytimes");
    UpdateUICurrencyAmountImmediately();
}
