/*
 * Describes the energy pass to the common Offer code and saves its state: whether it has begun,
 * whether it was bought, and which levels were paid. The steps aren't saved, as Track reads them
 * from the remote document.
 */
#pragma once
#include "purchases/Offer.h"
#include "purchases/offers/UIPanel_EnergyPass.h"

// Energy for each level that the player reaches, paid once. It stays until all of it is taken.
class EnergyPassManager : public Offer<EnergyPassManager> {
public:
    static constexpr Row row{.seller = "energy pass",
                             .key = "mk_energyPass",
                             .pack = "Energy_GrowthFund",
                             .button = "btn_EnergyPass",
                             .picture = "icon_EnergyPass",
                             .scenery = Scenery::Night,
                             .rank = MainScreen::Always + 20,
                             .word = "screen.energy.title",
                             .isEnergy = true,
                             .report = "EnergyPass",
                             .staysOpen = true};
    using Panel = UIPanel_EnergyPass;
    static void Install();
    static void TryPushPanel(); // if he is far enough for it

    int Limit() const;
    double Seconds() const { return Endless; }
    std::optional<DateTime> Ends() const { return {}; }
    bool HasMore() const;
    int Ready() const;
    // The first purchase opens the track and has no goods of its own, so it is marked as handed
    // out. If the pass is already owned, the payment is turned into gems.
    bool Deliver(PaidPack& pack) { return bought > 0 ? pack.GiveGems() : pack.isHandedOut = true; }
    Panel::Data Now() const;

    template <class Archive> void Fields(Archive& archive) {
        archive.Version(std::uint8_t(1));
        bool hasBegun = end != DateTime(), isBuy = bought > 0;
        archive(hasBegun);
        archive.Array(receivedList);
        archive(isBuy);
        // Only a yes or no is stored for the time, so a pass that has begun gets a new end,
        // Endless from now. Saved records depend on the order of the fields above.
        end = hasBegun ? TimerService::UtcNow() + Endless : DateTime();
        bought = isBuy;
    }

private:
    RewardTrack Track() const;
    void Take(int step, const Rewards::From& from);
    std::vector<std::int32_t> receivedList; // levels
};
