#include "events/PiggyBankEventActivity.h"
#include "definitions/Currencies.h"
#include "definitions/EconTypes.h"
#include "persistence/SavedModules.h"

void PiggyBankEventActivity::PaySuccess(Bank& bank) {
    if (!bank.IsActive()) return;
    bank.data.isBought = true;
    Currencies::Credit(bank.energy, bank.config.fillFullEnergy, true, EnumEconEarnType::PIGGYBANK);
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
    Currencies::OnSpent->Connect([&my](CurrencyID energy, int spent, EnumEconSpendType, const MatchObjectDefinition*) {
        for (Bank* bank : {&my.zoo, &my.npc})
            if (bank->energy == energy && bank->IsActive())
                bank->data.Fill(spent, float(bank->config.multipleEnergy), bank->config.fillFullEnergy);
    });
}
