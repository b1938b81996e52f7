#pragma once
#include "definitions/Catalogue.h"
#include "definitions/RewardItem.h"
#include "foundation/Clock.h"
#include "persistence/DateText.h"

// A scratch card lies on the doorstep four times a day, by the player's own clock.
struct EnergyValueFlop {
    DateTime from, to; // local
    bool IsOpen(DateTime local) const { return from < local && local < to; }
    // The one that is open then, or the next.
    static EnergyValueFlop GetNextFlop(DateTime local);
};

// Where energy comes from, beside time: scratch cards, packs for coins and for money, films. Home, the event's island
// and the neighbour's have an energy of their own each, and count for themselves. Days begin at midnight UTC.
class LotteryManager : public Singleton<LotteryManager> {
public:
    LotteryManager();
    static void Install();

    // ---- The energy of the area that is played
    enum class Kind : std::uint8_t { Home, Event, NpcEvent, Count };
    static Kind Here();
    static const char* EnergyOf(Kind kind); // as rewards call it

    // ---- Scratch cards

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
    static void Scratch(int pos);

    // ---- For coins. It costs more with each that was bought today
    static int PackSize();
    static int getCost();
    static bool IsCostRaised();
    static bool IsCostHighest();
    static void TryBuyEnegy();

    // ---- For a film
    static constexpr int FilmEnergy = 30;
    static DateTime NextFilm(); // past: he may watch it now
    static void WatchFilm();

    // ---- For money. A few larger packs follow each other every day
    struct PaidEnergy {
        PremiumCurrencyPackDefinition pack;
        std::string title; // a term
        int left = 0, of = 0;
    };
    // None: they are not sold here, or he has bought all of today's.
    static std::optional<PaidEnergy> GetPackDefinitionPayEnergy();

    // ---- Gems for a film, on the main screen
    static bool CanWatchAD_Premium();
    static void WatchPremium();

    // ---- A new player gets to know it step by step: his first pack is free, then his first scratch card is a good one
    static bool Get_DisableAddEnergy();
    static bool Get_FirstEnergy() { return Instance().guide.firstEnergy; }
    static bool Get_SecondEnergy() { return Instance().guide.secondEnergy; }
    static void TakeFirstEnergy();
    static void OpenShop();

    template <class Archive> void Fields(Archive& archive);

private:
    struct Shelf {
        std::int32_t bought = 0; // today, for coins
        DateTime film;           // the last one
        std::int32_t paid = 0;   // on that day, for money
        std::string paidOn;
    };
    struct Guide {
        bool disableAddEnergy = true, firstEnergy = true, secondEnergy = true, lockSecondEnergy = true;
    };
    static void TryRefresh();
    // When he may scratch a card in those hours, now or later. None: not then.
    static std::optional<DateTime> OpensIn(const EnergyValueFlop& hours);
    static void Changed();
    static std::vector<PaidEnergy> PacksOf(Kind kind);
    static DateTime& LastFilm();
    static int PaidToday(Kind kind);
    static void PaySuccess(const std::string& saveID);
    static void AddReminders();
    static void Help();

    DateTime lastRefreshTime, lastLotteryTime, lastPremium;
    std::int32_t LotteryCount = 0, todayPremium = 0, filmsOfTheDay = 0;
    std::vector<Scratched> scratched;
    std::array<Shelf, std::size_t(Kind::Count)> shelves;
    Guide guide;
    double lastGiven = -1;       // by Clock::Elapsed(): a pack of coins or the free one
    std::string date_energyGift; // the day on which he was offered the large pack; the first of all days: never
};

template <class Archive> void LotteryManager::Fields(Archive& archive) {
    const auto moment = [&](DateTime& time) { SaveAsSeconds(archive, time); };
    auto& [home, event, npc] = shelves;
    const auto version = archive.Version(std::int32_t(10));
    if (version < 1) return;
    moment(lastRefreshTime);
    archive(LotteryCount, home.bought);
    archive.Array(scratched);
    if (version > 1) moment(lastLotteryTime);
    if (version > 2) {
        moment(home.film);
        archive(filmsOfTheDay);
    }
    if (version > 3)
        archive(guide.disableAddEnergy, guide.firstEnergy, guide.secondEnergy, guide.lockSecondEnergy);
    else
        guide = {false, false, false, false}; // who played then knows all of it
    if (version > 4) {
        archive(event.bought);
        moment(event.film);
    }
    if (version > 5) archive(npc.bought);
    if (version > 6) moment(npc.film);
    if (version > 7) {
        archive(todayPremium);
        moment(lastPremium);
    }
    if (version > 8) archive(event.paid, event.paidOn, npc.paid, npc.paidOn, home.paid, home.paidOn);
    if (version > 9) archive(date_energyGift);
}
