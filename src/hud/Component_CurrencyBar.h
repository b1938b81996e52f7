#pragma once
#include "definitions/CurrencyID.h"
#include "engine/Hook.h"
#include "ui/Parts.h"

// The counter of a currency. Its number runs after the real amount, a little in each frame, and its picture hops as
// long as that goes on; while icons are on their way to it, it waits for the first. An energy shows how full it is, and
// when the next point comes.
class Component_CurrencyBar : public Counter {
public:
    // One that only tells can't be tapped.
    explicit Component_CurrencyBar(CurrencyID currency, bool onlyTells = false);
    bool Feels(PixelPoint) const override { return !onlyTells; }
    void Awake() override;
    void Update() override;
    void Click() override; // leads to where there is more of it
    // The next amount to show on the way to another: a 25th of it up, a 5th down, at least 1.
    static int StepTowards(int shown, int target);
    // How much longer a currency costs nothing.
    inline static const Hook<double(CurrencyID)> FreeSeconds{[](CurrencyID) { return 0.; }};
    // A new player doesn't know yet where more energy is to be had.
    inline static const Hook<bool()> IsEnergyLocked{[] { return false; }};

private:
    bool IsLocked() const;
    void Write(int amount);
    void ShowNextPoint();
    CurrencyID currency;
    const bool onlyTells;
    struct Written {
        int amount, cap;
        bool isFree;
        bool operator==(const Written&) const = default;
    };
    std::optional<Written> written;
    Ref<ProgressBar> bar; // this and the next: of an energy
    Ref<Plate> countDown;
};
