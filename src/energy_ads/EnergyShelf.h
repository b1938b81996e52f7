#pragma once
#include "definitions/Catalogue.h"
#include "definitions/CurrencyID.h"
#include "definitions/Rewards.h"
#include "foundation/DateTime.h"

enum class EnumEconEarnType : std::int32_t;

// What energy is sold for: coins, a film, money. Home, the event's island and the neighbour's have an energy of their
// own each, and count for themselves; all of it is about the area that is played.
class EnergyShelf : public Singleton<EnergyShelf> {
public:
    static void Install();
    enum class Kind : std::uint8_t { Home, Event, NpcEvent, Count };
    static Kind Here();
    static const char* EnergyOf(Kind kind); // as rewards call it

    // ---- For coins. It costs more with each that was bought today
    static int PackSize();
    static int getCost();
    static bool IsCostRaised();
    static bool IsCostHighest();
    static void TryBuyEnegy(const Rewards::From& from = {});
    // The same pack for nothing.
    static void GivePack(Kind kind, EnumEconEarnType earned, const Rewards::From& from);

    // ---- For a film
    static constexpr int FilmEnergy = 30;
    static DateTime NextFilm(); // past: he may watch it now
    static void WatchFilm(const Rewards::From& from = {});
    // On the counter, when he may and the bar has room for what it brings.
    static std::string FilmDot(CurrencyID energy);

    // ---- For money. A few larger packs follow each other every day
    struct PaidEnergy {
        PremiumCurrencyPackDefinition pack;
        std::string title; // a term
        int left = 0, of = 0;
    };
    // None: they are not sold here, or he has bought all of today's.
    static std::optional<PaidEnergy> GetPackDefinitionPayEnergy();

private:
    friend class LotteryManager; // saves it, and begins each day anew
    struct Counts {
        std::int32_t bought = 0; // today, for coins
        DateTime film;           // the last one; the islands share theirs
        std::int32_t paid = 0;   // on that day, for money
        std::string paidOn;
    };
    static Counts& Of(Kind kind) { return Instance().counts[std::size_t(kind)]; }
    static Counts& FilmsOf(Kind kind) { return Of(kind == Kind::Home ? Kind::Home : Kind::Event); }
    static std::vector<PaidEnergy> PacksOf(Kind kind);
    static int PaidToday(Kind kind);
    static void PaySuccess(const std::string& saveID);

    std::array<Counts, std::size_t(Kind::Count)> counts;
    std::int32_t filmsOfTheDay = 0; // at home
    double sellsAgain = 0;          // by Clock::Elapsed(), after a pack of coins or the free one
};
