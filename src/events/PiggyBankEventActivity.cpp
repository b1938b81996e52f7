/*
 * Adds spent energy to whichever of the two banks holds that currency, pays out a bank once it is
 * bought, and registers the contents of both for saving. A bank takes part only while its limit is
 * above zero and it hasn't been bought.
 */
#include "events/PiggyBankEventActivity.h"
#include "definitions/Currencies.h"
#include "definitions/EconTypes.h"
#include "persistence/SavedModules.h"

void PiggyBankEventActivity::PaySuccess(Bank& bank) {
    if (!bank.IsActive()) return;
    // Set before the credit, so a second call for the same bank stops at the check above.
    bank.data.isBought = true;
    Currencies::Credit(bank.energy, bank.config.fillFullEnergy, true, EnumEconEarnType::PIGGYBANK);
}
void PiggyBankEventActivity::Fill(CurrencyID energy, int spent, const Rewards::From& at) {
    for (Bank* bank : {&zoo, &npc})
        if (bank->energy == energy && bank->IsActive())
            PiggyBank::Fly(energy,
                           bank->data.Fill(spent, float(bank->config.multipleEnergy), bank->config.fillFullEnergy), at);
}

void PiggyBankEventActivity::Install() {
    constexpr const char* key = "mk_piggyBankEventEnergy";
    PiggyBankEventActivity& my = Instance();
    SavedModules::Add({.key = key,
                       .load = [&my](QZBinaryReader& reader) { reader(my); },
                       .saveValues =
                           [&my] {
                               if (my.zoo.config.fillFullEnergy > 0 || my.npc.config.fillFullEnergy > 0)
                                   SaveCustomStream(my, key);
                           }});
}
