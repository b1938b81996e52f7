#pragma once
#include "energy_ads/EnergyShelf.h"
#include "energy_ads/GemFilm.h"
#include "energy_ads/ScratchCards.h"
#include "persistence/DateText.h"

// The shop of energy: what a new player learns about it, step by step, and the record of all that is given and sold
// there. ScratchCards, EnergyShelf and GemFilm say what that is. Days begin at midnight UTC.
class LotteryManager : public Singleton<LotteryManager> {
public:
    LotteryManager();
    static void Install();
    static void OpenShop();
    // At home a new player knows the shop from now on: its "+" answers, and his first scratch card is there.
    static void GuideEnergyTip();

    // ---- A new player: his first pack is free, then his first scratch card is a good one
    static bool Get_DisableAddEnergy(); // he doesn't know the shop yet
    static bool Get_FirstEnergy() { return Instance().guide.firstEnergy; }
    static bool Get_SecondEnergy() { return Instance().guide.secondEnergy; }
    static bool Get_LockSecondEnergy() { return Instance().guide.lockSecondEnergy; }
    static bool IsSecondEnergyThere() { return Get_SecondEnergy() && !Get_LockSecondEnergy(); }
    static void TakeFirstEnergy(const Rewards::From& from = {});
    // True for the first card only.
    static bool TakeSecondEnergy() { return std::exchange(Instance().guide.secondEnergy, false); }

    // Begins all counts anew with a new day. As long as nobody knows what time it is, none begins.
    static void TryRefresh();

    template <class Archive> void Fields(Archive& archive);

    struct Guide {
        bool disableAddEnergy = true, firstEnergy = true, secondEnergy = true, lockSecondEnergy = true;
    };
    // ---- Nothing uses it yet
    // A record from before these were kept here had them elsewhere.
    static void TakeOldLocks(const Guide& locks) {
        if (Instance().hadNoGuide) Instance().guide = locks;
    }

private:
    static bool TryOpenEnergyGift();

    DateTime lastRefreshTime;
    Guide guide;
    bool hadNoGuide = false;     // in the record that was read
    std::string date_energyGift; // the day on which he was offered the large pack; the first of all days: never
};

template <class Archive> void LotteryManager::Fields(Archive& archive) {
    const auto moment = [&](DateTime& time) { SaveAsSeconds(archive, time); };
    ScratchCards& cards = ScratchCards::Instance();
    EnergyShelf& shelf = EnergyShelf::Instance();
    GemFilm& gems = GemFilm::Instance();
    auto& [home, event, npc] = shelf.counts;
    const auto version = archive.Version(std::int32_t(10));
    if (version < 1) return;
    moment(lastRefreshTime);
    archive(cards.today, home.bought);
    archive.Array(cards.scratched);
    if (version > 1) moment(cards.last);
    if (version > 2) {
        moment(home.film);
        archive(shelf.filmsOfTheDay);
    }
    hadNoGuide = version <= 3;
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
        archive(gems.today);
        moment(gems.last);
    }
    if (version > 8) archive(event.paid, event.paidOn, npc.paid, npc.paidOn, home.paid, home.paidOn);
    if (version > 9) archive(date_energyGift);
}
